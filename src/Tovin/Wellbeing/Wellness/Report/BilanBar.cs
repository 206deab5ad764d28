/*
 * Draws one bar by hand: coloured segments stand on a floor line above the room for the time
 * label, and a top label, if shown, sits on the highest segment. Shares, colours and texts come
 * ready in the IndicatorChart.Stack; only pixels are reckoned here. BilanBars asks for the label
 * widths and then decides through ShowLabels which labels are drawn, as only the row knows whether
 * neighbours would touch. Until that call both labels stay hidden.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.Immutable;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Wellbeing;

/// <summary>One bar of a chart: its segments upon each other, a label below and perhaps one above.</summary>
public sealed class BilanBar : DrawnButton
{
    private const double Gap = 2;
    private const double LabelGap = 6;

    private bool _showsXAxisLabel;
    private bool _showsTopLabel;

    public BilanBar(IndicatorChart.Stack stack)
    {
        this.stack = stack;
        ClipToBounds = false; // a label may be wider than its bar
        ToolTip.SetTip(this, stack.spoken);
    }

    /// <summary>Brings the bar's beginning. A bar that nobody listens to is only there to be read.</summary>
    public event Action<DateTime>? onBarClicked;

    public IndicatorChart.Stack stack { get; }

    internal override string spokenLabel => stack.spoken;

    internal double xAxisLabelWidth => Write(stack.xAxisLabel).Width;

    internal double topLabelWidth => Write(stack.topLabel ?? "").Width;

    public override void Render(DrawingContext context)
    {
        // A transparent fill still catches the pointer in Avalonia, so the empty space around the
        // segments belongs to the bar too.
        var ground = IsPointerOver && onBarClicked != null ? UISkinManager.GetBrush(SkinColorDefinitions.Palette1_050) : Brushes.Transparent;
        context.DrawRectangle(ground, null, new RoundedRect(new Rect(Bounds.Size), 8));
        // The label is measured even when it is not drawn, so that bars with and without a visible
        // label share one floor and one scale.
        var label = Write(stack.xAxisLabel);
        var floor = Bounds.Height - label.Height - LabelGap;
        var top = DrawSegments(context, floor, floor - LabelGap - (stack.topLabel != null ? label.Height : 0));
        if (_showsXAxisLabel)
            DrawCentred(context, label, floor + LabelGap);
        if (_showsTopLabel)
            DrawCentred(context, Write(stack.topLabel!), top - label.Height);
    }

    internal void ShowLabels(bool below, bool above)
    {
        (_showsXAxisLabel, _showsTopLabel) = (below, above && stack.topLabel != null);
        InvalidateVisual();
    }

    protected override void OnClick()
    {
        base.OnClick();
        onBarClicked?.Invoke(stack.bucket);
    }

    /// <summary>Answers with the top of the stack. The outline gives the contrast that the fixed colours lack in some skins.</summary>
    private double DrawSegments(DrawingContext context, double floor, double fullHeight)
    {
        // Of a bar 100 wide with a full height of 280, 64 would be taken, but 280 / 7 = 40 is the
        // limit. The 30 keeps the upper limit above the lower one on a low chart, where Clamp
        // would otherwise throw.
        var width = Math.Round(Math.Clamp(Bounds.Width * 0.64, 2, Math.Max(30, fullHeight / 7)));
        var left = Math.Round((Bounds.Width - width) / 2);
        var outline = new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_500));
        if (stack.segments.Count == 0 && !_showsTopLabel)
            context.FillRectangle(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_200), new Rect(left, Math.Round(floor) - Gap, width, Gap), 1);
        foreach (var segment in stack.segments)
        {
            // Only the drawn edges are rounded, not the running floor, so rounding errors do not
            // add up. With floor and full height at 200 and two halves, the segments cover 102 to
            // 200 and 2 to 100: the gap comes off the top of each.
            var bottom = Math.Round(floor);
            floor -= segment.height * fullHeight;
            var height = Math.Max(Gap, bottom - Math.Round(floor) - Gap);
            var shape = new RoundedRect(new Rect(left, bottom - height, width, height).Deflate(0.5), Math.Min(6, Math.Min(width / 3, height / 2)));
            context.DrawRectangle(new ImmutableSolidColorBrush(segment.color), outline, shape);
        }
        return floor - Gap;
    }

    private void DrawCentred(DrawingContext context, FormattedText text, double y) => context.DrawText(text, new((Bounds.Width - text.Width) / 2, y));

    private FormattedText Write(string text) =>
        new(text, AccessibilityLabels.culture, FlowDirection.LeftToRight, new Typeface(FontFamily), FontSize, Foreground);
}
