/*
 * Shows one row for each hidden document and reports the user's choice through events, leaving the
 * hide list itself to the subscribers. A row's button leads to Restore, which raises onRestoreOne
 * and takes the row away. The popup closes after the last row, or at once when everything is
 * restored.
 */
namespace Tovin.Documents;

/// <summary>Lists hidden campus documents, to bring them back one by one or all at once.</summary>
public partial class PopupRestoreCampusDocs : Popup
{
    public PopupRestoreCampusDocs()
    {
        InitializeComponent();
        _restoreAllButton.Click += (_, _) =>
        {
            onRestoreAll?.Invoke();
            ClosePopup();
        };
    }

    public event Action<string>? onRestoreOne;

    public event Action? onRestoreAll;

    public void Init(IEnumerable<(string id, string? title)> hiddenDocs)
    {
        _rowsParent.Children.Clear();
        _rowsParent.Children.AddRange(hiddenDocs.Select(doc => new PopupRestoreCampusDocsRow().Init(doc.id, doc.title, Restore)));
    }

    private void Restore(string id)
    {
        onRestoreOne?.Invoke(id);
        _rowsParent.Children.RemoveAll([.. _rowsParent.Children.OfType<PopupRestoreCampusDocsRow>().Where(row => row.DocId == id)]);
        // The pressed button is gone with its row, so focus goes to the first row left.
        if (_rowsParent.Children is [PopupRestoreCampusDocsRow next, ..])
            next._restoreButton.Focus();
        else
            ClosePopup();
    }
}
