using System.Diagnostics;

namespace Tovin.Device;

/// <summary>Speaks with the speech object of Windows, which has no option for the pitch. The script is fixed: nothing is ever put into it.</summary>
public sealed class WindowsVoice : SpeechProgram
{
    private const string Script =
        "$ErrorActionPreference = 'Stop'; Add-Type -AssemblyName System.Speech; $speech = New-Object Speech.Synthesis.SpeechSynthesizer; "
        + "$speech.GetInstalledVoices() | Where-Object { $_.Enabled -and $_.VoiceInfo.Culture.TwoLetterISOLanguageName -eq $env:TOVIN_LANGUAGE } "
        + "| Select-Object -First 1 | ForEach-Object { $speech.SelectVoice($_.VoiceInfo.Name) }; "
        + "$speech.Rate = [int]$env:TOVIN_RATE; $speech.SetOutputToWaveFile($env:TOVIN_FILE); "
        + "$speech.Speak((New-Object IO.StreamReader([Console]::OpenStandardInput(), [Text.Encoding]::UTF8)).ReadToEnd()); $speech.Dispose()";

    protected override ProcessStartInfo Describe(Utterance utterance, string file) =>
        new(Path.Combine(Environment.SystemDirectory, "WindowsPowerShell", "v1.0", "powershell.exe"), ["-NoProfile", "-NonInteractive", "-Command", Script])
        {
            Environment =
            {
                ["TOVIN_LANGUAGE"] = utterance.Language,
                ["TOVIN_RATE"] = FormattableString.Invariant($"{(int)(10 * Math.Log(utterance.Rate, 3))}"), // ten steps treble the speed
                ["TOVIN_FILE"] = file,
            },
        };
}
