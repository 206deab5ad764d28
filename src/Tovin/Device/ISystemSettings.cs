namespace Tovin.Device;

/// <summary>How the user reads and how much he likes to see move, as set for the whole computer.</summary>
/// <param name="TextScale">1 is the usual size.</param>
public readonly record struct ReadingSettings(double TextScale, bool BoldText, bool ReduceMotion)
{
    public static readonly ReadingSettings Usual = new(1, false, false);
}

/// <summary>Where the operating system keeps these settings.</summary>
public interface ISystemSettings
{
    /// <param name="windowScale">How much the window is already enlarged.</param>
    Task<ReadingSettings> ReadAsync(double windowScale);
}

/// <summary>A system that has no such settings.</summary>
public sealed class NoSystemSettings : ISystemSettings
{
    public Task<ReadingSettings> ReadAsync(double windowScale) => Task.FromResult(ReadingSettings.Usual);
}
