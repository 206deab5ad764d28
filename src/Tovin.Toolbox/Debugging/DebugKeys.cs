using Tovin.Foundation;

namespace Tovin.Toolbox.Debugging;

/// <summary>Names a debugging switch: a text, or the member of an enumeration by its name.</summary>
public readonly record struct DebugKey(string name)
{
    public static implicit operator DebugKey(string name) => new(name);

    public static implicit operator DebugKey(Enum member) => new(member.ToString());
}

/// <summary>Switches for log lines and values for debugging displays, which a developer's tools fill.</summary>
public static class DebugKeys
{
    public static Dictionary<string, bool> logDebugsShowState { get; } = [];

    public static Dictionary<string, object?> visualDebugsShowState { get; } = [];

    public static Dictionary<string, object?> logDebugsShowStateAsObject => logDebugsShowState.ToDictionary(pair => pair.Key, pair => (object?)pair.Value);

    public static bool ShowDebugLog(DebugKey key) => logDebugsShowState.GetValueOrDefault(key.name);

    public static void DebugLog(string message, DebugKey key)
    {
        if (ShowDebugLog(key))
            AppLog.Info(message);
    }

    public static void DebugLogWarning(string message, DebugKey key)
    {
        if (ShowDebugLog(key))
            AppLog.Warning(message);
    }

    public static void DebugLogError(string message, DebugKey key)
    {
        if (ShowDebugLog(key))
            AppLog.Error(message);
    }

    /// <summary>False for a key without a value.</summary>
    public static object? GetVisualDebug(DebugKey key) => visualDebugsShowState.GetValueOrDefault(key.name, false);

    /// <exception cref="InvalidCastException">The value is of another kind.</exception>
    public static bool BoolVisualDebug(DebugKey key) => GetVisualDebug(key) as bool? ?? throw new InvalidCastException($"{key.name} holds no flag.");

    /// <exception cref="InvalidCastException">The value is missing or of another kind.</exception>
    public static string? StringVisualDebug(DebugKey key) => (string?)GetVisualDebug(key);
}
