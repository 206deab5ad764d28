/*
 * Activates an invited account in two steps on one screen. PeekAsync asks the server about the
 * typed code; an invitee in answer fills the name fields, and ShowStep2 puts the password form in
 * place of the code form. ActivateAsync then sends the accepted code with the form's values and,
 * on success, enters the program through MenuLogin.EnterAsync. The edit button returns to the
 * first step by clearing the accepted code.
 */
namespace Tovin.Accounts;

/// <summary>Opens the account of somebody who was invited: first the code of the invitation, then a password.</summary>
public partial class MenuActivation : Menu, ITextLocalizer
{
    /// <summary>The code that the server has accepted; what stands in its field may have changed since.</summary>
    private string? _pendingToken;
    private Invitee? _invitee;

    public MenuActivation()
    {
        InitializeComponent();
        _peekButton.Click += (_, _) => OnPeekClicked();
        _editButton.Click += (_, _) => OnEditClicked();
        _activateButton.Click += (_, _) => OnActivateClicked();
        _peekButton.PressOnEnter(_tokenInput);
        _activateButton.PressOnEnter(_passwordInput, _firstnameInput, _lastnameInput, _pseudoInput);
        // A refusal goes away as soon as its field is edited. The name fields are left out because
        // nothing here refuses them.
        foreach (var field in new[] { _tokenInput, _passwordInput, _pseudoInput })
            field.inputField.TextChanged += (_, _) => field.SetError(null);
    }

    public override LeaveQuestion? leaveQuestion => string.IsNullOrWhiteSpace(_tokenInput.inputField.Text) ? null : LeaveQuestion.form;

    public static string BuildInviteePreview(string? email, string? firstname, string? lastname)
    {
        // Trimming covers a missing half: null and "Roy" give "Roy". With both missing the name is
        // empty and the address takes its place, so it appears wherever the text has {0} or {1}.
        var name = $"{firstname} {lastname}".Trim();
        return L.Get("MenuActivation_InviteePreview").Replace("{0}", name != "" ? name : email).Replace("{1}", email);
    }

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        _tokenInput.TakeFocus();
    }

    /// <summary>
    /// Also called by ShowInvitee, so the preview is built in one place. Before a code is accepted
    /// there is no invitee, and both placeholders are replaced by nothing.
    /// </summary>
    public void OnLanguageChanged() =>
        _inviteePreviewLabel.Text = BuildInviteePreview(_invitee?.email, _invitee?.firstname, _invitee?.lastname);

    private void OnEditClicked()
    {
        ShowStep2(null);
        _tokenInput.TakeFocus();
    }

    private void OnPeekClicked()
    {
        var token = _tokenInput.inputField.Text?.Trim() ?? "";
        if (token == "")
            _tokenInput.Refuse("MenuActivation_Error_MissingToken");
        else
            Run(() => PeekAsync(token));
    }

    private async Task PeekAsync(string token)
    {
        var call = new WebServiceApiActivateGet(token);
        if (await _step1.WaitForAsync(() => call.ReadAsync(closing)) is { } invitee)
        {
            ShowInvitee(invitee);
            ShowStep2(token);
            // Only reached without an invitee: 404 means that the server does not know the code,
            // and other failures get the general message.
            _passwordInput.TakeFocus();
        }
        else
            _tokenInput.Refuse(call.errorCode == 404 ? "MenuActivation_Error_TokenInvalid" : "Global_Error");
    }

    private void ShowInvitee(Invitee invitee)
    {
        _invitee = invitee;
        _firstnameInput.inputField.Text = invitee.firstname;
        _lastnameInput.inputField.Text = invitee.lastname;
        OnLanguageChanged();
    }

    /// <summary>With an accepted code the first step shrinks to a line and the second one is there.</summary>
    private void ShowStep2(string? token)
    {
        // The accepted code and its label change together, and null leads back to the first step.
        // The activation uses this copy, not the input field.
        _pendingToken = _acceptedToken.Text = token;
        _step1.IsVisible = token == null;
        _accepted.IsVisible = _step2Container.IsVisible = token != null;
        _activateError.Hide();
    }

    private void OnActivateClicked()
    {
        if (string.IsNullOrEmpty(_pendingToken))
            _activateError.ShowInView("MenuActivation_Error_NoToken");
        else if (string.IsNullOrEmpty(_passwordInput.inputField.Text))
            _passwordInput.Refuse("MenuActivation_Error_MissingPass");
        else
            Run(() => ActivateAsync(_pendingToken, _passwordInput.inputField.Text));
    }

    private async Task ActivateAsync(string token, string password)
    {
        _activateError.Hide();
        // Needs a starting value, since the compiler does not count the assignment inside the
        // lambda below.
        AuthResult result = default;
        await _form.WaitForAsync(async () =>
        {
            result = await AppManager.instance!.authManager.ActivateAsync(
                token, password, NameIn(_firstnameInput), NameIn(_lastnameInput), NameIn(_pseudoInput));
            // Entering belongs to the same wait as the activation, so the form's wait lasts until
            // the first screen has been opened.
            if (result.ok)
                await MenuLogin.EnterAsync(result);
        });
        if (!result.ok)
            ShowFailure(result.errorCode);
    }

    private void ShowFailure(string? code)
    {
        switch (code)
        {
            case "weak_password":
                _passwordInput.Refuse("MenuActivation_Error_WeakPass");
                break;
            case "pseudo_taken":
                _pseudoInput.Refuse("MenuRegister_Error_PseudoTaken");
                break;
            // This and an unknown code concern no field of the second step, so they are shown in
            // the general message instead of at an input.
            case "email_taken":
                _activateError.ShowInView("MenuRegister_Error_EmailTaken");
                break;
            case "not_found":
                _activateError.ShowInView("MenuActivation_Error_TokenInvalid");
                break;
            default:
                _activateError.ShowInView("Global_Error");
                break;
        }
    }

    /// <summary>
    /// An empty field is sent as an empty string, not null. The password does not pass through here
    /// and keeps its blanks.
    /// </summary>
    private static string NameIn(SkinnedInputFieldLabel field) => field.inputField.Text?.Trim() ?? "";
}
