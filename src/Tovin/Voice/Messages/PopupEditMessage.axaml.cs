/*
 * Lets the user write one text and hands it to onMessageValidated; saving is the listener's part.
 * Opened plainly it is set for a new message with a null id, and EditMessage, called after
 * opening, turns it to an existing one.
 */
using Avalonia.Input;

namespace Tovin.Voice;

/// <summary>Writes a new message, or changes the words of one.</summary>
public partial class PopupEditMessage : Popup
{
    private const string TITLE_EDIT = "PopupEditMessage_Title";
    private const string TITLE_NEW = "PopupEditMessage_Title_New";

    private string? _id;
    private string? _former;

    public PopupEditMessage()
    {
        InitializeComponent();
        TitleId = TITLE_NEW;
        _okButton.Click += (_, _) => OnOkClicked();
    }

    /// <summary>The id, none for a new message, and the words.</summary>
    public event Action<string?, string?>? onMessageValidated;

    /// <summary>
    /// Null and empty count alike, so an untouched new message closes without a question.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => (_label.Text ?? "") == (_former ?? "") ? null : LeaveQuestion.form;

    public void EditMessage(string? id, string? message)
    {
        (_id, _former, _label.Text, TitleId) = (id, message, message, TITLE_EDIT);
        _label.CaretIndex = message?.Length ?? 0;
    }

    protected override IInputElement FirstFocus() => _label;

    private void OnOkClicked()
    {
        // A click that arrives after closing must not report the text again.
        if (isOpen)
            this.Finish(() => onMessageValidated?.Invoke(_id, _label.Text)).Invoke();
    }
}
