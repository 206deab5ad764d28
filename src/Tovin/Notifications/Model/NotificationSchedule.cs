using Tovin.Accounts;
using Tovin.Calendar;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Notifications;

/// <summary>
/// The notices that wait for their time. They outlast the program: one whose time came while it was closed, or while the
/// computer slept, is shown late on the same day and not at all after it.
/// </summary>
internal sealed class NotificationSchedule
{
    /// <summary>Timers stand still while the computer sleeps, so none is trusted for longer.</summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(1);

    private readonly string _key;
    private readonly Action<Entry> _show;
    private readonly Latest _timer;
    private List<Entry> _entries;

    public NotificationSchedule(Account account, Action<Entry> show)
    {
        (_key, _show, _timer) = (account.KeyOf("Notif_ScheduledRefs"), show, new Latest(account.lifetime));
        var stored = JSON.Deserialize(PlayerPrefs.GetString(_key, "[]")) as List<object?> ?? [];
        _entries = [.. stored.OfType<Dictionary<string, object?>>().Select(Entry.Read).OfType<Entry>()];
    }

    public int Add(Type type, DateTime utc, string title, string text)
    {
        var entry = new Entry(Random.Shared.Next(1, int.MaxValue), type, utc, title, text, null);
        Set([.. _entries, entry]);
        return entry.id;
    }

    public void Remove(int id) => Set(_entries.FindAll(entry => entry.id != id));

    /// <summary>Puts a new plan in the place of what waits of some types. What is due is shown first.</summary>
    public void Replace(Type[] types, IEnumerable<Entry> plan)
    {
        List<Entry> planned = [.. plan]; // before the look at the clock below, so that no moment falls between the two
        ShowDue();
        Set([.. _entries.Where(entry => !types.Contains(entry.type)), .. planned.Where(entry => entry.utc > Clock.UtcNow)]);
    }

    public void Clear() => Set([]);

    private void ShowDue()
    {
        var due = _entries.FindAll(entry => entry.utc <= Clock.UtcNow);
        Set([.. _entries.Except(due)]);
        foreach (var entry in due.Where(entry => Clock.UtcNow - entry.utc <= Clock.Now.TimeOfDay + LongestWait))
            _show(entry);
    }

    private void Set(List<Entry> entries)
    {
        if (!entries.SequenceEqual(_entries))
        {
            _entries = entries;
            if (entries.Count == 0)
                PlayerPrefs.DeleteKey(_key);
            else
                PlayerPrefs.SetString(_key, JSON.Serialize(entries.ConvertAll(object? (entry) => entry.GetDataAsDic())));
            PlayerPrefsExt.SetDirty();
        }
        if (entries.Count == 0)
            _timer.Stop();
        else
            _timer.After(TimeSpan.FromTicks(Math.Clamp((entries.Min(entry => entry.utc) - Clock.UtcNow).Ticks, 0, LongestWait.Ticks)), ShowDue);
    }

    /// <param name="tap">What a click opens.</param>
    public sealed record Entry(int id, Type type, DateTime utc, string title, string text, string? tap)
    {
        /// <summary>None for what is damaged, or of a type that this version does not know.</summary>
        public static Entry? Read(Dictionary<string, object?> data) =>
            ParseTools.TryParseEnum<Type>(DicTools.GetValueString(data, "type"), out var type)
            && CalendarTime.TryParse(DicTools.GetValueString(data, "utc"), out var time)
                ? new(DicTools.GetValueInt32(data, "id"), type, CalendarTime.ToUtc(time),
                    DicTools.GetValueString(data, "title") ?? "", DicTools.GetValueString(data, "text") ?? "", DicTools.GetValueString(data, "tap"))
                : null;

        public Dictionary<string, object?> GetDataAsDic() => new()
        {
            ["id"] = id,
            ["type"] = $"{type}",
            ["utc"] = $"{DateTime.SpecifyKind(utc, DateTimeKind.Utc):o}",
            ["title"] = title,
            ["text"] = text,
            ["tap"] = tap,
        };
    }
}
