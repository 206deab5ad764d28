using System.Globalization;
using Tovin.Foundation;

namespace Tovin.Toolbox.Text;

/// <summary>Writes byte counts with a unit: the format "fs" gives two decimals, "fs0" none.</summary>
public class FileSizeFormatProvider : IFormatProvider, ICustomFormatter
{
    private const string FormatName = "fs";
    private const decimal Kilobyte = 1024, Megabyte = Kilobyte * 1024, Gigabyte = Megabyte * 1024;

    public object? GetFormat(Type? formatType) => formatType == typeof(ICustomFormatter) ? this : null;

    public string Format(string? format, object? arg, IFormatProvider? formatProvider)
    {
        if (format is null || !format.StartsWith(FormatName, StringComparison.Ordinal) || ToDecimal(arg) is not { } bytes)
            return (arg as IFormattable)?.ToString(format, Region.current) ?? arg?.ToString() ?? "";

        var (size, unit) = bytes switch
        {
            > Gigabyte => (bytes / Gigabyte, "GB"),
            > Megabyte => (bytes / Megabyte, "MB"),
            > Kilobyte => (bytes / Kilobyte, "kB"),
            _ => (bytes, " B"),
        };
        var decimals = format == FormatName ? "2" : format[FormatName.Length..];
        return size.ToString("N" + decimals, Region.current) + unit;
    }

    private static decimal? ToDecimal(object? arg)
    {
        try
        {
            return arg is null or string ? null : Convert.ToDecimal(arg, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is InvalidCastException or OverflowException)
        {
            return null;
        }
    }
}

/// <summary>Short ways to a text.</summary>
public static class ExtensionMethods
{
    /// <summary>1536 becomes "1.50kB".</summary>
    public static string ToFileSize(this int n) => string.Format(new FileSizeFormatProvider(), "{0:fs}", n);
}
