using System.Globalization;
using Tovin.Accounts;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Notifications;

/// <summary>
/// The notices that wait for their time. They outlast the program: one whose time came while it was closed, or while the
/// computer slept, is shown late on the same day, or soon after it, and then not at all.
/// </summary>
internal sealed class NotificationSchedule
{
    /// <summary>Timers stand still while the computer sleeps, so none is trusted for longer.</summary>
    private static readonly TimeSpan LongestWait = TimeSpan.FromMinutes(1);

    /// <summary>The end of a timer at five to midnight is still news at five past.</summary>
    private static readonly TimeSpan News = TimeSpan.FromHours(1);

    /// <summary>A clock may be a day ahead for some minutes: what seems to be over by then waits on until that is sure.</summary>
    private static readonly TimeSpan LongestError = TimeSpan.FromDays(2);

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

    /// <summary>Puts a new plan in the place of what waits of a type. What is due is shown first.</summary>
    public void Replace(Type type, IEnumerable<Entry?> plan)
    {
        var now = Clock.UtcNow;
        ShowDue(now);
        Set([.. _entries.Where(entry => entry.type != type).Concat(plan.OfType<Entry>().Where(entry => entry.utc > now)).OrderBy(entry => entry.id)]);
    }

    public void Clear() => Set([]);

    public void ShowDue(DateTime now)
    {
        var due = _entries.FindAll(entry => entry.utc <= now && !IsOver(entry, now));
        Set([.. _entries.Except(due).Where(entry => now - entry.utc < LongestError)]);
        due.ForEach(_show);
    }

    private static bool IsOver(Entry entry, DateTime now) => now - entry.utc > News && now - entry.utc > Clock.Now.TimeOfDay;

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
        _timer.Stop();
        if (entries.Count == 0)
            return;
        var now = Clock.UtcNow;
        var next = entries.Where(entry => !IsOver(entry, now)).Select(entry => entry.utc).Append(now + LongestWait).Min();
        _timer.After(next > now ? next - now : TimeSpan.Zero, () => ShowDue(Clock.UtcNow));
    }

    /// <param name="tap">What a click opens.</param>
    public sealed record Entry(int id, Type type, DateTime utc, string title, string text, string? tap)
    {
        /// <summary>None for what is damaged, or of a type that this version does not know.</summary>
        public static Entry? Read(Dictionary<string, object?> data) =>
            ParseTools.TryParseEnum<Type>(DicTools.GetValueString(data, "type"), out var type)
            && DateTimeOffset.TryParse(DicTools.GetValueString(data, "utc"), CultureInfo.InvariantCulture, out var time)
                ? new(DicTools.GetValueInt32(data, "id"), type, time.UtcDateTime,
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
