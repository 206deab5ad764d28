using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>
/// Tabs beside each other: of equal widths when all have room in the strip, else with the same space around each text.
/// What has no room on one line stands on two, so that no tab is out of sight; only what needs more than that goes on to the side.
/// </summary>
public class TabRow : RadioList
{
    /// <summary>The space that a tab wants beside its text, besides its padding.</summary>
    private const double Slack = 16;

    private const double UsualGap = 8;
    private const double TightGap = 4;

    private List<Rect> _places = [];

    public TabRow() => Orientation = Orientation.Horizontal;

    public bool IsUnderlined { get; set; }

    public IEnumerable<ScrollBaseElem> Tabs => Children.OfType<ScrollBaseElem>();

    /// <summary>The width of the strip, which a scroll view does not tell its content; 0 when there is no limit.</summary>
    public double Room
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            InvalidateMeasure();
        }
    }

    protected override Type StyleKeyOverride => typeof(TabRow);

    protected override Size MeasureOverride(Size available)
    {
        var height = base.MeasureOverride(available).Height;
        var needsTightGap = SumWidths(Children, UsualGap) > Room && SumWidths(Children, TightGap) <= Room;
        Spacing = IsUnderlined ? 20 : needsTightGap ? TightGap : UsualGap;
        var first = CountOnFirstLine();
        _places = [.. PlaceLine([.. Children.Take(first)], new Rect(0, 0, Room, height)),
            .. PlaceLine([.. Children.Skip(first)], new Rect(0, height + Spacing, Room, height))];
        return _places.Aggregate(default(Rect), (all, place) => all.Union(place)).Size;
    }

    protected override Size ArrangeOverride(Size final)
    {
        foreach (var (tab, place) in Children.Zip(_places))
            tab.Arrange(place);
        return final;
    }

    private static double SumWidths(IEnumerable<Control> tabs, double gap) => tabs.Sum(tab => tab.DesiredSize.Width + gap) - gap;

    private int CountOnFirstLine()
    {
        if (IsUnderlined || Children.Count == 0 || SumWidths(Children, Spacing) <= Room)
            return Children.Count;
        var evenly = Enumerable.Range(1, Children.Count).MinBy(GetLongerLine);
        return GetLongerLine(evenly) <= Room ? evenly : Children.Count;
    }

    private double GetLongerLine(int first) => Math.Max(SumWidths(Children.Take(first), Spacing), SumWidths(Children.Skip(first), Spacing));

    private IEnumerable<Rect> PlaceLine(IReadOnlyList<Control> tabs, Rect line)
    {
        var evenWidth = (Room + Spacing) / tabs.Count - Spacing;
        var isEven = !IsUnderlined && tabs.All(tab => tab.DesiredSize.Width + Slack <= evenWidth);
        var spare = (Room - SumWidths(tabs, Spacing)) / tabs.Count;
        var slack = IsUnderlined ? 0 : spare >= 0 ? spare : Slack;
        foreach (var tab in tabs)
        {
            line = line.WithWidth(isEven ? evenWidth : tab.DesiredSize.Width + slack);
            yield return line;
            line = line.Translate(new Vector(line.Width + Spacing, 0));
        }
    }
}
