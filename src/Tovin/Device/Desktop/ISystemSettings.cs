namespace Tovin.Device;

/// <summary>How the user reads and how much he likes to see move, as set for the whole computer.</summary>
public sealed record ReadingSettings
{
    /// <summary>1 is the usual size.</summary>
    public double TextScale { get; init; } = 1;

    /// <summary>The desktop may enlarge whole windows by the text scale, instead of leaving it to them.</summary>
    public bool EnlargesWindows { get; init; }

    public bool BoldText { get; init; }

    public bool ReduceMotion { get; init; }

    /// <summary>None when the system has not said: then the toolkit knows.</summary>
    public bool? IsDark { get; init; }
}

/// <summary>Where the operating system keeps these settings.</summary>
public interface ISystemSettings
{
    Task<ReadingSettings> ReadAsync();
}
