using System.Globalization;
using Avalonia.Media.Imaging;
using Avalonia.Threading;
using Tovin.Calendar;

namespace Tovin.Accounts;

/// <summary>The signed-in user and all that belongs to him or her, in memory only.</summary>
public sealed class UserManager
{
    private UserData _data = new();
    private string? _pushRegisteredToken;

    public event Action? onProfileUpdated;

    public event Action? onAvatarUpdated;

    public event Action? onEnergySettingsUpdated;

    public event Action? onEstablishmentUpdated;

    /// <summary>What every call to the server carries; none while nobody is signed in.</summary>
    public string? token => AppManager.instance?.authManager.accessToken;

    /// <summary>0 while nobody is signed in.</summary>
    public int userId => _data.id;

    public string? email => _data.email;

    public UserProfile profile => _data.profile;

    public UserAvatar avatar => _data.avatar;

    public UserEnergySettings energySettings => _data.energySettings;

    public UserEstablishment? establishment => _data.establishment;

    public IReadOnlyList<string> globalRoles => _data.globalRoles;

    public string? phone => _data.phone;

    public bool phoneVerified => _data.phoneVerified;

    public bool smsConsent => _data.smsConsent;

    public UserTags tags { get; private set; } = new();

    public bool IsStudent => globalRoles.Contains("student");

    public bool IsTeacher => globalRoles.Contains("teacher");

    public bool IsStaff => globalRoles.Contains("staff");

    public bool IsAdmin => _data.isAdmin;

    public bool IsDeveloper => _data.isDeveloper || globalRoles.Contains("developer");

    /// <summary>Whether the demo account and the test panels are offered.</summary>
    public bool CanUseTestTools => !AppManager.IS_QUARN_BUILD && (IsAdmin || IsDeveloper);

    /// <summary>Reads the user's record. False without a good answer: it stays as it is.</summary>
    public async Task<bool> FetchUserDataAsync()
    {
        var call = new WebServiceApiGetMe(token);
        await call.RunAsync();
        return call.Read(UpdateData);
    }

    /// <summary>Reads the tags and their categories again.</summary>
    public Task FetchTagsAsync() => Task.WhenAll(
        FetchAsync(new WebServiceApiTagsCategoriesGet(token), categories => tags.Refresh(null, categories)),
        FetchAsync(new WebServiceApiTagsGet(token), list => tags.Refresh(list, null)));

    public void UpdateData(Dictionary<string, object?> data) => SetData(new UserData(data, _data));

    /// <summary>Nothing of an earlier user stays.</summary>
    internal void SetData(UserData data)
    {
        if (data.id != userId)
            tags = new UserTags();
        _data = data;
        onProfileUpdated?.Invoke();
        onAvatarUpdated?.Invoke();
        onEnergySettingsUpdated?.Invoke();
        onEstablishmentUpdated?.Invoke();
    }

    public void UpdateProfile(Dictionary<string, object?> data)
    {
        _data.profile = new UserProfile(data);
        onProfileUpdated?.Invoke();
    }

    public void UpdateAvatar(Dictionary<string, object?> data)
    {
        _data.avatar = new UserAvatar(data);
        onAvatarUpdated?.Invoke();
    }

    /// <summary>Saves changes of the profile. The device shows them once the server has them.</summary>
    public async Task<WebServiceApiProfile> SaveProfileAsync(params (string Key, object? Value)[] changes)
    {
        var data = profile.With(changes);
        var call = new WebServiceApiProfile(token, data);
        await call.RunAsync();
        if (!call.hasFailed)
            UpdateProfile(data);
        return call;
    }

    /// <summary>Replaces the user's picture. False when the server did not take it.</summary>
    public async Task<bool> SaveAvatarAsync(Bitmap picture)
    {
        var call = new WebServiceApiMediaAvatar(token, picture);
        await call.RunAsync();
        if (DicTools.GetValueString(call.GetResultAsDic(), "url") is not { Length: > 0 } url)
            return false;
        var now = Clock.UtcNow;
        AppManager.instance?.spriteManager.SaveTexture(url, now, picture);
        UpdateAvatar(new() { ["url"] = url, ["updated_at"] = now.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture) });
        return true;
    }

    /// <summary>What is not given stays.</summary>
    public void UpdatePhoneState(string? phone = null, bool? verified = null, bool? consent = null)
    {
        _data.phone = phone ?? _data.phone;
        _data.phoneVerified = verified ?? _data.phoneVerified;
        _data.smsConsent = consent ?? _data.smsConsent;
    }

    /// <summary>Tells the server where its pushes for the user go, once for each start and account.</summary>
    public async Task RegisterPushDeviceAsync()
    {
        var app = AppManager.instance!;
        var device = app.firebaseManager;
        if (!app.authManager.isLoggedIn || app.authManager.isDemoSession || device.fcmToken == _pushRegisteredToken)
            return;
        var call = new WebServiceApiPushRegister(token, Version.GetVersion(), device.deviceId, device.fcmToken, CultureInfo.CurrentCulture.Name);
        await call.RunAsync();
        if (!call.hasFailed)
            _pushRegisteredToken = device.fcmToken;
    }

    /// <summary>Signs out. The device forgets the user at once, whatever the server answers; the caller opens the sign-in screen.</summary>
    public void Logout()
    {
        var app = AppManager.instance!;
        var disable = new WebServiceApiPushDisable(token, app.firebaseManager.deviceId);
        app.Run(() => disable.RunAsync());
        _pushRegisteredToken = null;
        app.Run(app.authManager.LogoutAsync);
        ClearCachedData();
    }

    /// <summary>Deletes the account and opens the sign-in screen; after a failure the user stays signed in.</summary>
    public void DeleteAccount() => AppManager.instance!.Run(DeleteAccountAsync);

    /// <summary>Reads one of the user's lists again. Without a good answer it stays as it is.</summary>
    private static async Task FetchAsync(WebServiceBase call, Action<List<object?>> refresh)
    {
        await call.RunAsync();
        call.ReadList(refresh);
    }

    private async Task DeleteAccountAsync()
    {
        var app = AppManager.instance!;
        var call = new WebServiceApiDeleteAccount(token);
        await app.RunLockedAsync(() => call.RunAsync());
        if (!call.hasFailed)
        {
            await app.LeaveAccountAsync();
            return;
        }
        AppLog.Warning($"[UserManager] DeleteAccount failed: code={call.errorCode} apiError={call.apiError}");
        app.popupManager.Tell(L.Get("PopupConfirm_DeleteAccount_Title"), L.Get("PopupConfirm_DeleteAccount_Error"));
    }

    /// <summary>Forgets all of the user's data.</summary>
    public void ClearCachedData()
    {
        _data = new UserData();
        tags = new UserTags();
        AppManager.instance!.calendarManager.SetAccount(0);
    }

    /// <summary>
    /// The server has ended the session. Nothing vanishes before the user has read why; then he signs in again.
    /// At the start, before any data is there, the sign-in screen comes and says it by itself.
    /// </summary>
    public void OnSessionRevoked()
    {
        if (userId != 0)
            Dispatcher.UIThread.Post(AskToSignInAgain, DispatcherPriority.Background); // over the message of the call that failed
    }

    private void AskToSignInAgain()
    {
        if (AppManager.instance is not { authManager.isRevoked: true } app)
            return;
        var message = app.popupManager.Tell(L.Get("PopupSessionEnded_Title"), L.Get("PopupSessionEnded_Body"));
        message.onClosed += () => app.Run(app.LeaveAccountAsync);
    }
}
