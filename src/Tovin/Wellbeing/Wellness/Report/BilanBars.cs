/*
 * Shares the width equally among the bars and, while arranging, tells each which labels it may
 * draw. It also moves the focus between bars by key. The children must be BilanBar controls, as
 * the layout casts them.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin.Wellbeing;

/// <summary>The bars of a chart side by side, with as many labels as do not touch. One stop for Tab; the arrow keys go from bar to bar.</summary>
public sealed class BilanBars : Panel
{
    private const double LabelDistance = 4;

    public BilanBars() => KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Once);

    protected override Size ArrangeOverride(Size final)
    {
        var bars = Children.Cast<BilanBar>().ToList();
        if (bars.Count == 0)
            return final;
        var width = Math.Max(1, final.Width / bars.Count);
        // With 30 bars on a width of 600, each gets 20. A widest label of 30 plus the distance
        // needs 34, so 2 bars; the usual stride for 30 bars is 4, and the larger wins.
        var needed = (int)Math.Ceiling((bars.Max(bar => bar.xAxisLabelWidth) + LabelDistance) / width);
        var stride = Math.Max(IndicatorChart.XAxisLabelStride(bars.Count), needed);
        var topLabelsFit = bars.Max(bar => bar.topLabelWidth) + LabelDistance <= width;
        foreach (var (i, bar) in bars.Index())
        {
            bar.ShowLabels(i % stride == 0, topLabelsFit);
            bar.Arrange(new Rect(i * width, 0, width, final.Height));
        }
        return final;
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        var from = Children.IndexOf((Control)e.Source!);
        int? to = e.Key switch
        {
            Key.Left => from - 1,
            Key.Right => from + 1,
            Key.Home => 0,
            Key.End => Children.Count - 1,
            _ => null,
        };
        if (to is not { } index || e.KeyModifiers != KeyModifiers.None)
            return;
        // Beyond either end there is no child and the focus stays, yet the key counts as handled.
        Children.ElementAtOrDefault(index)?.Focus(NavigationMethod.Directional);
        e.Handled = true;
    }
}
