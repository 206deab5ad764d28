using System.Globalization;
using Tovin.Accounts;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Notifications;

/// <summary>Which types of notification the user wants, and at what time. The server keeps them; the device has a copy.</summary>
public sealed class NotificationPreferences(Account account)
{
    private const string TimeFormat = @"hh\:mm";

    /// <summary>What the server holds of each value that the user has changed since the sign-in.</summary>
    private readonly Dictionary<string, int> _atServer = [];

    /// <summary>A switch or time may have changed, by the user's hand or the server's.</summary>
    public Signal onChanged { get; } = new();

    /// <summary>Whether the server has told how they stand since the sign-in.</summary>
    public bool isLoaded { get; private set; }

    public static bool HasTime(Type type) => type is Type.TodoReminder or Type.EveningMoodCheck;

    public bool IsEnabled(Type type) => PlayerPrefs.GetInt(SwitchKey(type), type is Type.NoiseAlert or Type.BrightLightAlert ? 0 : 1) != 0;

    public TimeSpan GetTime(Type type) => TimeSpan.FromSeconds(PlayerPrefs.GetInt(TimeKey(type), (type == Type.TodoReminder ? 8 : 20) * 3600));

    /// <summary>Without an answer the copy stays. What the user has changed meanwhile stays too.</summary>
    public async Task LoadAsync()
    {
        if (await new WebServiceApiNotificationPrefsGet().ReadAsync(account.lifetime.closing) is not { } served)
            return;
        foreach (var type in Enum.GetValues<Type>())
        {
            Take(SwitchKey(type), DicTools.GetValue(served.enabled, $"{type}") is bool isOn ? Convert.ToInt32(isOn) : null);
            var hasTime = TimeSpan.TryParseExact(DicTools.GetValueString(served.times, $"{type}"), TimeFormat, CultureInfo.InvariantCulture, out var time);
            Take(TimeKey(type), hasTime ? (int)time.TotalSeconds : null);
        }
        isLoaded = true;
        onChanged.Raise();

        void Take(string key, int? value)
        {
            if (!_atServer.ContainsKey(key))
                Store(key, value);
        }
    }

    /// <summary>Holds at once. False when the server has not taken it: then it has been put back.</summary>
    public Task<bool> SetEnabledAsync(Type type, bool isOn) =>
        ChangeAsync(SwitchKey(type), Convert.ToInt32(IsEnabled(type)), Convert.ToInt32(isOn), new("enabled", type, isOn));

    /// <inheritdoc cref="SetEnabledAsync"/>
    public Task<bool> SetTimeAsync(Type type, TimeSpan time) => ChangeAsync(
        TimeKey(type), (int)GetTime(type).TotalSeconds, (int)time.TotalSeconds, new("times", type, time.ToString(TimeFormat, CultureInfo.InvariantCulture)));

    private static void Store(string key, int? value)
    {
        if (value is { } number)
            PlayerPrefs.SetInt(key, number);
        else
            PlayerPrefs.DeleteKey(key);
        PlayerPrefsExt.SetDirty();
    }

    private string SwitchKey(Type type) => account.KeyOf($"Notif_{type}");

    private string TimeKey(Type type) => account.KeyOf($"Notif_{type}_Time");

    /// <summary>Calls to one address travel one after the other, so the server ends with the last change.</summary>
    private async Task<bool> ChangeAsync(string key, int former, int value, WebServiceApiNotificationPrefsPatch call)
    {
        _atServer.TryAdd(key, former);
        Store(key, value);
        onChanged.Raise();
        if (await call.RunAsync())
        {
            _atServer[key] = value;
        }
        else if (PlayerPrefs.GetInt(key) == value)
        {
            Store(key, _atServer[key]);
            onChanged.Raise();
        }
        return !call.hasFailed;
    }
}
