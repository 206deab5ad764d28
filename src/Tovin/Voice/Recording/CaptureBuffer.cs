/*
 * Copies incoming samples into an array of fixed size and hands out the filled part; the count is
 * written after the copy, so a reader on another thread sees finished samples only.
 */
namespace Tovin.Voice;

/// <summary>Keeps what the microphone's thread delivers, until it is full.</summary>
internal sealed class CaptureBuffer(int capacity)
{
    private readonly float[] _samples = new float[capacity];
    private int _count;

    public void Add(ReadOnlySpan<float> samples)
    {
        // What no longer fits is dropped: with 3 places left, a block of 5 gives its first 3.
        var taken = Math.Min(samples.Length, _samples.Length - _count);
        samples[..taken].CopyTo(_samples.AsSpan(_count));
        Volatile.Write(ref _count, _count + taken);
    }

    public float[] ToArray() => _samples[..Volatile.Read(ref _count)];
}
