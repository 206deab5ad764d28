/*
 * Edits the name, address, colour and state of a calendar, either new or, after InitSource, an
 * existing one. The mode toggle decides whether the student number or the web address is the
 * addressField, and only that field and the name are checked. GetFault is the one source of truth
 * for the checks: the add button, the mark on leaving a field and the answer to Enter all rest on
 * it. Submit builds the final address, hands it to onSourceAdded and closes the form only when no
 * failed call comes back.
 */
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>The form for a calendar to subscribe to, by its address or by a student number. It stays open until its opener has saved it.</summary>
public partial class PopupAddAgendaSource : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    /// <summary>
    /// Set by the user's edits in the three text fields; from then on leaving the form raises a
    /// question.
    /// </summary>
    private bool _isTouched;

    public PopupAddAgendaSource()
    {
        InitializeComponent();
        _addButton.Click += (_, _) => Submit();
        _modeAde.OnUserChange(_ => ApplyMode());
        _colorPicker.onColorChanged += (_, color) => pendingColorHex = UtilsColor.ToHTML(color);
        foreach (var field in new[] { _inputName, _inputUrl, _inputStudentId })
            Watch(field);
        // Brings visibility and button into line with the toggle's first state, before any user
        // change has called it.
        ApplyMode();
        GuideAnchors.Register(this, "Ade", _modeAde);
        GuideAnchors.Register(this, "AdeCode", _inputStudentId);
        GuideAnchors.Register(this, "Url", _inputUrl);
        GuideAnchors.Register(this, "Name", _inputName);
        GuideAnchors.Register(this, "Add", _addButton);
    }

    /// <summary>Saves the form, given with its name and address. Answers with the call that has failed, if one has.</summary>
    public Func<PopupAddAgendaSource, string, string, Task<WebServiceBase?>>? onSourceAdded { get; set; }

    /// <summary>None for a new calendar.</summary>
    public CalendarSource? sourceInEdition { get; private set; }

    public bool pendingEnabled => _enableToggle.IsChecked == true;

    /// <summary>"#RRGGBB"; none while no colour is chosen.</summary>
    public string? pendingColorHex { get; private set; }

    public override LeaveQuestion? leaveQuestion => _isTouched ? LeaveQuestion.form : null;

    private bool isAdeMode => _modeAde.IsChecked == true;

    private SkinnedInputFieldLabel addressField => isAdeMode ? _inputStudentId : _inputUrl;

    /// <summary>
    /// The source is stored first, because the check of the address compares with its url. A
    /// calendar saved with a plain http address passes while the text is unchanged; once edited it
    /// has to be a valid secure address.
    /// </summary>
    public void InitSource(CalendarSource source)
    {
        (sourceInEdition, pendingColorHex) = (source, source.colorHex);
        _inputName.SetInputText(source.displayName);
        _inputUrl.SetInputText(source.url);
        _enableToggle.SetToggleOn(source.enabled, false);
        if (!string.IsNullOrEmpty(source.colorHex))
            _colorPicker.SetColor(UtilsColor.FromHTML(source.colorHex, Colors.White));
        TitleId = "PopupAddAgendaSource_Title_Edit";
        TextLocalisation.SetId(_addButton, "PopupAddAgendaSource_Update");
        UpdateAddButton();
    }

    protected override IInputElement FirstFocus() => _modeAde;

    /// <summary>While the button is off, Enter says why.</summary>
    protected override void OnKeyDown(KeyEventArgs e)
    {
        // Only Enter pressed in a text field is held back, and only while something is wrong; any
        // other key goes on to the base class.
        if (e is { Key: Key.Enter, Source: TextBox } && FindWrongField() is { } wrong)
        {
            wrong.Refuse(GetFault(wrong)!);
            e.Handled = true;
        }
        base.OnKeyDown(e);
    }

    private static string TextOf(SkinnedInputFieldLabel field) => field.inputField.Text?.Trim() ?? "";

    private void Watch(SkinnedInputFieldLabel field)
    {
        field.inputField.OnUserChange(_ =>
        {
            _isTouched = true;
            // Typing takes the error away at once. It comes back when the field is left or Enter
            // is pressed, not at each letter.
            field.SetError(null);
            UpdateAddButton();
        });
        field.inputField.LostFocus += (_, _) =>
        {
            // A field left empty is not marked, though the button stays off because of it.
            if (TextOf(field) != "" && GetFault(field) is { } fault)
                field.SetError(() => L.Get(fault));
        };
    }

    private void ApplyMode()
    {
        (_inputStudentId.IsVisible, _inputUrl.IsVisible) = (isAdeMode, !isAdeMode);
        // The default name goes only into an empty field, so a typed name is kept. It is not
        // removed when the mode is switched back.
        if (isAdeMode && TextOf(_inputName) == "")
            _inputName.SetInputText(L.Get("PopupAddAgendaSource_AdeDefaultName"));
        UpdateAddButton();
    }

    private void UpdateAddButton() => _addButton.IsEnabled = FindWrongField() == null;

    /// <summary>
    /// The address comes first, so if both are wrong Enter leads there. The hidden address field is
    /// not looked at and cannot block the form.
    /// </summary>
    private SkinnedInputFieldLabel? FindWrongField() => new[] { addressField, _inputName }.FirstOrDefault(field => GetFault(field) != null);

    /// <summary>The address that a calendar already has is never wrong: a timetable's was not typed, and may be of another kind.</summary>
    private string? GetFault(SkinnedInputFieldLabel field)
    {
        // From here null means valid, anything else is the id of the text that explains the fault.
        var text = TextOf(field);
        if (field == _inputName)
            return text != "" ? null : "PopupAddAgendaSource_NameError";
        if (field == _inputStudentId)
            return FeedAddress.IsStudentIdValid(text) ? null : "PopupAddAgendaSource_AdeError_Format";
        return FeedAddress.IsCalendarUrl(text) || text == sourceInEdition?.url ? null : "PopupAddAgendaSource_UrlError";
    }

    private void Submit()
    {
        if (onSourceAdded == null)
            return;
        var template = (_app.configManager.mobile ?? new ConfigMobile(null)).AdeUrlTemplate;
        // A number sent on 10 March 2025 asks for 1 August 2024 to 1 September 2025, as the
        // academic year began the summer before. A typed "webcal" address is turned into https
        // here, so the saver never sees the typed form.
        var address = isAdeMode ? FeedAddress.BuildAdeUrl(template, TextOf(_inputStudentId), Clock.Now) : FeedAddress.ToHttps(TextOf(_inputUrl));
        // Chosen before the wait, like the address, so the message suits the mode in which the
        // form was sent.
        var unreadableId = isAdeMode ? "PopupAddAgendaSource_AdeError_Unknown" : "PopupAddAgendaSource_Unreadable";
        // The result picks the next step: no failed call closes the form, an unreadable feed sends
        // the user back to the address field, and any other failure gives null, so the form stays
        // open with its entries.
        this.Submit(_error, "Global_Error", async () => await onSourceAdded(this, TextOf(_inputName), address) switch
        {
            null => ClosePopup,
            { errorCode: PopupAgendaSources.UnreadableFeed } => () => addressField.Refuse(unreadableId),
            _ => null,
        });
    }
}
