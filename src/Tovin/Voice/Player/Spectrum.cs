using System.Numerics;

namespace Tovin.Voice;

/// <summary>How strong each pitch is at one moment of a clip.</summary>
public static class Spectrum
{
    /// <summary>Strengths of the first channel in even steps from 0 to half the clip's rate.</summary>
    /// <param name="count">A power of two.</param>
    public static float[] Measure(Clip clip, double time, int count)
    {
        var values = new Complex[2 * count];
        var first = (int)(time * clip.rate) - count;
        for (var i = Math.Max(0, -first); i < values.Length && first + i < clip.frames; i++)
            values[i] = clip.samples[(first + i) * clip.channels] * BlackmanHarris(Math.Tau * i / (values.Length - 1));
        Transform(values);
        return [.. values.Take(count).Select(value => (float)(value.Magnitude / count))];
    }

    private static double BlackmanHarris(double angle) =>
        0.35875 - 0.48829 * Math.Cos(angle) + 0.14128 * Math.Cos(2 * angle) - 0.01168 * Math.Cos(3 * angle);

    /// <summary>The fast Fourier transform, in place.</summary>
    private static void Transform(Complex[] values)
    {
        for (int i = 1, mirrored = 0; i < values.Length; i++)
        {
            var bit = values.Length >> 1;
            for (; (mirrored & bit) != 0; bit >>= 1)
                mirrored ^= bit;
            mirrored ^= bit;
            if (i < mirrored)
                (values[i], values[mirrored]) = (values[mirrored], values[i]);
        }
        for (var half = 1; half < values.Length; half *= 2)
        {
            for (var k = 0; k < half; k++)
            {
                var turn = Complex.FromPolarCoordinates(1, -Math.PI * k / half);
                for (var i = k; i < values.Length; i += 2 * half)
                {
                    var odd = values[i + half] * turn;
                    (values[i], values[i + half]) = (values[i] + odd, values[i] - odd);
                }
            }
        }
    }
}
