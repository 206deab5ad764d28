using System.Runtime.InteropServices;
using LibVLCSharp.Shared;

namespace Tovin.Device;

/// <summary>The system's video library. It is loaded by the first file that needs it, and the program runs without it.</summary>
internal static class Vlc
{
    private static readonly string[] NothingElse = [":no-sub-autodetect-file", ":no-spu"];
    private static readonly Lazy<LibVLC?> Library = new(Load);

    private static LibVLC library => Library.Value ?? throw new FormatException("The video library is not installed.");

    /// <summary>Loads it ahead of its first file, which would wait some tenths of a second for it.</summary>
    public static void WarmUp() => Task.Run(() => Library.Value);

    /// <summary>Whether MP4 and AAC can be played. The first to ask waits until the library is loaded.</summary>
    public static bool isInstalled => Library.Value != null;

    /// <summary>A file that can be read as MP4 or WebM alone: a playlist would lead to other files and hosts.</summary>
    public static Media Open(string path) => new(library, path, FromType.FromPath, [":demux=mp4,mkv,none", .. NothingElse]);

    /// <summary>The same for an open file, which may also be AAC. That the library only recognises by its path.</summary>
    public static Media Open(FileStream file, MediaInput input)
    {
        file.Position = 0;
        var isBareAac = file.ReadByte() is 0xFF or 'I'; // a frame's first byte, or that of the ID3 tag before it
        file.Position = 0;
        return isBareAac
            ? new(library, file.Name, FromType.FromPath, [":demux=aac,none", .. NothingElse])
            : new(library, input, [":demux=mp4,mkv,none", .. NothingElse]);
    }

    /// <summary>Whether a file is MP4 or AAC, which the program does not decode by itself.</summary>
    public static bool IsNeededFor(ReadOnlySpan<byte> head, string path) =>
        head is [_, _, _, _, (byte)'f', (byte)'t', (byte)'y', (byte)'p', ..] or [0xFF, 0xF0 or 0xF1 or 0xF8 or 0xF9, ..]
        || (head.StartsWith("ID3"u8) && Path.GetExtension(path) == ".aac");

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
