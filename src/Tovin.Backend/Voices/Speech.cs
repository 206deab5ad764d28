/*
 * Turns text into MP3 bytes by running two command line programs one after the other, the first
 * making a wave and the second compressing it. RenderAsync finds the voice and waits for a turn
 * under the caller's id, SpeakAsync cleans the text and sets the time limit, and RunAsync starts
 * each program and collects its output in memory. Failures of the programs and timeouts are logged
 * and become a single "unavailable" failure.
 */
using System.ComponentModel;
using System.Diagnostics;
using System.Text;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>Speaks a text into an MP3 with <c>espeak-ng</c> and <c>lame</c>. The text reaches them by standard input only.</summary>
sealed class Speech(ILogger<Speech> logger)
{
    /// <summary>
    /// Covers both programs together, and not the wait for a turn, since the clock starts in
    /// SpeakAsync.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    private static readonly Voice[] All = [Spoken("fr", displayIndex: 3), Spoken("en", displayIndex: 4)];

    /// <summary>
    /// Shared by all requests because the class is registered as a singleton; with an instance per
    /// request the turns would limit nothing.
    /// </summary>
    private readonly FairTurns _turns = new(Environment.ProcessorCount);

    /// <summary>None while one of the two programs is missing.</summary>
    public static IReadOnlyList<Voice> Voices => Locate("espeak-ng") is null || Locate("lame") is null ? [] : All;

    public Task<byte[]> RenderAsync(string voiceId, string text, Caller caller, CancellationToken cancellationToken)
    {
        // Searches All and not Voices, so a known voice whose program is missing ends as
        // "unavailable" through RunAsync, and only an unknown id as "not found".
        var voice = Array.Find(All, voice => voice.Id == voiceId) ?? throw Failure.NotFound("Cette voix n’existe pas.");
        return _turns.TakeAsync($"{caller.Id}", () => SpeakAsync(voice, text, cancellationToken), cancellationToken);
    }

    private async Task<byte[]> SpeakAsync(Voice voice, string text, CancellationToken cancellationToken)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        patience.CancelAfter(Patience);
        try
        {
            // The engine takes some control characters as commands, and what stands in double brackets as phonemes.
            var plain = string.Concat(text.Select(letter => letter is '[' or ']' || (char.IsControl(letter) && letter != '\n') ? ' ' : letter));
            var input = Encoding.UTF8.GetBytes(plain + "\n");
            var wave = await RunAsync("espeak-ng", ["-v", voice.LanguageCode, "-b", "1", "--stdin", "--stdout"], input, patience.Token);
            return await RunAsync("lame", ["--quiet", "-b", "48", "-", "-"], wave, patience.Token);
        }
        catch (Exception e) when (e is IOException or Win32Exception or OperationCanceledException && !cancellationToken.IsCancellationRequested)
        {
            // Reached when a program is missing, fails or runs out of time. Once the request
            // itself is cancelled, the filter lets the exception pass unlogged.
            logger.LogWarning("The voice {Voice} could not speak: {Reason}", voice.Id, e.Message);
            throw Failure.Unavailable("Cette voix est indisponible pour le moment.");
        }
    }

    private static Voice Spoken(string language, int displayIndex) => new(
        $"espeak-{language}", displayIndex, "Male", language,
        License: "GPL 3.0 (eSpeak NG)", Engine: "edge", RenderUrl: $"/api/tts/voices/espeak-{language}/render", Files: []);

    /// <summary>
    /// Relative PATH entries are skipped, so the working directory cannot decide which program
    /// runs. The search is repeated at each call and gives null when no folder has the program.
    /// </summary>
    private static string? Locate(string program) => (Environment.GetEnvironmentVariable("PATH") ?? "").Split(Path.PathSeparator)
        .Where(Path.IsPathFullyQualified)
        .Select(folder => Path.Combine(folder, OperatingSystem.IsWindows() ? program + ".exe" : program))
        .FirstOrDefault(File.Exists);

    private static async Task<byte[]> RunAsync(string program, string[] arguments, byte[] input, CancellationToken cancellationToken)
    {
        using var process = Process.Start(new ProcessStartInfo(Locate(program) ?? throw new IOException($"{program} is not installed."), arguments)
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            RedirectStandardError = true, // its complaints can quote the text, which belongs in no log
            CreateNoWindow = true,
        })!;
        // Cancelling the waits below would not end the program, so the token also kills it.
        // Declared after the process, the registration is disposed first and cannot fire on a
        // disposed process.
        await using var stop = cancellationToken.Register(process.Kill);
        using var output = new MemoryStream();
        // All pipes are served at once: a program blocks when an output pipe is full, and would
        // then stop reading its input.
        await Task.WhenAll(
            FeedAsync(process.StandardInput.BaseStream, input),
            process.StandardOutput.BaseStream.CopyToAsync(output, cancellationToken),
            process.StandardError.BaseStream.CopyToAsync(Stream.Null, cancellationToken),
            process.WaitForExitAsync(cancellationToken));
        // Empty output counts as a failure even with exit code 0.
        return process.ExitCode == 0 && output.Length > 0 ? output.ToArray() : throw new IOException($"{program} ended with code {process.ExitCode}.");
    }

    private static async Task FeedAsync(Stream pipe, byte[] input)
    {
        // Closing the pipe marks the end of the input; without it the program would go on waiting
        // and the exit would never come.
        await using (pipe)
            await pipe.WriteAsync(input);
    }
}
