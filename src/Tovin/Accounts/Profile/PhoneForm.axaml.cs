using System.Globalization;
using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Accounts;

/// <summary>
/// The user's mobile number, proved by a code, and the leave to write to it. Each step is saved at once. A code on its way
/// is remembered, so that the program may be closed meanwhile.
/// </summary>
public partial class PhoneForm : UserControl
{
    private const double PENDING_CODE_MINUTES = 30;

    private readonly AppManager _app = AppManager.instance!;
    private readonly UserManager _account = AppManager.instance!.userManager;
    private readonly string _sentToKey = AppManager.instance!.account.KeyOf("PhoneCode_SentTo");
    private readonly string _sentAtKey = AppManager.instance!.account.KeyOf("PhoneCode_SentAt");

    /// <summary>The number that the last code was sent to.</summary>
    private string? _phoneE164;

    /// <summary>What the number's field held when it was last saved or sent a code to.</summary>
    private string _settled = "";

    public PhoneForm()
    {
        InitializeComponent();
        _sendCodeButton.Click += (_, _) => OnSendCodeClicked();
        _sendCodeButton.PressOnEnter(_phoneInput);
        _verifyButton.Click += (_, _) => OnVerifyClicked();
        _verifyButton.PressOnEnter(_codeInput);
        foreach (var field in new[] { _phoneInput, _codeInput })
            field.inputField.TextChanged += (_, _) => field.SetError(null);
        _smsConsentToggle.SetValue(_account.smsConsent);
        _smsConsentToggle.OnUserChange(enabled => _app.Run(() => SetConsentAsync(enabled)));
        _phoneInput.SetInputText(_account.phone);
        if (_account.phoneVerified)
            ShowVerified();
        RestorePendingCode(); // also of a number that is to take the place of a verified one
        _settled = typedPhone;
    }

    /// <summary>A number or a code has been typed that the server has not got. The profile's own button does not send it.</summary>
    public bool isUnproved => typedPhone != _settled || (_codeRoot.IsVisible && typedCode != "");

    private string typedPhone => _phoneInput.inputField.Text?.Trim() ?? "";

    private string typedCode => _codeInput.inputField.Text?.Trim() ?? "";

    public void AskForProof() => (typedPhone != _settled ? _phoneInput : _codeInput).Refuse("PopupProfil_Phone_Error_NotProved");

    private void ShowVerified()
    {
        _codeRoot.IsVisible = false;
        _smsConsentToggle.IsEnabled = true;
        _phoneStatusLabel.ShowInView("PopupProfil_Phone_Verified", "success");
    }

    private void RestorePendingCode()
    {
        var sentTo = PlayerPrefs.GetString(_sentToKey);
        if (sentTo == "")
            return;
        if (IsCodeLate())
        {
            ClearPendingCode();
            return;
        }
        _phoneInput.SetInputText(sentTo);
        ShowCodeSent(sentTo, "…" + (sentTo.Length > 2 ? sentTo[^2..] : ""));
    }

    private void OnSendCodeClicked()
    {
        if (typedPhone == "")
            _phoneInput.Refuse("PopupProfil_Phone_Error_Empty");
        else if (PhoneE164.Normalize(typedPhone) is not { } phone)
            _phoneInput.Refuse("PopupProfil_Phone_Error_Invalid");
        else
            _app.Run(() => SendCodeAsync(phone));
    }

    private void OnVerifyClicked()
    {
        if (typedCode == "")
            _codeInput.Refuse("PopupProfil_Phone_Error_CodeEmpty");
        else
            _app.Run(() => VerifyAsync(typedCode));
    }

    private async Task SendCodeAsync(string phone)
    {
        var sign = MakeSign("PopupProfil_Phone_Error_SendFailed") with
        {
            field = _phoneInput,
            refusals = [(400, "PopupProfil_Phone_Error_Invalid"), (409, "PopupProfil_Phone_Error_NoSms"), (429, "PopupProfil_Phone_Error_RateLimited")],
        };
        if (await _app.SaveAsync(new WebServiceApiUserPostPhone(phone), sign) is not { } masked)
            return;
        PlayerPrefs.SetString(_sentToKey, phone);
        PlayerPrefs.SetString(_sentAtKey, Clock.UtcNow.Ticks.ToString(CultureInfo.InvariantCulture));
        PlayerPrefs.Save();
        _codeInput.SetInputText("");
        ShowCodeSent(phone, masked);
        _codeInput.TakeFocus();
    }

    private void ShowCodeSent(string phone, string masked)
    {
        (_phoneE164, _settled) = (phone, typedPhone);
        _codeRoot.IsVisible = true;
        _phoneStatusLabel.ShowInView(() => L.Get("PopupProfil_Phone_CodeSent").Replace("{0}", masked) + LocalHint(), "info");
    }

    /// <summary>The program's own server sends no text messages: whoever uses it reads them where they lie.</summary>
    private static string LocalHint() => LocalServer.outbox is { } folder ? "\n" + string.Format(L.Get("PopupProfil_Phone_LocalSms"), folder) : "";

    private async Task VerifyAsync(string code)
    {
        var sign = MakeSign("Global_Error") with { field = _codeInput, refusals = [(429, "PopupProfil_Phone_Error_TooManyTries")] };
        if (await _app.SaveAsync(new WebServiceApiUserVerifyPhone(code), sign) is not { } answer)
            return;
        if (!answer.isVerified)
        {
            _codeInput.Refuse(IsCodeLate() ? "PopupProfil_Phone_Error_CodeLate" : "PopupProfil_Phone_Error_BadCode");
            return;
        }
        ClearPendingCode();
        _account.UpdatePhoneState(_phoneE164, verified: true);
        _phoneInput.SetInputText(_phoneE164);
        _settled = typedPhone;
        ShowVerified();
    }

    private async Task SetConsentAsync(bool enabled)
    {
        if (!await _app.SaveAsync(new WebServiceApiUserPutSmsConsent(enabled), MakeSign("PopupProfil_Phone_Error_ConsentFailed")))
        {
            _smsConsentToggle.SetValue(!enabled);
            return;
        }
        _account.UpdatePhoneState(consent: enabled);
        _phoneStatusLabel.ShowInView(enabled ? "PopupProfil_Phone_ConsentOn" : "PopupProfil_Phone_ConsentOff", "success");
    }

    private FailureSign MakeSign(string textId) =>
        new(this.FindAncestorOfType<Popup>()?.lifetime, _phoneStatusLabel) { form = this, title = L.Get("PopupProfil_Phone"), textId = textId };

    private bool IsCodeLate() =>
        !long.TryParse(PlayerPrefs.GetString(_sentAtKey), CultureInfo.InvariantCulture, out var sentAt)
        || Clock.UtcNow - new DateTime(sentAt, DateTimeKind.Utc) > TimeSpan.FromMinutes(PENDING_CODE_MINUTES);

    private void ClearPendingCode()
    {
        PlayerPrefs.DeleteKey(_sentToKey);
        PlayerPrefs.DeleteKey(_sentAtKey);
        PlayerPrefsExt.SetDirty();
    }
}
