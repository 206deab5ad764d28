namespace Tovin.Toolbox.Randomness;

/// <summary>Whole numbers from <see cref="RndHandler"/>, upper bounds included.</summary>
public static class Rnd
{
    public static int Get() => Max(int.MaxValue);

    public static int Max(int nMax) => nMax <= 0 ? 0 : (int)(RndHandler.Rnd() * (nMax == int.MaxValue ? nMax : nMax + 1));

    public static int MinMax(int nMin, int nMax) => nMax <= nMin ? nMin : nMin + Max(nMax - nMin);
}
