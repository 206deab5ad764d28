using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>Tabs beside each other: of equal widths when all fit into the strip, else each as wide as its text.</summary>
public class TabRow : RadioList
{
    /// <summary>The space beside its text that a tab gives up before the tabs give up their equal widths.</summary>
    private const double Slack = 16;

    private double _evenWidth;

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
        if (IsUnderlined || Children.Any(tab => tab.DesiredSize.Width > _evenWidth))
            _evenWidth = 0;
        return size.WithWidth(_evenWidth > 0 ? Room : Children.Sum(WidthOf) + Spacing * (Children.Count - 1));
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

    private double WidthOf(Control tab) => _evenWidth > 0 ? _evenWidth : tab.DesiredSize.Width + (IsUnderlined ? 0 : Slack);
}
