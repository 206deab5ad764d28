/*
 * Paints a bar between the middle of the control and the position of Value, with round stops on
 * the part of the scale that the bar leaves free. Render turns numbers into horizontal positions
 * through X, which clamps them to the width, so a value outside the range is drawn at the nearer
 * end. The control only draws: the numbers and brushes are set from outside.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>What a slider with two sides fills: from the middle of its scale to its value.</summary>
public class SliderFill : Control
{
    public static readonly StyledProperty<double> MinimumProperty = RangeBase.MinimumProperty.AddOwner<SliderFill>();
    public static readonly StyledProperty<double> MaximumProperty = RangeBase.MaximumProperty.AddOwner<SliderFill>();
    public static readonly StyledProperty<double> ValueProperty = RangeBase.ValueProperty.AddOwner<SliderFill>();
    public static readonly StyledProperty<IBrush?> LeftProperty = AvaloniaProperty.Register<SliderFill, IBrush?>(nameof(Left));
    public static readonly StyledProperty<IBrush?> RightProperty = AvaloniaProperty.Register<SliderFill, IBrush?>(nameof(Right));
    public static readonly StyledProperty<IBrush?> StopsProperty = AvaloniaProperty.Register<SliderFill, IBrush?>(nameof(Stops));

    private const double StopRadius = 3;

    /// <summary>
    /// Each of these goes into the drawing; without this a new value would not cause a repaint.
    /// </summary>
    static SliderFill() => AffectsRender<SliderFill>(MinimumProperty, MaximumProperty, ValueProperty, LeftProperty, RightProperty, StopsProperty);

    public double Minimum { get => GetValue(MinimumProperty); set => SetValue(MinimumProperty, value); }

    public double Maximum { get => GetValue(MaximumProperty); set => SetValue(MaximumProperty, value); }

    public double Value { get => GetValue(ValueProperty); set => SetValue(ValueProperty, value); }

    public IBrush? Left { get => GetValue(LeftProperty); set => SetValue(LeftProperty, value); }

    public IBrush? Right { get => GetValue(RightProperty); set => SetValue(RightProperty, value); }

    /// <summary>The points at the whole numbers, none without a brush.</summary>
    public IBrush? Stops { get => GetValue(StopsProperty); set => SetValue(StopsProperty, value); }

    public override void Render(DrawingContext context)
    {
        // With a width of 200, a range from -2 to 2 and Value 1, the middle is 100 and the value
        // stands at 150, so the bar runs from 100 to 150.
        var (middle, at) = (Bounds.Width / 2, X(Value));
        var (from, to) = (Math.Min(at, middle), Math.Max(at, middle));
        for (var stop = Minimum; Stops != null && stop <= Maximum; stop++)
        {
            // Stops under the bar or exactly on its ends are left out: in that example those at 0,
            // 50 and 200 are drawn, those at 100 and 150 are not.
            if (X(stop) < from || X(stop) > to)
                context.DrawEllipse(Stops, null, new Point(X(stop), Bounds.Height / 2), StopRadius, StopRadius);
        }
        // At the exact middle the rectangle has no width, so nothing is filled.
        context.FillRectangle((at < middle ? Left : Right) ?? Brushes.Transparent, new Rect(from, 0, to - from, Bounds.Height));
    }

    /// <summary>A scale without length stands at its left end.</summary>
    private double X(double value) => Maximum > Minimum ? Bounds.Width * Math.Clamp((value - Minimum) / (Maximum - Minimum), 0, 1) : 0;
}
