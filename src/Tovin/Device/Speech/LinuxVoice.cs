using System.Diagnostics;

namespace Tovin.Device;

/// <summary>Speaks with <c>espeak-ng</c>.</summary>
public sealed class LinuxVoice : SpeechProgram
{
    protected override ProcessStartInfo Describe(Utterance utterance, string file) => new("espeak-ng",
    [
        "-v", utterance.Language, "-p", $"{Math.Min(99, (int)(50 * utterance.Pitch))}", "-s", $"{(int)(175 * utterance.Rate)}",
        "-b", "1", "--stdin", "-w", file,
    ]);
}
