using System.Diagnostics;

namespace Tovin.Device;

/// <summary>Speaks with <c>say</c>, in a voice that every Mac has. It has no option for the pitch.</summary>
public sealed class MacVoice : SpeechProgram
{
    protected override ProcessStartInfo Describe(Utterance utterance, string file) => new("/usr/bin/say",
    [
        "-v", utterance.Language == "fr" ? "Thomas" : "Samantha", "-r", $"{(int)(175 * utterance.Rate)}",
        "--file-format=WAVE", "--data-format=LEI16@22050", "-o", file, "-f", "-",
    ]);
}
