/*
 * Checks the form, sends it with the call that fits its kind, and reports failures. SubmitAsync
 * reads the file if there is one to send, awaits the call from MakeCall, puts the saved document
 * into the user's list and finishes the popup. When nothing was saved, ShowFailure picks the place
 * for the message. A result that comes after the visit has ended is ignored.
 */
using static Tovin.Documents.UserDocument;

namespace Tovin.Documents;

// Checks the form and sends it.
public partial class PopupDocument
{
    private const string SameNameId = "PopupDocument_Error_SameName";

    private static string ErrorIdOf(WebServiceBase call) => call.errorCode switch
    {
        409 => SameNameId,
        413 when call.apiError == null => "PopupDocument_Error_TooLargeHere", // what lies before the server lets less through
        413 => "PopupDocument_Error_TooLarge",
        415 => "PopupDocument_Error_WrongKind",
        _ => "Global_Error",
    };

    private async Task SubmitAsync()
    {
        if (!isOpen || !IsEnabled || !CheckForm())
            return;
        // Taken before the wait, so that the answer is checked against the visit, and stored in
        // the list, from which the sending began.
        var (visit, docs) = (_app.shell.visit, _app.userManager.docs);
        var values = new DocumentValues(
            docs.MakeUniqueDocName(TextOf(_nameInput).Trim(), _editDoc), TextOf(_descInput).Trim(), GetCampusIdToSend(), _contextToSend);
        if (_selectedType == DocType.File)
            _contentNotice.Show("PopupDocument_Sending", "info");
        var (saved, errorId) = await this.WaitForAsync(async () =>
        {
            var (file, fileErrorId) = _selectedType == DocType.File ? await GetFileToSendAsync(values.name) : default;
            var call = MakeCall(values, file);
            // No request goes out after a file error or the end of the visit. The tuple is
            // evaluated from left to right, so ErrorIdOf reads the code after the call has
            // finished. On success it still yields an id, which is not used because saved is set.
            return (visit.hasEnded || fileErrorId != null ? null : await call.ReadAsync(), fileErrorId ?? ErrorIdOf(call));
        });
        if (visit.hasEnded)
            return;
        if (saved == null)
        {
            ShowFailure(errorId);
            return;
        }
        // Done before the event, so that its subscribers already find the document in the list.
        docs.UpdateOrAddDocument(saved);
        this.Finish(onDocSubmittedAction).Invoke();
    }

    /// <summary>Says what is missing, and where.</summary>
    private bool CheckForm()
    {
        // Clears earlier messages first; after that only the first problem found is shown.
        HideErrors();
        if (string.IsNullOrWhiteSpace(TextOf(_nameInput)))
            _nameInput.Refuse("PopupDocument_Error_MissingName");
        else if (_selectedType == DocType.Text && string.IsNullOrWhiteSpace(TextOf(_textContentInput)))
            _textContentInput.Refuse("PopupDocument_Error_MissingText");
        else if (_selectedType == DocType.Url && _currentExternalUrl == null)
            _urlInput.Refuse("PopupDocument_Error_MissingUrl");
        else if (_selectedType == DocType.Url && !DocumentAddress.IsWebPage(TextOf(_urlInput)))
            _urlInput.Refuse("PopupDocument_Error_NotWeb");
        else if (_selectedType == DocType.File && !hasFile)
            _contentNotice.ShowInView("PopupDocument_Error_MissingDoc");
        else
            return true;
        return false;
    }

    private int? GetCampusIdToSend()
    {
        if (_campusOptions.Count == 0)
            return null;
        // Entry 0 stands for no campus, so entry 2 is _campusOptions[1]. With entry 0 an edited
        // document sends 0 and a new one null.
        return _campusDropdown.value > 0 ? _campusOptions[_campusDropdown.value - 1].id : _editDoc != null ? 0 : null;
    }

    /// <summary>
    /// An edited document selects the update call, otherwise a new one is added. The address is not
    /// null here because CheckForm has refused a link without one.
    /// </summary>
    private WebServiceApiDocumentBase MakeCall(DocumentValues values, DocumentFile? file) => (_selectedType, _editDoc) switch
    {
        (DocType.Text, null) => new WebServiceApiDocumentAddText(values, TextOf(_textContentInput)),
        (DocType.Text, { } doc) => new WebServiceApiDocumentUpdateText(doc, values, TextOf(_textContentInput)),
        (DocType.Url, null) => new WebServiceApiDocumentAddUrl(values, _currentExternalUrl!, _preview),
        (DocType.Url, { } doc) => new WebServiceApiDocumentUpdateUrl(doc, values, _currentExternalUrl!, _preview),
        (_, null) => new WebServiceApiDocumentAdd(values, file),
        (_, { } doc) => new WebServiceApiDocumentUpdate(doc.id!, values, file),
    };

    private void ShowFailure(string errorId)
    {
        _contentNotice.Hide();
        // The popup may have closed during the sending; its labels would no longer be seen, so the
        // message goes through the popup manager.
        if (!isOpen)
            _app.popupManager.TellUnasked(L.Get("PopupDocument_Title"), L.Get(errorId));
        else if (errorId == SameNameId)
            _nameInput.Refuse(errorId);
        else
            _errorLabel.ShowInView(errorId);
    }
}
