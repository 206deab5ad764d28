using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>Tabs beside each other: of equal widths when all have room in the strip, else with the same space around each text.</summary>
public class TabRow : RadioList
{
    /// <summary>The space that a tab wants beside its text, besides its padding.</summary>
    private const double Slack = 16;

    private double _evenWidth;
    private double _slack;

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
        Spacing = IsUnderlined ? 20 : 8;
        var size = base.MeasureOverride(available);
        _evenWidth = (Room + Spacing) / Children.Count - Spacing;
        if (IsUnderlined || Children.Any(tab => tab.DesiredSize.Width + Slack > _evenWidth))
            _evenWidth = 0;
        var gaps = Spacing * (Children.Count - 1);
        var spare = (Room - gaps - Children.Sum(tab => tab.DesiredSize.Width)) / Children.Count;
        _slack = IsUnderlined ? 0 : spare >= Slack / 2 ? spare : Slack;
        return size.WithWidth(Children.Sum(WidthOf) + gaps);
    }

    protected override Size ArrangeOverride(Size final)
    {
        var x = 0.0;
        foreach (var tab in Children)
        {
            tab.Arrange(new Rect(x, 0, WidthOf(tab), final.Height));
            x += WidthOf(tab) + Spacing;
        }
        return final;
    }

    private double WidthOf(Control tab) => _evenWidth > 0 ? _evenWidth : tab.DesiredSize.Width + _slack;
}
