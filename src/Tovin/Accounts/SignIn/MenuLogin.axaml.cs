/*
 * Signs in by password, Google or Apple, all through SignIn, which locks the buttons, awaits the
 * chosen call and then either enters the program or shows the error. EnterAsync remembers the
 * identifier, loads the user's data and replaces the screens; the activation screen uses it too.
 * Two more buttons have the server send a mail to the typed address through SendMail. The
 * identifier lies in the preferences under one key, which the constructor reads to fill the form.
 */
using Avalonia.Controls;

namespace Tovin.Accounts;

/// <summary>Signs the user in. Only the last identifier is remembered, never a password.</summary>
public partial class MenuLogin : Menu
{
    internal const string LastMailKey = "lastMail";

    /// <summary>In a lower picture the product's name needs all the room.</summary>
    private const double SmallestMascotPicture = 180;

    private readonly AppManager _app = AppManager.instance!;

    public MenuLogin()
    {
        InitializeComponent();
        _loginButton.Click += (_, _) => OnLoginClicked();
        _googleButton.Click += (_, _) => SignIn(LoginWithGoogleAsync);
        _appleButton.Click += (_, _) => SignIn(_app.authManager.LoginWithAppleAsync);
        _forgotButton.Click += (_, _) => OnForgotClicked();
        _resendVerifButton.Click += (_, _) => OnResendVerifClicked();
        _registerButton.Click += (_, _) => _app.menuManager.Open<MenuRegister>();
        _activateButton.Click += (_, _) => _app.menuManager.Open<MenuActivation>();
        _appleButton.IsVisible = _app.authManager.isAppleSignInAvailable;
        _email.SetInputText(PlayerPrefs.GetString(LastMailKey));
        // Without a stored identifier nobody has signed in or registered here yet, so the title is
        // the one for a first visit.
        if (!PlayerPrefs.HasKey(LastMailKey))
            TextLocalisation.SetId(_title, "MenuLogin_Title_First");
        foreach (var field in new[] { _email, _pass })
            field.inputField.OnUserChange(_ => _info.Hide()); // what was said does not hold for another text
        _loginButton.PressOnEnter(_email, _pass);
        _picture.SizeChanged += (_, e) => _mascot.IsVisible = e.NewSize.Height > SmallestMascotPicture;
        _app.authManager.onAccountRecovered.Listen(lifetime, OnAccountRecovered);
        ForgetPassword();
    }

    public override bool isRoot => true;

    /// <summary>Blanks around it never belong to an identifier, and the letter case of an address does not count.</summary>
    public static string NormalizeIdentifier(string? raw)
    {
        var identifier = raw?.Trim() ?? "";
        return identifier.Contains('@') ? identifier.ToLowerInvariant() : identifier;
    }

    public override void OnMenuReady()
    {
        // The cursor goes to the first field that still needs typing: the password when an
        // identifier was remembered.
        base.OnMenuReady();
        (string.IsNullOrEmpty(_email.inputField.Text) ? _email : _pass).TakeFocus();
        if (_app.authManager.isRevoked)
            _info.Show("PopupSessionEnded_Body");
    }

    /// <summary>Loads what belongs to the user who has just signed in, then opens the first screen.</summary>
    /// <param name="identifier">What was typed to sign in; without it the user's address is offered the next time.</param>
    internal static async Task EnterAsync(AuthResult result, string? identifier = null)
    {
        var app = AppManager.instance!;
        Remember(identifier ?? app.userManager.email ?? "");
        // Started without being awaited, so the user data is fetched beside the bootstrap and the
        // first screen does not wait for it.
        app.Run(app.userManager.FetchUserDataAsync);
        await app.PostLoginBootstrapAsync();
        await app.menuManager.StartOverAsync(result.firstLogin ? MenuId.MenuQuestions : MenuId.MenuHome);
    }

    /// <summary>The identifier that the form holds the next time.</summary>
    internal static void Remember(string identifier)
    {
        PlayerPrefs.SetString(LastMailKey, identifier);
        PlayerPrefsExt.SetDirty();
    }

    /// <summary>Earlier versions kept the password.</summary>
    private static void ForgetPassword()
    {
        PlayerPrefs.DeleteKey("lastPass");
        PlayerPrefs.Save();
        // Looks first, so that the store is asked to delete only when there is something to
        // delete.
        if (SecureStorage.Get(SecureStorage.KEY_LAST_LOGIN_PASS) != null)
            SecureStorage.Delete(SecureStorage.KEY_LAST_LOGIN_PASS);
    }

    private void OnLoginClicked()
    {
        // The identifier is normalized but the password is taken exactly as typed, since blanks in
        // it may count.
        var identifier = NormalizeIdentifier(_email.inputField.Text);
        var password = _pass.inputField.Text ?? "";
        if (identifier == "")
            _info.ShowInView("MenuLogin_Error_MissingMail");
        else if (password == "")
            _info.ShowInView("MenuLogin_Error_MissingPass");
        else
            SignIn(() => _app.RunQuietlyAsync(() => _app.authManager.LoginWithEmailAsync(identifier, password)), identifier);
    }

    /// <summary>While the browser asks, a message says so. Closing it gives the sign-in up.</summary>
    private async Task<AuthResult> LoginWithGoogleAsync()
    {
        // A child of the menu's lifetime, so that this attempt can be ended by itself while the
        // menu stays open.
        var attempt = lifetime.CreateChild();
        var signIn = _app.authManager.LoginWithGoogleAsync(attempt.closing);
        // An answer that is already there needs no browser, so no waiting message flashes up.
        if (signIn.IsCompleted)
            return await signIn;
        var message = _app.popupManager.Tell(L.Get("MenuLogin_Google"), L.Get("MenuLogin_Browser_Wait"));
        message.SetButtonLabel(L.Get("Global_Cancel"));
        // Closing the message ends the attempt, whose token was given to the call. The code still
        // awaits that call and returns its result to SignIn.
        message.onClosed += attempt.End;
        var result = await signIn;
        message.ClosePopup();
        return result;
    }

    /// <summary>Its buttons are off until the next screen has come, so that one sign-in opens one session.</summary>
    private void SignIn(Func<Task<AuthResult>> ask, string? identifier = null) => Run(async () =>
    {
        _info.Hide();
        _ways.IsEnabled = false;
        AuthResult result;
        // The buttons come back even when the call or the entering throws. The exception then
        // passes on, and the error display below is skipped.
        try
        {
            result = await ask();
            if (result.ok)
                await _app.RunQuietlyAsync(() => EnterAsync(result, identifier));
        }
        finally
        {
            _ways.IsEnabled = true;
        }
        if (!result.ok)
            ApplyLoginError(result);
    });

    private void ApplyLoginError(AuthResult result)
    {
        _pass.TakeFocus();
        // Set on each failure, so the button for another verification mail disappears again when
        // the next attempt fails for a different reason.
        _resendVerifButton.IsVisible = result.errorCode == "email_not_verified";
        switch (result.errorCode)
        {
            // The user gave up, so nothing is said. This case and "google_config_missing" must
            // stand above the prefix cases: both codes begin with "google_" and would otherwise be
            // reported as a Google failure.
            case "google_cancelled" or "apple_cancelled":
                break;
            case "invalid_credentials":
                _info.ShowInView("MenuLogin_Error_Unknow");
                _pass.inputField.SelectAll();
                break;
            case "email_not_verified":
                _info.ShowInView("MenuLogin_Error_NotVerified");
                break;
            case "too_many":
                _info.ShowInView("MenuLogin_Error_TooMany");
                break;
            case "social_disabled" or "google_config_missing":
                _info.ShowInView("MenuLogin_Error_SocialDisabled");
                break;
            case { } code when code.StartsWith("apple_", StringComparison.Ordinal):
                _info.ShowInView("MenuLogin_Error_AppleAuth");
                break;
            case { } code when code.StartsWith("google_", StringComparison.Ordinal):
                _info.ShowInView("MenuLogin_Error_GoogleAuth");
                break;
            // A null code lands here too, because the two prefix cases match only a code that is
            // not null.
            default:
                AppLog.Warning("[MenuLogin] unmapped login error: code=" + result.errorCode);
                _info.ShowInView("Global_Error");
                break;
        }
    }

    private void OnForgotClicked() =>
        SendMail(_forgotButton, identifier => new WebServiceAuthForgot(identifier), "PopupForgotPass_Title", "PopupForgotPass_Body");

    private void OnResendVerifClicked() =>
        SendMail(_resendVerifButton, identifier => new WebServiceAuthResendVerification(identifier), "PopupVerifMail_Title", "PopupVerifMail_Body");

    /// <summary>Has the server write to the address in the form, and says what to expect.</summary>
    private void SendMail(Button button, Func<string, WebServiceBase> make, string titleId, string bodyId)
    {
        var identifier = NormalizeIdentifier(_email.inputField.Text);
        if (identifier == "")
            _info.ShowInView("MenuLogin_Error_MissingMail");
        else
            Run(SendAsync);

        async Task SendAsync()
        {
            // Off while the call runs, so that a second press does not ask for a second mail.
            button.IsEnabled = false;
            var call = make(identifier);
            await call.RunAsync();
            // If the menu has closed during the call, this throws and nothing below touches its
            // controls or opens a message.
            closing.ThrowIfCancellationRequested();
            button.IsEnabled = true;
            if (call.hasFailed)
            {
                _info.ShowInView("Global_Error");
                return;
            }
            // The verification mail is on its way, so its button goes until a sign-in fails for
            // that reason again. The button for a forgotten password stays.
            if (button == _resendVerifButton)
                button.IsVisible = false;
            _info.Hide();
            MailNotice.Show(titleId, bodyId);
        }
    }

    private void OnAccountRecovered()
    {
        _app.popupManager.Tell(null, L.Get("MenuLogin_AccountRecovered_Toast"));
        // Records under the key of AuthManager that the user has been told.
        PlayerPrefs.SetInt(AuthManager.RecoveredToastKey, 1);
        PlayerPrefsExt.SetDirty();
    }
}
