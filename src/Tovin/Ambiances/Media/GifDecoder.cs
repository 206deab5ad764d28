/*
 * Composes the images of a GIF onto one canvas and gives a full-size bitmap of it after each. The
 * constructor reads header, size and global colours; Decode then calls ReadFrame, which walks the
 * blocks until an image, the trailer or the end of the bytes. ReadImage unpacks the indices
 * through GifLzw, draws them, takes the snapshot and only then clears or restores the canvas, so
 * frames must be decoded in file order. All parsing goes through Read, which moves one shared
 * position and throws when a block is cut short.
 */
using System.Buffers.Binary;
using System.Text;
using Avalonia;
using Avalonia.Media.Imaging;
using Avalonia.Platform;

namespace Tovin.Ambiances;

/// <summary>Turns a GIF into whole pictures, within limits that no file can break. It belongs on a worker.</summary>
public sealed class GifDecoder
{
    public const int MAX_PIXELS = 2048 * 2048;
    /// <summary>
    /// At 4 bytes a pixel, a 2048x2048 canvas costs 16 MiB a frame, so Decode stops after 16; a
    /// 100x100 one may have 6710.
    /// </summary>
    public const int MAX_TOTAL_BYTES = 256 * 1024 * 1024;

    /// <summary>A frame costs more than its pixels: millions of tiny ones would pass the limit of bytes and still fill the memory.</summary>
    public const int MAX_FRAMES = 20_000;

    private const int RestoreBackground = 2;
    private const int RestorePrevious = 3;

    private readonly byte[] _bytes;
    private readonly PixelSize _size;
    private readonly uint[]? _globalColors;
    private readonly uint _background;
    /// <summary>
    /// Colours are 0xAARRGGBB and either opaque or 0, which keeps them valid as premultiplied
    /// pixels.
    /// </summary>
    private readonly uint[] _canvas;
    private readonly GifLzw _lzw = new();
    private readonly MemoryStream _data = new();
    private uint[]? _previous;
    private int _position;

    private GifDecoder(byte[] bytes)
    {
        _bytes = bytes;
        // Header, size and screen fields take 6 + 4 + 3 = 13 bytes.
        if (bytes.Length <= 12)
            throw new FormatException("[GifDecoder] Input too short to be a GIF");
        if (Encoding.ASCII.GetString(Read(6)) is not ("GIF87a" or "GIF89a") and var header)
            throw new FormatException($"[GifDecoder] Bad header: '{header}'");
        _size = new PixelSize(ReadNumber(), ReadNumber());
        // Multiplied as long, because 65535 x 65535 does not fit an int.
        if ((long)_size.Width * _size.Height is 0 or > MAX_PIXELS)
            throw new FormatException($"[GifDecoder] Unsupported size {_size.Width}x{_size.Height}");
        var screen = Read(3);
        _globalColors = ReadColors(screen[0]);
        // An index beyond the table, or no table at all, makes the background transparent.
        _background = _globalColors?.ElementAtOrDefault(screen[1]) ?? 0;
        _canvas = new uint[_size.Width * _size.Height];
    }

    /// <summary>The frames, whose pictures the caller disposes of. A long animation ends where the limits are reached.</summary>
    /// <exception cref="FormatException">The file is damaged or too large.</exception>
    public static List<Frame> Decode(byte[] bytes, int maxFrames = int.MaxValue, CancellationToken cancellation = default)
    {
        var decoder = new GifDecoder(bytes);
        var most = Math.Min(Math.Min(maxFrames, MAX_FRAMES), MAX_TOTAL_BYTES / (decoder._canvas.Length * 4));
        var frames = new List<Frame>();
        try
        {
            while (frames.Count < most && decoder.ReadFrame() is { } frame)
            {
                frames.Add(frame);
                // Checked after the frame is in the list, so that the catch below disposes of it
                // too.
                cancellation.ThrowIfCancellationRequested();
            }
            return frames;
        }
        catch
        {
            frames.ForEach(frame => frame.texture.Dispose());
            throw;
        }
    }

    /// <summary>None for a GIF without an image.</summary>
    public static Bitmap? DecodeFirstFrame(byte[] bytes) => Decode(bytes, 1) is [var first] ? first.texture : null;

    /// <summary>Where a row of an interlaced image belongs. They come in four passes, each between the rows of those before.</summary>
    private static int GetInterlacedRow(int row, int height)
    {
        // With 10 rows the passes bring 0 8, then 4, then 2 6, then the odd ones. Row 4 of the
        // data skips 2 and 1 rows, is number 1 of the third pass, and lands on 2 + 1 * 4 = 6.
        foreach (var (first, step) in (ReadOnlySpan<(int, int)>)[(0, 8), (4, 8), (2, 4)])
        {
            var count = (height - first + step - 1) / step;
            if (row < count)
                return first + row * step;
            row -= count;
        }
        return 1 + row * 2;
    }

    /// <summary>
    /// Null ends the animation but keeps the frames before it; an exception makes Decode drop them
    /// all.
    /// </summary>
    private Frame? ReadFrame()
    {
        var control = new GraphicControl(10, 0, -1);
        while (_position < _bytes.Length)
        {
            switch (Read(1)[0])
            {
                case 0x21:
                    // Other extensions give null, so a comment between a control block and its
                    // image does not undo the control.
                    control = ReadExtension() ?? control;
                    break;
                case 0x00:
                    break;
                case 0x2C:
                    return ReadImage(control);
                case 0x3B:
                    return null;
                case var unknown:
                    AppLog.Warning($"[GifDecoder] Unknown block 0x{unknown:X2} at offset {_position - 1}");
                    return null;
            }
        }
        return null;
    }

    private GraphicControl? ReadExtension()
    {
        if (Read(1)[0] != 0xF9)
        {
            ReadSubBlocks();
            return null;
        }
        // The six bytes are size, flags, delay (two), transparent index and terminator. Flags of
        // 0x09 mean disposal 2 and a transparent index in use; without the lowest bit it becomes
        // -1, which no index equals.
        var block = Read(6);
        return new GraphicControl(BinaryPrimitives.ReadUInt16LittleEndian(block[2..]), (block[1] >> 2) & 7, (block[1] & 1) != 0 ? block[4] : -1);
    }

    private Frame ReadImage(GraphicControl control)
    {
        var area = new PixelRect(ReadNumber(), ReadNumber(), ReadNumber(), ReadNumber());
        var packed = Read(1)[0];
        var colors = ReadColors(packed) ?? _globalColors ?? throw new FormatException("[GifDecoder] Frame has no color table");
        // An image may be larger than the canvas, so it needs its own check; after it, the product
        // below fits an int.
        if ((long)area.Width * area.Height > MAX_PIXELS)
            throw new FormatException($"[GifDecoder] Frame too large {area.Width}x{area.Height}");
        var codeSize = Read(1)[0];
        // GifLzw writes each index as one byte, so more than 8 bits would not fit.
        if (codeSize is < 2 or > 8)
            throw new FormatException($"[GifDecoder] Bad LZW code size {codeSize}");
        var indices = _lzw.Decode(ReadSubBlocks(), codeSize, area.Width * area.Height);

        // Saved before drawing and put back after the snapshot, so the next image starts from what
        // lay under this one.
        if (control.disposal == RestorePrevious)
            _canvas.CopyTo(_previous ??= new uint[_canvas.Length], 0);
        Draw(area, indices, colors, control.transparentIndex, isInterlaced: (packed & 0x40) != 0);
        // A delay of 0 becomes 0.1 s. It must stay positive, since GifPlayer subtracts delays in a
        // loop that would not end with 0.
        var frame = new Frame(Snapshot(), control.delay == 0 ? 0.1f : control.delay / 100f);
        if (control.disposal == RestorePrevious)
            _previous!.CopyTo(_canvas, 0);
        for (var row = 0; control.disposal == RestoreBackground && row < area.Height; row++)
            GetCanvasRow(area, row).Fill(control.transparentIndex >= 0 ? 0 : _background);
        return frame;
    }

    private void Draw(PixelRect area, ReadOnlySpan<byte> indices, uint[] colors, int transparentIndex, bool isInterlaced)
    {
        for (var row = 0; row < area.Height; row++)
        {
            var target = GetCanvasRow(area, isInterlaced ? GetInterlacedRow(row, area.Height) : row);
            var source = indices.Slice(row * area.Width, target.Length);
            for (var column = 0; column < target.Length; column++)
            {
                // A skipped pixel keeps what earlier images left there; an index outside the table
                // counts as transparent.
                var index = source[column];
                if (index != transparentIndex && index < colors.Length)
                    target[column] = colors[index];
            }
        }
    }

    /// <summary>As much of an image's row as lies on the canvas.</summary>
    private Span<uint> GetCanvasRow(PixelRect area, int row) => area.Y + row < _size.Height && area.X < _size.Width
        ? _canvas.AsSpan((area.Y + row) * _size.Width + area.X, Math.Min(area.Width, _size.Width - area.X))
        : [];

    private unsafe Bitmap Snapshot()
    {
        // Pinned because the constructor takes a bare address, and the garbage collector could
        // move the array meanwhile.
        fixed (uint* pixels = _canvas)
            return new Bitmap(PixelFormat.Bgra8888, AlphaFormat.Premul, (nint)pixels, _size, new Vector(96, 96), _size.Width * 4);
    }

    private uint[]? ReadColors(byte packed)
    {
        if ((packed & 0x80) == 0)
            return null;
        // The low three bits give 2 to 256 colours: 7 means 2 << 7 = 256, which take 768 bytes.
        var colors = new uint[2 << (packed & 7)];
        var table = Read(colors.Length * 3);
        for (var i = 0; i < colors.Length; i++)
            colors[i] = 0xFF000000 | (uint)((table[i * 3] << 16) | (table[i * 3 + 1] << 8) | table[i * 3 + 2]);
        return colors;
    }

    private ReadOnlySpan<byte> ReadSubBlocks()
    {
        _data.SetLength(0);
        // A zero size ends the data, and so does the end of the file. The result points into the
        // shared buffer and holds only until the next call.
        while (_position < _bytes.Length && Read(1)[0] is > 0 and var size)
            _data.Write(Read(size));
        return _data.GetBuffer().AsSpan(0, (int)_data.Length);
    }

    private int ReadNumber() => BinaryPrimitives.ReadUInt16LittleEndian(Read(2));

    private ReadOnlySpan<byte> Read(int count)
    {
        // Subtracting from the length keeps the comparison free of overflow.
        if (count > _bytes.Length - _position)
            throw new FormatException("[GifDecoder] The data ends inside a block");
        _position += count;
        return _bytes.AsSpan(_position - count, count);
    }

    /// <summary>The whole canvas at one moment, and how long it is shown.</summary>
    public readonly record struct Frame(Bitmap texture, float delaySec);

    /// <summary>What holds for the next image alone. The delay is in hundredths of a second.</summary>
    private readonly record struct GraphicControl(int delay, int disposal, int transparentIndex);
}
