using System.Globalization;
using Avalonia.Media.Imaging;
using Avalonia.Threading;

namespace Tovin.Accounts;

/// <summary>The signed-in user's record, in memory only, and the account that holds what the features keep for him or her.</summary>
public sealed class UserManager
{
    private readonly OrderedDictionary<Type, Func<Account, IAccountData>> _makers = [];
    private UserData _data = new();

    public UserManager() => account = new Account(0, _makers);

    /// <summary>Nobody's while nobody is signed in.</summary>
    public Account account { get; private set; }

    /// <summary>For the few things that stay in the window from one account to the next.</summary>
    public Signal onAccountChanged { get; } = new();

    public Signal onProfileUpdated { get; } = new();

    public Signal onAvatarUpdated { get; } = new();

    public Signal onEnergySettingsUpdated { get; } = new();

    public Signal onEstablishmentUpdated { get; } = new();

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

    public bool IsStudent => globalRoles.Contains("student");

    public bool IsTeacher => globalRoles.Contains("teacher");

    public bool IsStaff => globalRoles.Contains("staff");

    public bool IsAdmin => _data.isAdmin;

    public bool IsDeveloper => _data.isDeveloper || globalRoles.Contains("developer");

    /// <summary>Whether the demo account and the test panels are offered.</summary>
    public bool CanUseTestTools => !AppManager.IS_QUARN_BUILD && (IsAdmin || IsDeveloper);

    /// <summary>Each feature names at the start what it keeps for a user.</summary>
    public void Add<T>(Func<Account, T> make) where T : IAccountData => _makers.Add(typeof(T), account => make(account));

    /// <summary>Reads the user's record. Without a good answer it stays as it is.</summary>
    public async Task<WebServiceApiGetMe> FetchUserDataAsync()
    {
        var call = new WebServiceApiGetMe();
        if (await account.turns.ReadAsync(() => (call = new WebServiceApiGetMe()).ReadAsync()) is { } data)
            UpdateData(data);
        return call;
    }

    /// <summary>Takes the record of the session's user. The first one opens the account; that of a stranger changes nothing.</summary>
    public void UpdateData(UserData data)
    {
        if (userId != 0 && data.id != userId)
            return;
        data.KeepPhoneOf(_data);
        if (!data.energySettings.isKnown)
            data.energySettings = energySettings;
        _data = data;
        if (account.userId != data.id)
            ChangeAccount();
        onProfileUpdated.Raise();
        onAvatarUpdated.Raise();
        onEnergySettingsUpdated.Raise();
        onEstablishmentUpdated.Raise();
    }

    public void UpdateProfile(Dictionary<string, object?> data)
    {
        _data.profile = new UserProfile(data);
        onProfileUpdated.Raise();
    }

    public void UpdateAvatar(Dictionary<string, object?> data)
    {
        _data.avatar = new UserAvatar(data);
        onAvatarUpdated.Raise();
    }

    /// <summary>Puts a copy of these settings in force on the device.</summary>
    public void UpdateEnergySettings(UserEnergySettings settings)
    {
        _data.energySettings = settings with { };
        onEnergySettingsUpdated.Raise();
    }

    /// <summary>Has the server keep these settings. Which ones are in force on the device is for the screens to say.</summary>
    public Task<bool> SaveEnergySettingsAsync(UserEnergySettings settings) =>
        account.turns.ChangeAsync(nameof(energySettings), () => new WebServiceApiEnergySettingsSet(settings).RunAsync());

    /// <summary>Saves changes of the profile. The device shows them once the server has them.</summary>
    public Task<WebServiceApiProfile> SaveProfileAsync(params (string Key, object? Value)[] changes) => account.turns.ChangeAsync(nameof(profile), async () =>
    {
        var (former, data) = (profile.With(), profile.With(changes));
        // The rest may have been changed in another window; what is null stays as the server has it.
        var call = new WebServiceApiProfile(data.ToDictionary(one => one.Key, one => Equals(one.Value, former[one.Key]) ? null : one.Value));
        if (await call.RunAsync())
            UpdateProfile(profile.With(changes)); // what is older may have been read again meanwhile
        return call;
    });

    /// <summary>Replaces the user's picture. False when the server did not take it.</summary>
    public Task<bool> SaveAvatarAsync(Bitmap picture) => account.turns.ChangeAsync(nameof(avatar), async () =>
    {
        if (await new WebServiceApiMediaAvatar(picture).ReadAsync() is not { } url)
            return false;
        var now = Clock.UtcNow;
        AppManager.instance?.spriteManager.SaveTexture(url, now, picture);
        UpdateAvatar(new() { ["url"] = url, ["updated_at"] = now.ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture) });
        return true;
    });

    /// <summary>What is not given stays.</summary>
    public void UpdatePhoneState(string? phone = null, bool? verified = null, bool? consent = null)
    {
        _data.phone = phone ?? _data.phone;
        _data.phoneVerified = verified ?? _data.phoneVerified;
        _data.smsConsent = consent ?? _data.smsConsent;
    }

    /// <summary>Signs out. The device forgets the user at once, whatever the server answers; the caller opens the sign-in screen.</summary>
    public void Logout()
    {
        var app = AppManager.instance!;
        if (!app.authManager.isRevoked) // else the server has done it, and the sign-in screen says so
        {
            var disable = new WebServiceApiPushDisable(app.firebaseManager.deviceId);
            app.Run(() => disable.RunAsync());
            app.Run(app.authManager.LogoutAsync);
        }
        ClearCachedData();
    }

    /// <summary>Deletes the account and opens the sign-in screen; after a failure the user stays signed in.</summary>
    public void DeleteAccount() => AppManager.instance!.Run(DeleteAccountAsync);

    private async Task DeleteAccountAsync()
    {
        var app = AppManager.instance!;
        var (call, deleted) = (new WebServiceApiDeleteAccount(), account);
        await app.RunLockedAsync(() => call.RunAsync());
        if (!call.hasFailed || (call.wasUnanswered && app.authManager.isRevoked)) // with the account its session has ended
        {
            app.authManager.AcceptRevocation();
            DeletedAccounts.Add(deleted);
            await app.LeaveAccountAsync();
            return;
        }
        AppLog.Warning($"[UserManager] DeleteAccount failed: code={call.errorCode} apiError={call.apiError}");
        app.popupManager.Tell(L.Get("PopupConfirm_DeleteAccount_Title"), L.Get("PopupConfirm_DeleteAccount_Error"));
    }

    /// <summary>Forgets all of the user's data.</summary>
    public void ClearCachedData()
    {
        if (userId == 0)
            return;
        account.Forget();
        _data = new UserData();
        ChangeAccount();
    }

    /// <summary>
    /// The server has ended the session. Nothing vanishes before the user has read why; then he signs in again.
    /// At the start, before any data is there, the sign-in screen comes and says it by itself.
    /// </summary>
    public void OnSessionRevoked()
    {
        if (userId != 0)
            Dispatcher.UIThread.Post(AskWhenFree, DispatcherPriority.Background); // over the message of the call that failed

        // It never covers an alert that is about to leave, nor what has become of one.
        void AskWhenFree() => AppManager.instance?.shell.When(
            account.lifetime, () => AppManager.instance!.popupManager.topPopup is not (PopupInfo { mustBeRead: true } or { isClosable: false }), AskToSignInAgain);
    }

    private void ChangeAccount()
    {
        account.lifetime.End();
        account = new Account(userId, _makers);
        DeletedAccounts.TakeBack(account);
        onAccountChanged.Raise();
    }

    private void AskToSignInAgain()
    {
        if (AppManager.instance is not { authManager.isRevoked: true } app)
            return;
        var isKept = KeepWords();
        var message = app.popupManager.TellUnasked(
            L.Get("PopupSessionEnded_Title"), L.Get("PopupSessionEnded_Body") + (isKept ? "\n\n" + L.Get("PopupSessionEnded_Kept") : ""));
        message.onClosed += () =>
        {
            KeepWords(); // the message has left the keyboard in the text
            app.Run(app.LeaveAccountAsync);
        };

        bool KeepWords()
        {
            var words = app.shell.ReadUnsaved();
            if (words != "")
                account.Get<UnfinishedWords>().Keep(words);
            return words != "";
        }
    }
}
