namespace Tovin.Accounts;

/// <summary>How much energy the user has and when to warn. The energy screen changes the values in place to preview them everywhere.</summary>
public sealed class UserEnergySettings(Dictionary<string, object?>? data = null)
{
    public int maxPerDay { get; set; } = DicTools.GetValueInt32(data, "max_per_day");

    public int maxPerEvent { get; set; } = DicTools.GetValueInt32(data, "max_per_event");

    public int thresholdPerDay { get; set; } = DicTools.GetValueInt32(data, "threshold_per_day");

    public int thresholdPerWeek { get; set; } = DicTools.GetValueInt32(data, "threshold_per_week");

    public bool displayInAgenda { get; set; } = DicTools.GetValueBool(data, "display_in_agenda");

    public int pauseRemindersPerDay { get; set; } = DicTools.GetValueInt32(data, "pause_reminders_per_day");
}
