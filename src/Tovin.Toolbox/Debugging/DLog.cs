using System.Runtime.CompilerServices;
using Tovin.Foundation;

namespace Tovin.Toolbox.Debugging;

/// <summary>Log entries that say where they were made. A context, when given, is named at the entry's end.</summary>
public static class DLog
{
    public static void Log(string log, object? context = null) => AppLog.Info(WithTrace(log, context));

    public static void LogWarning(string log, object? context = null) => AppLog.Warning(WithTrace(log, context));

    public static void LogError(string log, object? context = null) => AppLog.Error(WithTrace(log, context));

    public static void LogWebservice(string log, object? context = null) => Log(log, context);

    /// <summary>Only information, whatever its name says.</summary>
    public static void LogWarningWebservice(string log, object? context = null) => Log(log, context);

    public static void LogException(Exception e, object? context = null) => AppLog.Error(e.Message + About(context), e);

    // The forms with a key write nothing, whatever the key's state: DebugKeys.DebugLog is the one that does.
    [OverloadResolutionPriority(1)]
    public static void Log(string log, DebugKey key, object? context = null) => DebugKeys.ShowDebugLog(key);

    [OverloadResolutionPriority(1)]
    public static void LogWarning(string log, DebugKey key, object? context = null) => DebugKeys.ShowDebugLog(key);

    [OverloadResolutionPriority(1)]
    public static void LogError(string log, DebugKey key, object? context = null) => DebugKeys.ShowDebugLog(key);

    [OverloadResolutionPriority(1)]
    public static void LogWebservice(string log, DebugKey key, object? context = null) => DebugKeys.ShowDebugLog(key);

    [OverloadResolutionPriority(1)]
    public static void LogWarningWebservice(string log, DebugKey key, object? context = null) => DebugKeys.ShowDebugLog(key);

    private static string WithTrace(string log, object? context) => $"{log}\n\n{Environment.StackTrace}{About(context)}";

    private static string About(object? context) => context is null ? "" : $"\nContext: {context}";
}
