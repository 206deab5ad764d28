namespace Tovin.Device;

/// <summary>What is to be said, and how. Pitch and rate run from 0.5 to 2; 1 is usual.</summary>
public sealed record Utterance(string Text, string Language, string Country, float Pitch, float Rate);

/// <summary>The system's own speech engine. It hands its sound back, so that it is as loud as the user has set and stops when told.</summary>
public interface ISystemVoice
{
    /// <summary>Tests replace it.</summary>
    static ISystemVoice current { get; set; } =
        OperatingSystem.IsWindows() ? new WindowsVoice() : OperatingSystem.IsMacOS() ? new MacVoice() : new LinuxVoice();

    /// <summary>None where there is no engine, or when it fails.</summary>
    Task<Clip?> RenderAsync(Utterance utterance, CancellationToken cancellation);
}
