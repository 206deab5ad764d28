/*
 * Renders text to a clip, first with the system's voice unless the settings force the cloud, then
 * by a POST to the address in the settings. Cloud answers are stored as mp3 files in the data
 * folder, named by a hash of the request, and a stored file is used before the service is asked. A
 * refused, failed or timed-out request is logged and ends as null, so callers must expect no clip.
 */
using System.Security.Cryptography;
using System.Text;

namespace Tovin.Voice;

/// <summary>The voice of last resort: the system's own engine, or else the speech service that the settings name.</summary>
public static class CrossPlatformTTS
{
    private const string DefaultLocale = "fr-FR";
    /// <summary>
    /// A longer answer makes LoadIntoBufferAsync throw, which counts as a failed request.
    /// </summary>
    private const int MostCloudBytes = 20_000_000;

    private static readonly TimeSpan CloudPatience = TimeSpan.FromSeconds(30);

    /// <summary>None when neither can speak.</summary>
    public static async Task<Clip?> RenderAsync(
        string? text, string? locale = null, float pitch = 1, float rate = 1, CancellationToken cancellation = default)
    {
        if (string.IsNullOrEmpty(text))
            return null;
        locale = string.IsNullOrEmpty(locale) ? DefaultLocale : locale;
        var parts = locale.Split('-');
        // "fr-CA" becomes "fr" and "CA". The limits hold for the system's voice: a pitch of 3 is
        // rendered as 2, while the cloud request below takes pitch and rate as given.
        var utterance = new Utterance(text, parts[0], parts.ElementAtOrDefault(1) ?? "FR", Math.Clamp(pitch, 0.5f, 2), Math.Clamp(rate, 0.5f, 2));
        if (!Settings.isCloudSpeechForced && await ISystemVoice.current.RenderAsync(utterance, cancellation) is { } clip)
            return clip;
        // The locale travels as the payload's voice. Task.Run keeps the file work and the decoding
        // off the caller's thread.
        return Settings.cloudSpeechAddress == ""
            ? null
            : await Task.Run(() => RenderInCloudAsync(new(text, locale, pitch, rate), cancellation), cancellation);
    }

    /// <summary>Deletes what the speech service has sent: the files that are named by a hash.</summary>
    public static void ClearCache()
    {
        foreach (var file in Directory.GetFiles(AppPaths.data, "*.mp3"))
        {
            // Hash yields 32 lowercase hex digits, so mp3 files with other names stay. A change to
            // Hash must be followed here.
            if (Path.GetFileNameWithoutExtension(file) is { Length: 2 * MD5.HashSizeInBytes } name && name.All(char.IsAsciiHexDigitLower))
                VoiceFiles.SafeDelete(file);
        }
    }

    private static string Hash(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));

    private static async Task<Clip?> RenderInCloudAsync(CloudPayload payload, CancellationToken cancellation)
    {
        // The name covers whatever differs between requests. A new field that alters the sound
        // must join it, or old files would answer for new requests.
        var file = Path.Combine(AppPaths.data, Hash($"{payload.input}|{payload.voice}|{payload.pitch}|{payload.rate}") + ".mp3");
        // Declared outside the try, so that a clip already decoded is still returned when storing
        // it fails.
        Clip? clip = null;
        try
        {
            if (File.Exists(file))
                return new Clip(await File.ReadAllBytesAsync(file, cancellation));
            if (await AskCloudAsync(payload, cancellation) is not { } mp3)
                return null;
            // Decoded before it is stored, so an answer that makes this throw is not written.
            clip = new Clip(mp3);
            // Takes no cancellation, which could leave half a file behind to be found by the next
            // call.
            await File.WriteAllBytesAsync(file, mp3, CancellationToken.None);
        }
        catch (Exception error) when (VoiceFiles.IsFileFault(error))
        {
            AppLog.Error("Cloud TTS: " + error.Message);
            VoiceFiles.SafeDelete(file); // a damaged file would silence this sentence for good
        }
        return clip;
    }

    private static async Task<byte[]?> AskCloudAsync(CloudPayload payload, CancellationToken cancellation)
    {
        // A token of its own for the time limit, so that the catch can tell it from a cancellation
        // by the caller.
        using var limit = new CancellationTokenSource(CloudPatience, Clock.provider);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, cancellation);
        try
        {
            using var request = CreateRequest(payload);
            // Returns at the headers, so that the body is first read by the next line, under its
            // size limit.
            using var answer = await Connection.client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, either.Token);
            await answer.EnsureSuccessStatusCode().Content.LoadIntoBufferAsync(MostCloudBytes, either.Token);
            if (await answer.Content.ReadAsByteArrayAsync(either.Token) is { Length: > 0 } mp3)
                return mp3;
            AppLog.Error("Cloud TTS returned empty audio.");
        }
        catch (Exception error) when (error is HttpRequestException or OperationCanceledException && !cancellation.IsCancellationRequested)
        {
            // A timeout lands here, with 0 for the status. Once the caller has cancelled, the
            // filter lets the exception pass on instead.
            AppLog.Error($"Cloud TTS error: {(int?)(error as HttpRequestException)?.StatusCode ?? 0} {error.Message}");
        }
        return null;
    }

    private static HttpRequestMessage CreateRequest(CloudPayload payload)
    {
        // The throw is caught in AskCloudAsync, which calls this inside its try, so a bad address
        // ends as a logged failure and null.
        if (!WebLink.TryRead(Settings.cloudSpeechAddress, false, out var address) || !Connection.IsSafe(address.AbsoluteUri))
            throw new HttpRequestException("The address is no https address");
        var request = new HttpRequestMessage(HttpMethod.Post, address) { Content = new StringContent(VoiceJson.Write(payload), null, "application/json") };
        if (Settings.cloudSpeechToken != "")
            request.Headers.Authorization = new("Bearer", Settings.cloudSpeechToken);
        return request;
    }

    private sealed record CloudPayload(string input, string voice, float pitch, float rate, string format = "mp3");
}
