namespace Tovin.Foundation;

/// <summary>
/// The user's settings on this device, used on the UI thread. Until a file is opened they live in memory only, as in tests.
/// </summary>
public static class PlayerPrefs
{
    private static readonly HashSet<string> Changed = [];
    private static Dictionary<string, object?> _values = [];
    private static string? _file;
    private static bool _hasNews;

    /// <summary>A change could not be written. Trying the same one again does not raise it again.</summary>
    public static Signal<Exception> onNotSaved { get; } = new();

    /// <summary>Reads the settings. A file that cannot be read is set aside, never overwritten.</summary>
    public static void Open(string file)
    {
        _file = file;
        _values = [];
        Changed.Clear();
        if (!File.Exists(file))
            return;
        try
        {
            _values = JSON.Deserialize(SafeFile.Read(file)) as Dictionary<string, object?>
                ?? throw new FormatException("The file holds no settings.");
        }
        catch (Exception exception) when (exception is FormatException or IOException or UnauthorizedAccessException)
        {
            SetAside(file, exception);
        }
    }

    public static bool HasKey(string key) => _values.ContainsKey(key);

    public static List<string> FindKeys(Func<string, bool> matches) => [.. _values.Keys.Where(matches)];

    public static string GetString(string key, string defaultValue = "") =>
        _values.GetValueOrDefault(key) as string ?? defaultValue;

    public static int GetInt(string key, int defaultValue = 0) =>
        _values.GetValueOrDefault(key) is long and >= int.MinValue and <= int.MaxValue and var value ? (int)value : defaultValue;

    public static float GetFloat(string key, float defaultValue = 0)
    {
        var value = _values.GetValueOrDefault(key);
        return value is float or double or long ? ConvertTools.ToFloat(value) : defaultValue;
    }

    public static void SetString(string key, string value) => Set(key, value);

    public static void SetInt(string key, int value) => Set(key, (long)value);

    public static void SetFloat(string key, float value) => Set(key, value);

    public static void DeleteKey(string key)
    {
        if (_values.Remove(key))
            NoteChange(key);
    }

    /// <summary>Writes what has changed. After a failure the next call tries again.</summary>
    public static void Save()
    {
        if (Changed.Count == 0 || _file is null)
            return;
        (var isFirstTry, _hasNews) = (_hasNews, false);
        try
        {
            using var turn = SafeFile.TakeTurn();
            TakeWhatOthersChanged(_file);
            SafeFile.Write(_file, JSON.Serialize(_values));
            Changed.Clear();
        }
        catch (Exception exception) when (exception is FormatException or IOException or UnauthorizedAccessException)
        {
            if (!isFirstTry)
                return;
            AppLog.Error("The settings could not be saved.", exception);
            onNotSaved.Raise(exception);
        }
    }

    private static void Set(string key, object value)
    {
        if (!value.Equals(_values.GetValueOrDefault(key)))
            NoteChange(key);
        _values[key] = value;
    }

    private static void NoteChange(string key) => _hasNews |= Changed.Add(key);

    /// <summary>A second window of the program writes into the same file.</summary>
    private static void TakeWhatOthersChanged(string file)
    {
        if (!File.Exists(file) || JSON.Deserialize(SafeFile.Read(file)) is not Dictionary<string, object?> stored)
            return;
        foreach (var key in Changed)
        {
            if (_values.TryGetValue(key, out var value))
                stored[key] = value;
            else
                stored.Remove(key);
        }
        _values = stored;
    }

    private static void SetAside(string file, Exception reason)
    {
        var aside = $"{file}.{Clock.UtcNow:yyyyMMddHHmmssfff}.unreadable";
        try
        {
            File.Move(file, aside);
            AppLog.Error($"The settings could not be read and were set aside as {aside}.", reason);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            _file = null;
            AppLog.Error("The settings can be neither read nor set aside; changes are not kept.", exception);
        }
    }
}
