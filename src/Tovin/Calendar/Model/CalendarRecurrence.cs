using System.Globalization;

namespace Tovin.Calendar;

/// <summary>The rule of a repeating event. The server works out the occurrences; here it is shown, edited and put into words.</summary>
public sealed class CalendarRecurrence(Dictionary<string, object?> dic)
{
    /// <summary>The days of the week as rules name them, Monday first.</summary>
    internal static readonly string[] DayCodes = ["MO", "TU", "WE", "TH", "FR", "SA", "SU"];

    private int _interval = DicTools.GetValueInt32(dic, "interval");

    public enum FrequencyType { DAILY, WEEKLY, MONTHLY, YEARLY, NONE }

    public enum EndType { NEVER, DATE, COUNT }

    /// <summary>How far a change of a repeating event reaches. Sent by name.</summary>
    public enum Scope { single, this_and_following, all }

    /// <summary>As the server wrote it.</summary>
    public string? frequency { get; private set; } = DicTools.GetValueString(dic, "frequency");

    public FrequencyType frequencyType => ParseTools.TryParseEnum<FrequencyType>(frequency, out var type) ? type : FrequencyType.NONE;

    /// <summary>1 for every period, 2 for every second one.</summary>
    public int interval => Math.Max(1, _interval);

    /// <summary>The number of occurrences, 0 for no limit.</summary>
    public int count { get; private set; } = DicTools.GetValueInt32(dic, "count");

    /// <summary>The last moment that counts, as text; none for no end.</summary>
    public string? until { get; private set; } = DicTools.GetValueString(dic, "until");

    /// <summary>The days of a weekly rule, from "MO" to "SU".</summary>
    public string?[]? byWeekDay { get; private set; } = DicTools.GetValueListAsStringArray(dic, "by_week_day");

    /// <summary>Whether the rule says no more than daily, weekly, monthly or yearly.</summary>
    public bool isSimple => string.IsNullOrEmpty(until) && count == 0 && interval == 1 && byWeekDay is not { Length: > 0 };

    /// <summary>The rule that an editor starts from.</summary>
    public static Dictionary<string, object?> CreateNewDataDic() => new() { ["frequency"] = nameof(FrequencyType.DAILY), ["interval"] = 1 };

    /// <summary>The rule that says no more than daily, weekly, monthly or yearly.</summary>
    public static CalendarRecurrence Every(FrequencyType type) => new(new() { ["frequency"] = type.ToString() });

    /// <summary>The same for two rules that say the same. Of the end its day counts.</summary>
    public string GetFingerprint()
    {
        var rule = new Dictionary<string, object?>(ToBody());
        if (rule.ContainsKey("interval"))
            rule["interval"] = interval;
        if (CalendarTime.TryParse(until, out var end))
            rule["until"] = CalendarTime.ToDay(end).Date.ToString("o", CultureInfo.InvariantCulture);
        return JSON.Serialize(rule);
    }

    /// <summary>The rule as it is sent: a simple one is its frequency alone.</summary>
    public Dictionary<string, object?> ToBody() => isSimple ? new() { ["frequency"] = frequencyType.ToString() } : GetDataAsDic();

    public Dictionary<string, object?> GetDataAsDic()
    {
        var data = new Dictionary<string, object?> { ["frequency"] = frequency };
        if (frequencyType == FrequencyType.WEEKLY && byWeekDay != null)
            data["by_week_day"] = byWeekDay.ToList<object?>();
        if (count > 0)
            data["count"] = count;
        data["interval"] = _interval;
        if (!string.IsNullOrEmpty(until))
            data["until"] = until;
        return data;
    }

    /// <summary>The same rule for an event that takes place some days later, or earlier.</summary>
    public CalendarRecurrence WithWeekDaysAfter(int days)
    {
        var moved = new CalendarRecurrence(GetDataAsDic());
        var count = DayCodes.Length;
        if (byWeekDay is { Length: > 0 } codes)
            moved.SetByWeekDay(DayCodes.Where((_, day) => codes.Contains(DayCodes[(((day - days) % count) + count) % count])));
        return moved;
    }

    /// <summary>The first day of the rule from a day on.</summary>
    public DateTime GetFirstDay(DateTime from)
    {
        var week = Enumerable.Range(0, DayCodes.Length).Select(day => from.AddDays(day));
        return week.FirstOrDefault(day => byWeekDay?.Contains(DayCodes[ConvertTools.ToMondayIdx(day.DayOfWeek)]) == true, from);
    }

    public void SetFrequency(FrequencyType type) => frequency = type.ToString();

    public void SetInterval(int value) => _interval = value;

    public void SetCount(int value) => count = value;

    public void SetByWeekDay(IEnumerable<string> codes) => byWeekDay = [.. codes];

    /// <param name="zone">Whose clocks are meant, when not those that tell whole days.</param>
    public void SetUntil(DateTime date, TimeZoneInfo? zone = null) => until = CalendarTime.ToText(date, zone ?? CalendarTime.dayZone);

    public void ResetUntil() => until = null;

    /// <summary>A rule ends in one way only.</summary>
    /// <param name="value">The number of occurrences, or the last moment.</param>
    public void SetEndType(EndType type, object? value)
    {
        SetCount(type == EndType.COUNT ? (int)value! : 0);
        if (type == EndType.DATE)
            SetUntil((DateTime)value!);
        else
            ResetUntil();
    }

    /// <summary>The rule as a sentence in the current language.</summary>
    public string GetDisplayText()
    {
        var name = (frequency ?? "").Trim().ToUpperInvariant() switch
        {
            "DAILY" => "Daily",
            "WEEKLY" => "Weekly",
            "MONTHLY" => "Monthly",
            "YEARLY" => "Yearly",
            _ => null,
        };
        if (name == null)
            return "";
        var text = interval == 1
            ? L.Get("Global_Recurrence_" + name)
            : L.Get($"Global_Recurrence_{name}Interval").Replace("%COUNT%", ToText(interval));
        if (name == "Weekly" && BuildWeekDaysText() is { Length: > 0 } days)
            text += " " + days;
        return BuildEndText() is { Length: > 0 } end ? $"{text}{L.Get("Global_Recurrence_Separator")} {end}" : text;
    }

    private string BuildWeekDaysText()
    {
        var names = (byWeekDay ?? [])
            .Select(code => Array.IndexOf(DayCodes, (code ?? "").Trim().ToUpperInvariant()))
            .Where(day => day >= 0)
            .Select(day => L.Get($"Global_Date_Days_{day + 1}"))
            .ToArray();
        return names switch
        {
            [] => "",
            [var day] => L.Get("Global_Recurrence_OnDay").Replace("%DAY%", day),
            [var first, var second] => L.Get("Global_Recurrence_OnDayTwo").Replace("%DAY1%", first).Replace("%DAY2%", second),
            [.. var all, var last] => L.Get("Global_Recurrence_OnDayMultiple").Replace("%DAYS%", string.Join(", ", all)).Replace("%DAYLAST%", last),
        };
    }

    private string BuildEndText()
    {
        if (count > 0)
            return L.Get(count == 1 ? "Global_Recurrence_CountSingle" : "Global_Recurrence_CountMultiple").Replace("%COUNT%", ToText(count));
        return CalendarTime.TryParse(until, out var end)
            ? L.Get("Global_Recurrence_Until").Replace("%DATE%", CalendarTime.ToDay(end).ToString("d", AccessibilityLabels.culture))
            : "";
    }

    private static string ToText(int number) => number.ToString(CultureInfo.InvariantCulture);
}
