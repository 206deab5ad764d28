using System.Buffers.Binary;

namespace Tovin.Device;

/// <summary>What the bytes of a video say about its length.</summary>
internal static class VideoFile
{
    private const ulong SegmentId = 0x08538067;

    /// <summary>The video library would play what is there and end as if that were all.</summary>
    public static bool IsCutShort(ReadOnlySpan<byte> file) => file switch
    {
        [_, _, _, _, (byte)'f', (byte)'t', (byte)'y', (byte)'p', ..] => IsMp4CutShort(file),
        [0x1A, 0x45, 0xDF, 0xA3, ..] => IsWebmCutShort(file),
        _ => false,
    };

    /// <summary>Each box begins with its length.</summary>
    private static bool IsMp4CutShort(ReadOnlySpan<byte> file)
    {
        const int Header = 8;
        while (file.Length >= 2 * Header)
        {
            var declared = BinaryPrimitives.ReadUInt32BigEndian(file);
            var length = declared == 1 ? BinaryPrimitives.ReadUInt64BigEndian(file[Header..]) : declared;
            if (length > (ulong)file.Length)
                return true;
            if (length < Header)
                break; // the last box may leave its length open
            file = file[(int)length..];
        }
        return false;
    }

    /// <summary>Each element begins with its id and its length. A live recording leaves the length open, and is judged by the elements inside.</summary>
    private static bool IsWebmCutShort(ReadOnlySpan<byte> file)
    {
        while (!file.IsEmpty)
        {
            if (!TryReadNumber(ref file, out var id) || !TryReadNumber(ref file, out var length) || length > (ulong)file.Length)
                return true;
            if (id == SegmentId && length != null)
                break; // it holds the whole video
            file = file[(int)(length ?? 0)..];
        }
        return false;
    }

    /// <summary>The zeros before the first one tell how many more bytes the number has. With all of its bits set it is left open.</summary>
    private static bool TryReadNumber(ref ReadOnlySpan<byte> file, out ulong? number)
    {
        number = null;
        var width = file.IsEmpty ? 1 : byte.LeadingZeroCount(file[0]) + 1;
        if (width > Math.Min(sizeof(ulong), file.Length))
            return false;
        var (bits, open) = (0UL, (1UL << (7 * width)) - 1);
        foreach (var part in file[..width])
            bits = (bits << 8) | part;
        number = (bits & open) == open ? null : bits & open;
        file = file[width..];
        return true;
    }
}
