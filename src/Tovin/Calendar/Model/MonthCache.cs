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
    private const string CACHE_FOLDER = "CalendarCache";
    private static readonly TimeSpan SAVE_DELAY = TimeSpan.FromSeconds(2);

    private readonly Func<DateOnly, IEnumerable<CalendarItem>> _getItems;
    private readonly string _folder;
    private readonly HashSet<DateOnly> _dirtyMonths = [];
    private readonly ITimer _pause;
    private Task _writing = Task.CompletedTask;

    /// <param name="getItems">The events of the month that begins with a day.</param>
    public MonthCache(Account account, Func<DateOnly, IEnumerable<CalendarItem>> getItems)
    {
        _getItems = getItems;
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
            return Directory.Exists(_folder) ? [.. Directory.GetFiles(_folder, "*.json").SelectMany(ReadMonth)] : [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[CalendarManager] LoadFromDisk failed: " + error.Message);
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
        _writing = _writing.ContinueWith(_ => Write(months), TaskScheduler.Default);
    }

    private void Write(Dictionary<DateOnly, Dictionary<string, object?>[]> months)
    {
        foreach (var (month, records) in months)
        {
            try
            {
                WriteMonth(AppPaths.GetFile(_folder, month.ToString("yyyy-MM", CultureInfo.InvariantCulture) + ".json"), records);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                AppLog.Warning("[CalendarManager] SaveToDisk failed: " + error.Message);
                Dispatcher.UIThread.Post(() => _dirtyMonths.Add(month)); // goes with the next save
            }
        }
    }

    private static void WriteMonth(string file, Dictionary<string, object?>[] records)
    {
        var text = JSON.Serialize(records);
        if (records.Length == 0)
            File.Delete(file);
        else if (!File.Exists(file) || File.ReadAllText(file) != text) // most answers of the server bring nothing new
            SafeFile.Write(file, text);
    }

    private static IEnumerable<CalendarItem> ReadMonth(string file)
    {
        try
        {
            return JSON.Deserialize(File.ReadAllText(file)) is List<object?> records
                ? records.OfType<Dictionary<string, object?>>().Select(record => new CalendarItem(record)).ToArray()
                : [];
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException or InvalidCastException or OverflowException)
        {
            AppLog.Warning($"[CalendarManager] Cache month skipped ({Path.GetFileName(file)}): {error.Message}");
            return [];
        }
    }
}
