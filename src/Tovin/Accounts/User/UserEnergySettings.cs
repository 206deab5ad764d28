namespace Tovin.Accounts;

/// <summary>How much energy the user has and when to warn.</summary>
public sealed record UserEnergySettings
{
    public UserEnergySettings(Dictionary<string, object?>? data = null)
    {
        maxPerDay = DicTools.GetValueInt32(data, "max_per_day");
        maxPerEvent = DicTools.GetValueInt32(data, "max_per_event");
        thresholdPerDay = DicTools.GetValueInt32(data, "threshold_per_day");
        thresholdPerWeek = DicTools.GetValueInt32(data, "threshold_per_week");
        displayInAgenda = DicTools.GetValueBool(data, "display_in_agenda");
        pauseRemindersPerDay = DicTools.GetValueInt32(data, "pause_reminders_per_day");
    }

    public int maxPerDay { get; set; }

    public int maxPerEvent { get; set; }

    public int thresholdPerDay { get; set; }

    public int thresholdPerWeek { get; set; }

    public bool displayInAgenda { get; set; }

    public int pauseRemindersPerDay { get; set; }

    /// <summary>The server has told them: no budget is without energy.</summary>
    public bool isKnown => maxPerDay > 0;
}
