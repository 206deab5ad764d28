using Avalonia.Controls;
using Avalonia.Input;
using Tovin.Foundation;

namespace Tovin;

/// <summary>Signs the user in. Only the last identifier is remembered, never a password.</summary>
public partial class MenuLogin : Menu
{
    private const string LastMailKey = "lastMail";
    private const double QuietSeconds = 1.5;

    public MenuLogin()
    {
        InitializeComponent();
        _loginButton.Click += (_, _) => OnLoginClicked();
        _forgotButton.Click += (_, _) => OnForgotClicked();
        _resendVerifButton.Click += (_, _) => OnResendVerifClicked();
        _registerButton.Click += (_, _) => Go(MenuId.MenuRegister);
        _activateButton.Click += (_, _) => Go(MenuId.MenuActivation);
        _registerButton.IsVisible = MenuManager.Exists(MenuId.MenuRegister);
        _activateButton.IsVisible = MenuManager.Exists(MenuId.MenuActivation);
        _email.Text = PlayerPrefs.GetString(LastMailKey);
        foreach (var field in new[] { _email, _pass })
        {
            field.TextChanged += (_, _) => ShowInfo(null);
            field.KeyDown += OnFieldKeyDown;
        }
        AppManager.instance!.authManager.onAccountRecovered += OnAccountRecovered;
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
        base.OnMenuReady();
        (string.IsNullOrEmpty(_email.Text) ? _email : _pass).Focus();
    }

    public override void Desactivation()
    {
        if (AppManager.instance is { } app)
            app.authManager.onAccountRecovered -= OnAccountRecovered;
        base.Desactivation();
    }

    /// <summary>Loads what belongs to the user who has just signed in, then opens the first screen.</summary>
    internal static async Task EnterAsync(AuthResult result)
    {
        var app = AppManager.instance!;
        await app.userManager.FetchUserDataAsync();
        await app.userManager.RegisterPushDeviceAsync();
        await app.PostLoginBootstrapAsync();
        Go(result.firstLogin && MenuManager.Exists(MenuId.MenuQuestions) ? MenuId.MenuQuestions : MenuId.MenuHome);
    }

    private static void Go(MenuId id) => AppManager.instance!.menuManager.GetMenu(id)?.Open();

    private static void Tell(string? title, string body)
    {
        var popup = AppManager.instance!.popupManager.OpenPopup<PopupInfo>(PopupManager.PopupId.Info, true);
        popup?.SetTitle(title);
        popup?.SetBody(body);
    }

    private void OnFieldKeyDown(object? sender, KeyEventArgs e)
    {
        if (e.Key != Key.Enter)
            return;
        e.Handled = true;
        OnLoginClicked();
    }

    private void OnLoginClicked()
    {
        var identifier = NormalizeIdentifier(_email.Text);
        var password = _pass.Text ?? "";
        if (identifier == "")
            ShowInfo("MenuLogin_Error_MissingMail");
        else if (password == "")
            ShowInfo("MenuLogin_Error_MissingPass");
        else
            Run(() => CheckLoginAsync(identifier, password));
    }

    private async Task CheckLoginAsync(string identifier, string password)
    {
        var app = AppManager.instance!;
        ShowInfo(null);
        _form.IsEnabled = false;
        app.Lock(this, true, QuietSeconds);
        try
        {
            var result = await app.authManager.LoginWithEmailAsync(identifier, password);
            if (result.ok)
            {
                PlayerPrefs.SetString(LastMailKey, identifier);
                PlayerPrefsExt.SetDirty();
                await EnterAsync(result);
                return; // the form stays off while the next screen comes in
            }
            _form.IsEnabled = true;
            ApplyLoginError(result);
        }
        finally
        {
            app.Unlock(this);
        }
    }

    private void ApplyLoginError(AuthResult result)
    {
        switch (result.errorCode)
        {
            case "invalid_credentials":
                ShowInfo("MenuLogin_Error_Unknow");
                _pass.SelectAll();
                break;
            case "email_not_verified":
                ShowInfo("MenuLogin_Error_NotVerified");
                _resendVerifButton.IsVisible = true;
                break;
            case "too_many":
                ShowInfo("MenuLogin_Error_TooMany");
                break;
            default:
                AppLog.Warning($"[MenuLogin] unmapped login error: code={result.errorCode} message={result.errorMessage}");
                ShowInfo("Global_Error");
                break;
        }
        _pass.Focus();
    }

    private void OnForgotClicked() =>
        SendMail(_forgotButton, identifier => new WebServiceAuthForgot(identifier), "PopupForgotPass_Title", "PopupForgotPass_Body");

    private void OnResendVerifClicked() =>
        SendMail(_resendVerifButton, identifier => new WebServiceAuthResendVerification(identifier), "PopupVerifMail_Title", "PopupVerifMail_Body");

    /// <summary>Has the server write to the address in the form, and says what to expect.</summary>
    private void SendMail(Button button, Func<string, WebServiceBase> make, string titleId, string bodyId)
    {
        var identifier = NormalizeIdentifier(_email.Text);
        if (identifier == "")
            ShowInfo("MenuLogin_Error_MissingMail");
        else
            Run(SendAsync);

        async Task SendAsync()
        {
            button.IsEnabled = false;
            var call = make(identifier);
            await call.RunAsync();
            button.IsEnabled = true;
            if (call.hasFailed)
            {
                ShowInfo("Global_Error");
                return;
            }
            _resendVerifButton.IsVisible = false;
            ShowInfo(null);
            var body = L.Get(bodyId);
            if (LocalServer.outbox is { } folder)
                body += "\n\n" + string.Format(L.Get("MenuLogin_LocalMail"), folder);
            Tell(L.Get(titleId), body);
        }
    }

    private void OnAccountRecovered()
    {
        Tell(null, L.Get("MenuLogin_AccountRecovered_Toast"));
        PlayerPrefs.SetInt(AuthManager.RecoveredToastKey, 1);
        PlayerPrefsExt.SetDirty();
    }

    /// <summary>The one line for messages; none hides it.</summary>
    private void ShowInfo(string? textId)
    {
        TextLocalisation.SetId(_info, textId);
        _info.IsVisible = textId != null;
    }
}
