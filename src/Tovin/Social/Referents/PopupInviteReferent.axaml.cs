/*
 * Collects a name and an address, checks both on the spot and posts them as an invitation. A click
 * on the send button runs OnSendClicked, which either refuses one field or hands SendAsync to
 * Submit. SendAsync returns the success step as an action, or null when the call brought no
 * result. OnSent then raises onSent, closes the popup and tells the outcome in words chosen from
 * the server's answer.
 */
using Avalonia.Input;

namespace Tovin.Social;

/// <summary>Invites somebody by mail to be an emergency contact.</summary>
public partial class PopupInviteReferent : Popup
{
    private readonly AppManager _app = AppManager.instance!;

    public PopupInviteReferent()
    {
        InitializeComponent();
        _sendButton.Click += (_, _) => OnSendClicked();
        _inputName.inputField.OnUserChange(_ => _errorLabel.Hide());
        _inputEmail.inputField.OnUserChange(_ => _errorLabel.Hide());
    }

    /// <summary>The server has taken the invitation.</summary>
    public event Action? onSent;

    /// <summary>
    /// Blanks alone count as nothing typed, because both texts are trimmed before the comparison.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => name == "" && email == "" ? null : LeaveQuestion.form;

    private string name => _inputName.inputField.Text?.Trim() ?? "";

    private string email => _inputEmail.inputField.Text?.Trim() ?? "";

    /// <summary>Catches slips only; the server decides.</summary>
    public static bool IsValidEmail(string email) => email.IndexOf('@') is >= 1 and var at && email.IndexOf('.', at) >= at + 2;

    protected override IInputElement FirstFocus() => _inputName.inputField;

    /// <summary>
    /// The name is checked first, so with both fields wrong only the name is refused.
    /// </summary>
    private void OnSendClicked()
    {
        if (name == "")
            Refuse(_inputName, "PopupInviteReferent_Error_NoName");
        else if (!IsValidEmail(email))
            Refuse(_inputEmail, "PopupInviteReferent_Error_BadEmail");
        else
            this.Submit(_errorLabel, FailureSign.GeneralError, SendAsync);
    }

    private void Refuse(SkinnedInputFieldLabel field, string textId)
    {
        _errorLabel.ShowInView(textId);
        field.TakeFocus();
    }

    private async Task<Action?> SendAsync()
    {
        var call = new WebServiceApiReferentInviteCreate(name, email);
        if (await call.ReadAsync() is { } result)
            return () => OnSent(result);
        // Only these two failures get a sentence of their own here; the status 429 is tested
        // before the server's error code.
        if (call.errorCode == 429)
            _errorLabel.ShowInView("PopupInviteReferent_Error_RateLimited");
        else if (call.apiError == ReferentInviteResult.ERROR_SELF_INVITE)
            _errorLabel.ShowInView("PopupInviteReferent_Error_SelfInvite");
        return null;
    }

    private void OnSent(ReferentInviteResult result)
    {
        onSent?.Invoke();
        ClosePopup();
        // The arm with both flags must come first, since the next one also matches that case.
        var (titleId, bodyId) = result switch
        {
            { IsInternalRequest: true, IsAlreadyAccepted: true } => ("PopupInviteReferent_SentInApp_Title", "PopupInviteReferent_AlreadyReferent_Body"),
            { IsInternalRequest: true } => ("PopupInviteReferent_SentInApp_Title", "PopupInviteReferent_SentInApp_Body"),
            { IsAlreadyAccepted: true } => ("MenuReferents_Title", "PopupInviteReferent_AlreadyReferent_Body"), // no mail has left
            _ => ("PopupInviteReferent_Sent_Title", "PopupInviteReferent_Sent_Body"),
        };
        // The name is read from the input field again after the popup has closed, so closing must
        // not empty the field.
        _app.popupManager.Tell(L.Get(titleId), string.Format(L.Get(bodyId), name));
    }
}
