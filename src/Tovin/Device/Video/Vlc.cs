using System.Runtime.InteropServices;
using LibVLCSharp.Shared;

namespace Tovin.Device;

/// <summary>The system's video library. It is loaded by the first file that needs it, and the program runs without it.</summary>
internal static class Vlc
{
    /// <summary>The most bytes of a WAV file that holds no sound.</summary>
    private const int WaveHeader = 68;

    private static readonly TimeSpan DecodingPatience = TimeSpan.FromMinutes(2);
    private static readonly Lazy<LibVLC?> Library = new(Load);

    private static LibVLC library => Library.Value ?? throw new FormatException("The video library is not installed.");

    /// <summary>A file that can be read as MP4, WebM or AAC alone: a playlist would lead to other files and hosts.</summary>
    public static Media Open(string path) =>
        new(library, path, FromType.FromPath, IsBareAac(path) ? ":demux=aac,none" : ":demux=mp4,mkv,none", ":no-sub-autodetect-file", ":no-spu");

    /// <summary>The sound of a file. Blocks: for workers.</summary>
    /// <exception cref="FormatException">It has no sound that can be read, or the library is missing.</exception>
    public static Clip ReadSound(string path, CancellationToken cancellation) =>
        ReadThrough(path, cancellation).Sound ?? throw new FormatException("The file holds no sound.");

    /// <summary>Goes through a file and decodes its sound, much faster than it plays. Blocks: for workers.</summary>
    /// <remarks>The library's own parser is not used: its thread still touches a medium after it has reported its end.</remarks>
    public static (MediaTrack[] Tracks, Clip? Sound) ReadThrough(string path, CancellationToken cancellation)
    {
        using var media = Open(path);
        var wave = Path.GetTempFileName();
        try
        {
            Convert(media, wave, cancellation);
            var samples = File.ReadAllBytes(wave);
            return (media.Tracks, samples.Length > WaveHeader ? new Clip(samples) : null);
        }
        finally
        {
            File.Delete(wave);
        }
    }

    private static void Convert(Media media, string wave, CancellationToken cancellation)
    {
        var target = wave.Replace(@"\", @"\\").Replace("\"", "\\\"");
        media.AddOption(":no-sout-video");
        media.AddOption($":sout=#transcode{{acodec=s16l}}:std{{access=file,mux=wav,dst=\"{target}\"}}");
        using var done = new ManualResetEventSlim();
        using var player = new MediaPlayer(media);
        player.EndReached += (_, _) => done.Set();
        player.EncounteredError += (_, _) => done.Set();
        try
        {
            if (!player.Play() || !done.Wait(DecodingPatience, cancellation))
                throw new FormatException("The sound could not be decoded.");
        }
        finally
        {
            player.Stop(); // only now is the file complete
        }
    }

    private static bool IsBareAac(string path)
    {
        using var file = File.OpenRead(path);
        return file.ReadByte() is 0xFF or 'I'; // a frame's first byte, or that of the ID3 tag before it
    }

    private static LibVLC? Load()
    {
        try
        {
            // Linux has the name without a version only in the package for developers.
            NativeLibrary.SetDllImportResolver(typeof(LibVLC).Assembly, (name, _, _) =>
                name == "libvlc" && NativeLibrary.TryLoad("libvlc.so.5", out var handle) ? handle : 0);
            return new LibVLC("--quiet", "--no-lua", "--no-osd", "--no-metadata-network-access", "--aout=none");
        }
        catch (Exception error) when (error is VLCException or DllNotFoundException or EntryPointNotFoundException or BadImageFormatException)
        {
            AppLog.Info($"No video library on this computer: {error.Message}");
            return null;
        }
    }
}
