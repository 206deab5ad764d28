namespace Tovin.Calendar;

/// <summary>Where the day columns of an hour grid stand, between the hours at the left and a free edge at the right.</summary>
internal readonly record struct DayColumns(double left, double width, int count, bool isNarrow)
{
    /// <summary>A column that is less wide than this has room for a few letters only.</summary>
    public const double NarrowWidth = 300 * Units.ToDip;

    /// <summary>The hours leave room for narrow columns, however large the text.</summary>
    private const double MostNarrowScale = 1.4;

    public double columnWidth => width / count;

    public static DayColumns In(double width, int count)
    {
        var scale = UITextStyleManager.scale;
        var roomy = Between(66 * scale, 18, false);
        return roomy.columnWidth < NarrowWidth * scale ? Between(44 * Math.Min(scale, MostNarrowScale), 8, true) : roomy;

        DayColumns Between(double left, double right, bool isNarrow) => new(left, Math.Max(0, width - left - right), count, isNarrow);
    }
}
