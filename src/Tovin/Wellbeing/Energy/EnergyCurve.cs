using System.Numerics;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Wellbeing;

/// <summary>The energy left through a day or a week, as points of hours since its beginning and energy, and the same in words.</summary>
public sealed record EnergyCurve(DateTime firstDate, List<Vector2> points, Period period)
{
    public bool isWeek => period == Period.Week;

    /// <summary>The hours of the whole period.</summary>
    public int width => isWeek ? 168 : 24;

    /// <summary>The present moment in hours; below 0 or beyond the width when it is not in the period.</summary>
    public float now => (float)(Clock.Now - firstDate).TotalHours;

    public bool hasNow => now >= 0 && now <= width;

    /// <summary>What is left now, as the home screen shows it. An event that is going on already counts there, but not in the points.</summary>
    public float? energyNow { get; init; }

    /// <summary>What is said of the whole curve: the energy now, and when there is least.</summary>
    public string summary
    {
        get
        {
            var sentences = new List<string> { L.Get("Accessibility_EnergyCurve") };
            var lowest = points.MinBy(point => point.Y);
            var isFlat = lowest.Y == points.Max(point => point.Y);
            if (isFlat)
                sentences.Add(L.Get("Accessibility_EnergyCurveFlat").Replace("%VALUE%", Format(lowest.Y)));
            if (!isFlat && hasNow)
                sentences.Add(L.Get("Accessibility_EnergyCurveNow").Replace("%NOW%", Format(energyNow ?? GetValueAt(now))));
            if (!isFlat)
                sentences.Add(L.Get("Accessibility_EnergyCurveLow").Replace("%MIN%", Format(lowest.Y)).Replace("%TIME%", Spoken(lowest.X)));
            return string.Join(" ", sentences);
        }
    }

    /// <summary>Each change of the energy with its time, for who does not see the line.</summary>
    public string changes => string.Join(", ", points
        .Where((point, i) => i > 0 && point.Y != points[i - 1].Y)
        .Select(point => L.Get("Accessibility_EnergyCurveChange").Replace("%TIME%", Spoken(point.X)).Replace("%VALUE%", Format(point.Y))));

    public static string Format(float energy) => ((int)Math.Round(energy)).ToString("0;−0");

    /// <summary>The energy between two points; after the last one it stays.</summary>
    public float GetValueAt(float hours)
    {
        for (var i = 1; i < points.Count; i++)
        {
            var (from, to) = (points[i - 1], points[i]);
            if (hours <= to.X)
                return from.X < to.X ? from.Y + (to.Y - from.Y) * Math.Clamp((hours - from.X) / (to.X - from.X), 0, 1) : to.Y;
        }
        return points[^1].Y;
    }

    private string Spoken(float hours)
    {
        var time = firstDate.AddHours(hours);
        return isWeek ? $"{AccessibilityLabels.SpokenDay(time)} {AccessibilityLabels.SpokenTime(time)}" : AccessibilityLabels.SpokenTime(time);
    }
}
