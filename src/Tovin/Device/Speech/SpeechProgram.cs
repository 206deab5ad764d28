using System.ComponentModel;
using System.Diagnostics;
using System.Text;

namespace Tovin.Device;

/// <summary>A program of the system that writes speech into a WAV file. The text reaches it by standard input, never through a shell.</summary>
public abstract class SpeechProgram : ISystemVoice
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    public Task<Clip?> RenderAsync(Utterance utterance, CancellationToken cancellation) => Task.Run(
        async () =>
        {
            try
            {
                return await RenderInOwnFolderAsync(utterance, cancellation);
            }
            catch (Exception error) when (error is Win32Exception or IOException or UnauthorizedAccessException or FormatException or TimeoutException)
            {
                AppLog.Warning($"[TTS] The system's voice cannot speak: {error.Message}");
                return null;
            }
        },
        cancellation);

    protected abstract ProcessStartInfo Describe(Utterance utterance, string file);

    /// <summary>Engines take some control characters, and what stands in double brackets, as commands.</summary>
    private static string WithoutCommands(string text) =>
        string.Concat(text.Select(letter => letter is '[' or ']' || (char.IsControl(letter) && letter != '\n') ? ' ' : letter));

    private static async Task RunAsync(ProcessStartInfo start, string text, CancellationToken cancellation)
    {
        (start.RedirectStandardInput, start.StandardInputEncoding, start.CreateNoWindow) = (true, new UTF8Encoding(false), true);
        using var process = Process.Start(start)!;
        try
        {
            await FeedAsync(process, text).WaitAsync(Patience, Clock.provider, cancellation);
        }
        finally
        {
            process.Kill(); // nothing when it has ended
            await process.WaitForExitAsync(CancellationToken.None); // Windows does not let its file be deleted before
        }
        if (process.ExitCode != 0)
            throw new IOException($"{start.FileName} ended with {process.ExitCode}");
    }

    private static async Task FeedAsync(Process process, string text)
    {
        await using (var input = process.StandardInput)
            await input.WriteLineAsync(text);
        await process.WaitForExitAsync();
    }

    /// <summary>What the user says is private: only they can look into the folder, and it goes at once.</summary>
    private async Task<Clip?> RenderInOwnFolderAsync(Utterance utterance, CancellationToken cancellation)
    {
        var folder = Directory.CreateTempSubdirectory("tovin-speech-");
        try
        {
            var file = Path.Combine(folder.FullName, "speech.wav");
            await RunAsync(Describe(utterance, file), WithoutCommands(utterance.Text), cancellation);
            return new Clip(await File.ReadAllBytesAsync(file, cancellation)) is { frames: > 0 } clip ? clip : null;
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
