namespace Tovin.Ambiances;

/// <summary>Unpacks the colour indices of a GIF's images.</summary>
internal sealed class GifLzw
{
    private const int LargestCodeSize = 12;
    private const int Codes = 1 << LargestCodeSize;

    /// <summary>What a code stands for has been written before, so the table only keeps where.</summary>
    private readonly (int Start, int Length)[] _strings = new (int, int)[Codes];
    private byte[] _output = [];

    /// <summary>Indices that the data does not reach are 0. They hold until the next call.</summary>
    public ReadOnlySpan<byte> Decode(ReadOnlySpan<byte> data, int minimumCodeSize, int count)
    {
        if (_output.Length < count)
            _output = new byte[Math.Clamp(_output.Length * 2, count, GifDecoder.MAX_PIXELS)];
        var output = _output.AsSpan(0, count);
        output[Unpack(data, minimumCodeSize, output)..].Clear();
        return output;
    }

    /// <returns>How many indices were written.</returns>
    private int Unpack(ReadOnlySpan<byte> data, int minimumCodeSize, Span<byte> output)
    {
        var clear = 1 << minimumCodeSize;
        var (codeSize, next, previousLength) = (minimumCodeSize + 1, clear + 2, 0);
        var (bits, bitCount, read, written) = (0, 0, 0, 0);
        while (written < output.Length)
        {
            for (; bitCount < codeSize && read < data.Length; bitCount += 8)
                bits |= data[read++] << bitCount;
            if (bitCount < codeSize)
                break;
            var code = bits & ((1 << codeSize) - 1);
            (bits, bitCount) = (bits >> codeSize, bitCount - codeSize);
            if (code == clear)
            {
                (codeSize, next, previousLength) = (minimumCodeSize + 1, clear + 2, 0);
                continue;
            }
            if (previousLength > 0 && next < Codes)
            {
                _strings[next++] = (written - previousLength, previousLength + 1); // the string before, and the first index of this one
                if (next == 1 << codeSize && codeSize < LargestCodeSize)
                    codeSize++;
            }
            if (code == clear + 1 || code >= next)
                break;
            if (code < clear)
                (output[written], previousLength) = ((byte)code, 1);
            else
                previousLength = Repeat(_strings[code], output, written);
            written += previousLength;
        }
        return written;
    }

    /// <summary>The last index goes by itself: that of the newest string is the first one written here.</summary>
    private static int Repeat((int Start, int Length) text, Span<byte> output, int at)
    {
        var last = Math.Min(text.Length, output.Length - at) - 1;
        output.Slice(text.Start, last).CopyTo(output[at..]);
        output[at + last] = output[text.Start + last];
        return last + 1;
    }
}
