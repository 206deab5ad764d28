namespace Tovin.Ui;

/// <summary>Lengths given in canvas units, converted in this one place.</summary>
public static class Units
{
    /// <summary>Device-independent pixels in one canvas unit.</summary>
    public const double ToDip = 0.4;
}
