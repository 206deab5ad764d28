using System.Runtime.InteropServices;
using LibVLCSharp.Shared;

namespace Tovin.Device;

/// <summary>The system's video library. It is loaded by the first file that needs it, and the program runs without it.</summary>
internal static class Vlc
{
    private static readonly Lazy<LibVLC?> Library = new(Load);

    private static LibVLC library => Library.Value ?? throw new FormatException("The video library is not installed.");

    /// <summary>Loads it ahead of its first file, which would wait some tenths of a second for it.</summary>
    public static void WarmUp() => Task.Run(() => Library.Value);

    /// <summary>A file that can be read as MP4, WebM or AAC alone: a playlist would lead to other files and hosts.</summary>
    public static Media Open(string path) =>
        new(library, path, FromType.FromPath, IsBareAac(path) ? ":demux=aac,none" : ":demux=mp4,mkv,none", ":no-sub-autodetect-file", ":no-spu");

    /// <summary>Whether a file is MP4 or AAC, which the program does not decode by itself.</summary>
    public static bool IsNeededFor(string path)
    {
        Span<byte> head = stackalloc byte[8];
        using (var file = File.OpenRead(path))
            file.ReadAtLeast(head, head.Length, throwOnEndOfStream: false);
        return head.EndsWith("ftyp"u8) || (head[0] == 0xFF && (head[1] & 0xF6) == 0xF0) || (head.StartsWith("ID3"u8) && Path.GetExtension(path) == ".aac");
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
