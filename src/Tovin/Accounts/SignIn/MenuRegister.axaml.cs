/*
 * Checks the registration form from top to bottom, sends it, and leads back to the sign-in screen
 * when the message about the mail is closed. OnCreateClicked stops at the first field that fails,
 * so one error shows at a time. RegisterAsync makes the call and leaves refusals to ShowFailure,
 * which places them at the field concerned or in the general message. No session is opened here.
 */
using System.Net.Mail;

namespace Tovin.Accounts;

/// <summary>Makes an account. The user signs in once the address is confirmed.</summary>
public partial class MenuRegister : Menu
{
    public MenuRegister()
    {
        InitializeComponent();
        _createButton.Click += (_, _) => OnCreateClicked();
        _cancelButton.Click += (_, _) => Back();
        _createButton.PressOnEnter(Fields);
        foreach (var field in Fields)
            field.inputField.TextChanged += (_, _) => ClearInfo();
    }

    /// <summary>
    /// Blanks alone count as input here, so the question is left out only when all four fields are
    /// empty.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => Fields.All(input => string.IsNullOrEmpty(input.inputField.Text)) ? null : LeaveQuestion.form;

    private SkinnedInputFieldLabel[] Fields => [_pseudo, _email, _pass, _confirm];

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        _pseudo.TakeFocus();
    }

    private void OnCreateClicked()
    {
        ClearInfo();
        var pseudo = _pseudo.inputField.Text ?? "";
        // Trimmed and in lower case, as the sign-in form does it, so the address remembered below
        // matches what is sent there.
        var email = _email.inputField.Text?.Trim().ToLowerInvariant() ?? "";
        var password = _pass.inputField.Text ?? "";
        var confirm = _confirm.inputField.Text ?? "";
        if (string.IsNullOrWhiteSpace(pseudo))
            _pseudo.Refuse("MenuRegister_Error_NoPseudo");
        else if (email == "")
            _email.Refuse("MenuRegister_Error_NoEmail");
        else if (!MailAddress.TryCreate(email, out _))
            _email.Refuse("MenuRegister_Error_BadEmail");
        else if (password == "")
            _pass.Refuse("MenuRegister_Error_NoPass");
        else if (confirm == "")
            _confirm.Refuse("MenuRegister_Error_NoConfirm");
        else if (password != confirm)
            _confirm.Refuse("MenuRegister_Error_PassNotSame");
        else
            Run(() => RegisterAsync(pseudo, email, password));
    }

    private async Task RegisterAsync(string pseudo, string email, string password)
    {
        var call = new WebServiceRegister(pseudo, email, password);
        await _form.WaitForAsync(() => call.RunAsync());
        if (call.hasFailed)
        {
            ShowFailure(call);
            return;
        }
        // Fills the identifier on the sign-in screen, which reads it when it is built; the user
        // then has only the password to type.
        MenuLogin.Remember(email);
        var app = AppManager.instance!;
        MailNotice.Show("PopupRegisterDone_Title", "PopupRegisterDone_Body").onClosed += () => app.Run(() => app.menuManager.StartOverAsync(MenuId.MenuLogin));
    }

    private void ShowFailure(WebServiceRegister call)
    {
        // The short error code is preferred and the longer text is the fallback. A 409 whose
        // reason contains "email", such as "email_taken", is thus shown at the address field.
        var reason = call.apiError is { Length: > 0 } code ? code : call.errorExplicit ?? "";
        if (call.errorCode == 409 && reason.Contains("email"))
            _email.Refuse("MenuRegister_Error_EmailTaken");
        else if (call.errorCode == 409 && reason.Contains("pseudo"))
            _pseudo.Refuse("MenuRegister_Error_PseudoTaken");
        else if (reason == "weak_password")
            _pass.Refuse("MenuActivation_Error_WeakPass");
        else if (reason == "too_many")
            _info.ShowInView("MenuRegister_Error_TooMany");
        else
        {
            // Logs only the length of the error text, not its content.
            AppLog.Warning($"[MenuRegister] unmapped register error: code={call.errorCode} apiError={call.apiError} body={call.errorExplicit?.Length ?? 0}B");
            _info.ShowInView("Global_Error");
        }
    }

    /// <summary>
    /// Clears all fields, not just the edited one: "passwords differ" stands at the confirmation
    /// but may be cured by changing the password.
    /// </summary>
    private void ClearInfo()
    {
        _info.Hide();
        foreach (var field in Fields)
            field.SetError(null);
    }
}
