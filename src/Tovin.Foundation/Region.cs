using System.Globalization;

namespace Tovin.Foundation;

/// <summary>
/// The region that this computer is set to. Its calendar may count other years and its alphabet know other capitals, which no file,
/// address or request may follow: the program leaves it at once, and what the user sees goes by the language of the texts.
/// </summary>
public static class Region
{
    private static CultureInfo? _left;

#pragma warning disable RS0030 // the one place
    /// <summary>For what is to look as in the other programs of this computer.</summary>
    public static CultureInfo current => _left ?? CultureInfo.CurrentCulture;

    /// <summary>From here on, dates, numbers and letters are written, read and compared alike everywhere. Called before any other thread starts.</summary>
    public static void Leave()
    {
        _left = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
    }
#pragma warning restore RS0030
}
