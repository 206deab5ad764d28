using System.Globalization;
using Avalonia.Threading;
using Tovin.Accounts;

namespace Tovin.Calendar;

/// <summary>
/// One user's last known events on the disk, so that the agenda is filled before the server answers.
/// Each month is a file; a month that has changed is written again once the changes have come to rest.
/// </summary>
public sealed class MonthCache
{
    internal const string CACHE_FOLDER = "CalendarCache";
    private const string KnownDaysFile = "days.txt";
    private const string MonthFormat = "yyyy-MM";
    private static readonly TimeSpan SAVE_DELAY = TimeSpan.FromSeconds(2);

    private readonly Func<DateOnly, IEnumerable<CalendarItem>> _getItems;
    private readonly HashSet<DateOnly> _knownDays;
    private readonly string _folder;
    private readonly HashSet<DateOnly> _dirtyMonths = [];
    private readonly ITimer _pause;
    private Task _writing = Task.CompletedTask;

    /// <param name="getItems">The events of the month that begins with a day.</param>
    /// <param name="knownDays">The days whose events are all there, which is kept too: a day without any may be free, or never asked for.</param>
    public MonthCache(Account account, Func<DateOnly, IEnumerable<CalendarItem>> getItems, HashSet<DateOnly> knownDays)
    {
        (_getItems, _knownDays) = (getItems, knownDays);
        _folder = Path.Combine(AppPaths.data, CACHE_FOLDER, account.storageName);
        _pause = UiTimer.Once(Timeout.InfiniteTimeSpan, SaveToDisk);
        account.lifetime.OnEnd(Close);
    }

    /// <summary>Earlier versions kept the events of all users in one place.</summary>
    public static void DeleteSharedLegacyCache()
    {
        try
        {
            var folder = Path.Combine(AppPaths.data, CACHE_FOLDER);
            foreach (var file in Directory.Exists(folder) ? Directory.GetFiles(folder, "*.json") : [])
                File.Delete(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[CalendarManager] Legacy cache cleanup failed: " + error.Message);
        }
    }

    /// <summary>Everything that is stored. A file that cannot be read is left out.</summary>
    public List<CalendarItem> LoadFromDisk()
    {
        try
        {
            ReadKnownDays();
            return Directory.Exists(_folder) ? [.. Directory.GetFiles(_folder, "*.json").SelectMany(ReadMonth)] : [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[CalendarManager] LoadFromDisk failed: " + error.Message);
            _knownDays.Clear();
            return [];
        }
    }

    public void MarkMonthDirty(DateOnly day)
    {
        _dirtyMonths.Add(new DateOnly(day.Year, day.Month, 1));
        _pause.Change(SAVE_DELAY, Timeout.InfiniteTimeSpan);
    }

    /// <summary>Saves what has still to be saved. Nothing can be marked after it.</summary>
    private void Close()
    {
        _pause.Dispose();
        SaveToDisk();
        _writing.Wait();
    }

    /// <summary>The events are taken as they are now; a worker writes them, because a disk may take its time.</summary>
    private void SaveToDisk()
    {
        if (_dirtyMonths.Count == 0)
            return;
        var months = _dirtyMonths.ToDictionary(month => month, month => _getItems(month).Select(item => item.GetDataAsDic()).ToArray());
        _dirtyMonths.Clear();
        var days = string.Join('\n', _knownDays.Order().Select(day => day.ToString("O", CultureInfo.InvariantCulture)));
        _writing = _writing.ContinueWith(_ => Write(months, days), TaskScheduler.Default);
    }

    /// <summary>The known days come last, and only when their events are on the disk.</summary>
    private void Write(Dictionary<DateOnly, Dictionary<string, object?>[]> months, string days)
    {
        var failed = months.Keys
            .Where(month => !TryWrite(month.ToString(MonthFormat, CultureInfo.InvariantCulture) + ".json", file => WriteMonth(file, months[month])))
            .ToList();
        if (failed.Count > 0)
            Dispatcher.UIThread.Post(() => _dirtyMonths.UnionWith(failed)); // they go with the next save
        else if (days != "")
            TryWrite(KnownDaysFile, file => WriteIfChanged(file, days));
    }

    private bool TryWrite(string name, Action<string> write)
    {
        try
        {
            write(AppPaths.GetFile(_folder, name));
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[CalendarManager] SaveToDisk failed: " + error.Message);
            return false;
        }
    }

    private static void WriteMonth(string file, Dictionary<string, object?>[] records)
    {
        if (records.Length == 0)
            File.Delete(file);
        else
            WriteIfChanged(file, JSON.Serialize(records));
    }

    /// <summary>Most answers of the server bring nothing new.</summary>
    private static void WriteIfChanged(string file, string text)
    {
        if (!File.Exists(file) || File.ReadAllText(file) != text)
            SafeFile.Write(file, text);
    }

    private void ReadKnownDays()
    {
        var file = Path.Combine(_folder, KnownDaysFile);
        foreach (var line in File.Exists(file) ? File.ReadAllLines(file) : [])
        {
            if (DateOnly.TryParseExact(line, "O", out var day))
                _knownDays.Add(day);
        }
    }

    private IEnumerable<CalendarItem> ReadMonth(string file)
    {
        try
        {
            if (JSON.Deserialize(File.ReadAllText(file)) is not List<object?> records)
                throw new FormatException("No list of events");
            var items = records.OfType<Dictionary<string, object?>>().Select(record => new CalendarItem(record)).ToArray();
            MoveStrays(DateOnly.ParseExact(Path.GetFileNameWithoutExtension(file), MonthFormat, CultureInfo.InvariantCulture), items);
            return items;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException or InvalidCastException or OverflowException)
        {
            AppLog.Warning($"[CalendarManager] Cache month skipped ({Path.GetFileName(file)}): {error.Message}");
            _knownDays.RemoveWhere(day => day.ToString(MonthFormat, CultureInfo.InvariantCulture) == Path.GetFileNameWithoutExtension(file));
            return [];
        }
    }

    /// <summary>In another time zone the first hours of a month belong to the one before: left in its file, an event could come back from there after its deletion.</summary>
    private void MoveStrays(DateOnly month, CalendarItem[] items)
    {
        foreach (var day in items.Select(item => DateOnly.FromDateTime(item.startDateWithOverride)).Where(day => (day.Year, day.Month) != (month.Year, month.Month)))
        {
            MarkMonthDirty(month);
            MarkMonthDirty(day);
        }
    }
}
