using Avalonia;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Notifications;

/// <summary>A switch for each type of notification, and the times of the daily ones. Every change holds at once.</summary>
public partial class PopupNotificationSettings : Popup
{
    private static readonly Type[] Order =
    [
        Type.AgendaReminder, Type.TodoReminder, Type.EveningMoodCheck, Type.PauseSuggestion, Type.EnergyDailyThreshold, Type.TimerFinished,
        Type.Message, Type.RelationshipRequest, Type.CalendarSource, Type.NoiseAlert, Type.BrightLightAlert,
    ];

    private readonly AppManager _app = AppManager.instance!;
    private readonly NotificationPreferences _preferences;

    public PopupNotificationSettings()
    {
        InitializeComponent();
        _preferences = _app.notificationsManager.preferences;
        foreach (var type in Order)
        {
            AddSwitch(type);
            if (NotificationPreferences.HasTime(type))
                AddTime(type);
        }
        if (!_preferences.isLoaded)
            Run(LoadAsync);
    }

    /// <summary>The copy on this computer may be old, or hold nothing but the defaults.</summary>
    private async Task LoadAsync()
    {
        _notice.Show("Global_Loading");
        await _preferences.LoadAsync().WaitAsync(closing);
        if (_preferences.isLoaded)
            _notice.Hide();
        else
            _notice.ShowFailure(() => Run(LoadAsync));
    }

    private void AddSwitch(Type type)
    {
        var toggle = new SkinnedToggleIcon();
        TextLocalisation.SetId(toggle, $"NotificationType_{type}");
        toggle.OnUserChange(isOn => Save(_preferences.SetEnabledAsync(type, isOn)));
        _rows.Children.Add(toggle);
        Follow(() => toggle.SetValue(_preferences.IsEnabled(type)));
        if (type is not (Type.NoiseAlert or Type.BrightLightAlert))
            return;
        Follow(() => ShowObstacle(toggle, type));
        AppPermissions.onChanged.Listen(lifetime, () => ShowObstacle(toggle, type));
    }

    /// <summary>An alert that was switched on may yet not come: on another computer, or since its device was forbidden.</summary>
    private void ShowObstacle(SkinnedToggleIcon toggle, Type type)
    {
        AppPermissions.Kind? device = type == Type.NoiseAlert ? AppPermissions.Kind.Microphone
            : ILightSensor.current == null ? AppPermissions.Kind.Camera
            : null;
        var id = device is { } needed && _preferences.IsEnabled(type) && !AppPermissions.IsGranted(needed) ? $"PopupNotificationSettings_{type}_NotAllowed"
            : device == AppPermissions.Kind.Camera ? "PopupNotificationSettings_BrightLightAlert_Camera"
            : null;
        TextLocalisation.SetDetailId(toggle, id);
        if (id == null)
            Look.SetDetail(toggle, null);
    }

    private void AddTime(Type type)
    {
        var field = new FieldLabeledTime { Margin = new Thickness(0, 0, 0, 12) };
        TextLocalisation.SetId(field, $"PopupNotificationSettings_{type}_Time");
        field.InitTime(0, showSeconds: false, showHours: true);
        field.SetAccessibleLabel($"PopupNotificationSettings_{type}_Time");
        field.SetPickerTitle($"NotificationType_{type}");
        field.onTimeChosen += seconds => Save(_preferences.SetTimeAsync(type, TimeSpan.FromSeconds(seconds)));
        _rows.Children.Add(field);
        Follow(() =>
        {
            field.SetTime((float)_preferences.GetTime(type).TotalSeconds);
            field.SetInteractable(_preferences.IsEnabled(type));
        });
    }

    private void Follow(Action show)
    {
        _preferences.onChanged.Listen(lifetime, show);
        show();
    }

    private void Save(Task<bool> change) => _app.Run(() => _app.SaveInBackgroundAsync(change));
}
