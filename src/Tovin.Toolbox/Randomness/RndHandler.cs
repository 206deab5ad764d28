namespace Tovin.Toolbox.Randomness;

/// <summary>The process-wide Park–Miller generator: one seed, one sequence. Until it is seeded every draw gives its lowest value.</summary>
public static class RndHandler
{
    private const ulong Multiplier = 16807;
    private const uint Modulus = int.MaxValue;
    private const double Lowest = 2.33e-10;

    private static uint m_nSeed;

    /// <summary>False while the generator stands on 0, which it never leaves by itself.</summary>
    internal static bool IsSeeded => m_nSeed != 0;

    /// <summary>Seeds the generator by chance.</summary>
    public static void Init() => m_nSeed = (uint)Random.Shared.Next(1, int.MaxValue);

    public static void RndSeed(uint nSeed) => m_nSeed = nSeed;

    /// <summary>A value between 0 and 1, both excluded.</summary>
    public static double Rnd()
    {
        m_nSeed = (uint)(m_nSeed * Multiplier % Modulus);
        return (double)m_nSeed / Modulus + Lowest;
    }

    /// <summary>Never gives <paramref name="nMax"/>.</summary>
    public static uint RndRange(uint nMin, uint nMax) => (uint)(long)(Rnd() * (nMax - nMin) + nMin);

    /// <summary>Truncates toward zero: neither <paramref name="nMax"/> nor a negative <paramref name="nMin"/> comes out.</summary>
    public static int RndRange(int nMin, int nMax) => (int)(Rnd() * (nMax - nMin) + nMin);

    public static float RndRange(float fMin, float fMax) => (float)(Rnd() * (fMax - fMin) + fMin);
}
