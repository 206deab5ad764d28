using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Avalonia.Media;
using Tovin.Toolbox.Global;

namespace Tovin.Toolbox.Text;

/// <summary>The currencies of the countries that the system knows.</summary>
public static class CurrencyTools
{
    public record CurrencyModel(string ISOCurrencySymbol, string CurrencySymbol);

    private static readonly Dictionary<string, CurrencyModel> ByCountry = [];
    private static readonly Dictionary<string, CurrencyModel> ByCode = [];
    private static readonly Lazy<bool> Tables = new(FillTables);

    /// <summary>Reads the system's cultures now, so that the first look-up need not.</summary>
    public static void InitCurrencyTools() => _ = Tables.Value;

    public static bool TryGetCurrencyModelWithEnglishCountryName(string EnglishName, [NotNullWhen(true)] out CurrencyModel? currencyModel)
    {
        InitCurrencyTools();
        return ByCountry.TryGetValue(EnglishName, out currencyModel);
    }

    public static bool TryGetCurrencyModelWithISOCurrencySymbol(string ISOCurrencySymbol, [NotNullWhen(true)] out CurrencyModel? currencyModel)
    {
        InitCurrencyTools();
        return ByCode.TryGetValue(ISOCurrencySymbol, out currencyModel);
    }

    /// <summary>The symbol when the window's font can draw it, else the code.</summary>
    public static string GetCurrencyDisplay(string currencyCode, string? currencySymbol)
    {
        if (string.IsNullOrEmpty(currencySymbol))
            return currencyCode;
        var glyphs = new Typeface(MainWindow.current?.FontFamily ?? FontFamily.Default).GlyphTypeface.CharacterToGlyphMap;
        return currencySymbol.EnumerateRunes().All(sign => glyphs.ContainsGlyph(sign.Value)) ? currencySymbol : currencyCode;
    }

    private static bool FillTables()
    {
        foreach (var culture in CultureInfo.GetCultures(CultureTypes.SpecificCultures))
        {
            if (RegionOf(culture) is not { } region)
                continue;
            var symbol = region.CurrencySymbol.Length > 0 ? region.CurrencySymbol : culture.NumberFormat.CurrencySymbol;
            var model = new CurrencyModel(region.ISOCurrencySymbol, symbol);
            ByCountry.TryAdd(region.EnglishName, model);
            ByCode.TryAdd(region.ISOCurrencySymbol, model);
        }
        return true;
    }

    private static RegionInfo? RegionOf(CultureInfo culture)
    {
        try
        {
            return new RegionInfo(culture.Name);
        }
        catch (ArgumentException)
        {
            return null;
        }
    }
}
