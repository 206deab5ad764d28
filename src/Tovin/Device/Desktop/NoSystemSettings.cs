namespace Tovin.Device;

/// <summary>A system that has no such settings.</summary>
public sealed class NoSystemSettings : ISystemSettings
{
    public Task<ReadingSettings> ReadAsync() => Task.FromResult(new ReadingSettings());
}
