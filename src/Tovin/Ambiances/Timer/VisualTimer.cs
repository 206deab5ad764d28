/*
 * Draws the time left as a disc and turns pointer, keys and screen reader input into a new time.
 * The pointer goes through Touch and SecondsAt, keys and the automation peer through Nudge, and
 * both paths end in Choose, which shows the time and then raises onTimeChanged. The owner's way in
 * is Show, which raises nothing. Render works in units around (0, 0), which its transform scales
 * and moves to the middle of the control. The picture follows from remainingTime, isRunning,
 * fillClockwise and color, so a change to one of them needs InvalidateVisual after it.
 */
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Automation.Provider;
using Avalonia.Controls;
using Avalonia.Controls.Documents;
using Avalonia.Controls.Shapes;
using Avalonia.Input;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ambiances;

/// <summary>The timer's dial: a disc that is filled as far as time is left. While it is not locked, pointer and keys set the time.</summary>
public sealed class VisualTimer : Decorator
{
    private const double duration = Countdown.FullSeconds;
    private const double pulseStartRatio = 0.2;
    private const double pulseAmplitude = 0.08;
    /// <summary>
    /// In radians a second: at 6, one beat takes 2π / 6, or about 1.05 seconds.
    /// </summary>
    private const double pulseSpeed = 6;

    // The dial is drawn at this size around its middle, and scaled to the room that it has.
    public const double Side = 350;
    private const double DiscRadius = 126;

    private readonly ScaleTransform _pulse = new();
    /// <summary>
    /// The lifetime that the hub beats for, by which PulseNearEnd knows a repeated call and starts
    /// no second clock.
    /// </summary>
    private Lifetime? _pulsing;

    public VisualTimer()
    {
        Focusable = true;
        var hub = new Ellipse { Width = 26, Height = 26, StrokeThickness = 3, RenderTransform = _pulse };
        // As the child, the hub is painted over what Render draws and hides the tip of the wedge.
        // Render's scale does not reach it, so it stays 26 wide on a dial of any size.
        Child = hub;
        this.WhileAttached(lifetime => UISkinManager.onSkinChanged.Listen(lifetime, Repaint));
        Repaint();
        var element = AccessibleElement.Ensure(this);
        element.labelKey = "Accessibility_TimerDial";
        // Rounded up as TimerDigits does, so that the spoken time and the digits agree.
        element.valueGetter = () => AccessibilityLabels.SpokenDuration(Math.Ceiling(remainingTime));
    }

    /// <summary>The user has set a time, in seconds; 0 stands for the full hour.</summary>
    public event Action<float>? onTimeChanged;

    public static Color skinColor => UISkinManager.currentModel.GetColor(SkinColorDefinitions.Palette1_300);

    public double remainingTime { get; private set; } = duration;

    public bool isRunning { get; private set; }

    /// <summary>
    /// Stops input only: Show still works, so that a running countdown can move a locked dial.
    /// </summary>
    public bool isLocked { get; set; }

    public bool fillClockwise { get; private set; } = true;

    /// <summary>None for the colour of the skin.</summary>
    public Color? color { get; private set; }

    /// <summary>A colour of the user's own grows pale as the time runs out.</summary>
    private Color discColor
    {
        get
        {
            if (color is not { } first)
                return skinColor;
            // The pale end keeps the hue, with saturation at most 0.25 and value at least 0.95: S
            // 0.8 and V 0.6 become 0.25 and 0.95.
            var hsv = first.ToHsv();
            var last = new HsvColor(1, hsv.H, Math.Min(hsv.S, 0.25), Math.Max(hsv.V, 0.95)).ToRgb();
            // 0 gives the chosen colour, 1 the pale one. With a quarter of the hour left this is
            // 0.75 while running and 0.25 while standing. The clamp keeps Mix within a byte.
            var at = Math.Clamp(isRunning ? 1 - remainingTime / duration : remainingTime / duration, 0, 1);
            return Color.FromRgb(Mix(first.R, last.R), Mix(first.G, last.G), Mix(first.B, last.B));

            byte Mix(byte from, byte to) => (byte)Math.Round(double.Lerp(from, to, at));
        }
    }

    /// <summary>The time, in steps of ten seconds, that lies in a direction from the middle.</summary>
    public static float SecondsAt(Vector offset, bool clockwise)
    {
        // Y grows downwards, so with -Y the angle is 0 at the top and grows clockwise. Atan2 gives
        // negative angles on the left, which the added 360 and the remainder bring into 0 to 360.
        // Straight right, (1, 0), is 90 degrees or 0.25: 900 seconds clockwise, 2700 the other
        // way.
        var fraction = (double.RadiansToDegrees(Math.Atan2(offset.X, -offset.Y)) + 360) % 360 / 360;
        // The top can come out as 0 or as the full hour, depending on the fill direction and the
        // side it is reached from. Choose evens this out for the display with Countdown.OrFull.
        return (float)Math.Round((clockwise ? fraction : 1 - fraction) * duration / 10) * 10;
    }

    public void SetLook(bool clockwise, Color? disc)
    {
        (fillClockwise, color) = (clockwise, disc);
        // A plain redraw would not do, because the hub's stroke takes the colour too.
        Repaint();
    }

    public void Show(double seconds, bool runs)
    {
        (remainingTime, isRunning) = (seconds, runs);
        InvalidateVisual();
        if (!runs) // a screen reader must not count along
            AccessibleElement.Ensure(this).SetNodeProperties();
    }

    /// <summary>Near the end the hub beats gently, for as long as the lifetime lasts.</summary>
    public void PulseNearEnd(Lifetime shown)
    {
        // The lifetime is remembered only once the beat starts, so this can be called again and
        // again while time passes: 800 seconds left is 0.22 and does nothing, 720 is 0.2 and
        // starts it.
        if (_pulsing == shown || remainingTime / duration > pulseStartRatio || MotionSettings.reduceMotion)
            return;
        _pulsing = shown;
        var elapsed = 0.0;
        FrameClock.Start(step =>
        {
            elapsed += step.TotalSeconds;
            // Swings between 0.92 and 1.08. The step that finds the lifetime ended sets the size
            // back to 1, so the hub does not stay at a chance size.
            _pulse.ScaleX = _pulse.ScaleY = shown.hasEnded ? 1 : 1 + pulseAmplitude * Math.Sin(elapsed * pulseSpeed);
            return !shown.hasEnded;
        });
    }

    /// <summary>Moves the time on and lands on a whole minute.</summary>
    public void Nudge(double seconds) => Choose((float)Math.Clamp(Math.Round((remainingTime + seconds) / 60) * 60, 60, duration));

    public override void Render(DrawingContext context)
    {
        var scale = Math.Min(Bounds.Width, Bounds.Height) / Side;
        // Scaling comes first and the move second. In the other order the distance to the middle
        // would be scaled as well.
        using var _ = context.PushTransform(Matrix.CreateScale(scale, scale) * Matrix.CreateTranslation(Bounds.Width / 2, Bounds.Height / 2));
        context.DrawEllipse(Brushes.Transparent, null, default, Side / 2, Side / 2); // the numbers can be pressed too
        var rim = new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300), 1.5);
        context.DrawEllipse(UISkinManager.GetBrush(SkinColorDefinitions.Palette1_050), rim, default, DiscRadius, DiscRadius);
        // After the pale ground, which has to stay visible where no time is left.
        DrawTimeLeft(context);
        DrawIndications(context);
    }

    protected override Size MeasureOverride(Size available)
    {
        // The result is not used, but the hub has to be measured to be laid out.
        base.MeasureOverride(available);
        // At least one side must be finite, since a control may not ask for an infinite size.
        var side = Math.Min(available.Width, available.Height);
        return new Size(side, side);
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    protected override void OnPointerPressed(PointerPressedEventArgs e)
    {
        base.OnPointerPressed(e);
        if (isLocked || !e.Properties.IsLeftButtonPressed)
            return;
        // With the capture, moves still arrive when the pointer leaves the dial, and
        // OnPointerMoved takes it as the sign that the drag began here.
        e.Pointer.Capture(this);
        e.PreventGestureRecognition(); // a finger turns the dial, not the page
        Touch(e);
    }

    protected override void OnPointerMoved(PointerEventArgs e)
    {
        base.OnPointerMoved(e);
        if (e.Pointer.Captured == this && e.Properties.IsLeftButtonPressed)
            Touch(e);
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        // In seconds. Home and End go a full hour, and the clamp in Nudge turns that into one
        // minute and the full hour.
        var step = e.Key switch
        {
            Key.Up or Key.Right => 60,
            Key.Down or Key.Left => -60,
            Key.PageUp => 300,
            Key.PageDown => -300,
            Key.Home => -duration,
            Key.End => duration,
            _ => 0,
        };
        if (isLocked || step == 0 || e.KeyModifiers != KeyModifiers.None)
            return;
        Nudge(step);
        e.Handled = true;
    }

    private void Touch(PointerEventArgs e)
    {
        Vector offset = e.GetPosition(this) - new Rect(Bounds.Size).Center;
        // The exact middle has no direction, so the time stays as it is.
        if (offset != default)
            Choose(SecondsAt(offset, fillClockwise));
    }

    private void Choose(float seconds)
    {
        // Needed besides the checks in the handlers: a drag that was under way when the lock came,
        // and the automation peer, get here without one.
        if (isLocked)
            return;
        // Shown before the event, so a listener that reads remainingTime finds the new time. The
        // event carries the value as chosen, which can be 0.
        Show(Countdown.OrFull(seconds), runs: false);
        onTimeChanged?.Invoke(seconds);
    }

    private void Repaint()
    {
        var hub = (Ellipse)Child!;
        (hub.Fill, hub.Stroke) = (UISkinManager.GetBrush(SkinColorDefinitions.WidgetBkg), new SolidColorBrush(color ?? skinColor));
        InvalidateVisual();
    }

    private Point PointAt(double fraction, double radius)
    {
        // 0 is the top. Clockwise, 0.25 gives (radius, 0) on the right; the other direction
        // mirrors X, for the wedge and the numbers alike.
        var (sin, cos) = Math.SinCos(fraction * Math.Tau);
        return new Point((fillClockwise ? sin : -sin) * radius, -cos * radius);
    }

    /// <summary>Its edge keeps the full colour, so that a pale disc can still be told from the empty part.</summary>
    private void DrawTimeLeft(DrawingContext context)
    {
        var fraction = remainingTime / duration;
        var (fill, edge) = (new SolidColorBrush(discColor), new Pen(new SolidColorBrush(color ?? skinColor), 2, lineJoin: PenLineJoin.Round));
        // The full disc needs an ellipse, as an arc that ends where it starts draws nothing.
        if (fraction >= 1)
            context.DrawEllipse(fill, edge, default, DiscRadius, DiscRadius);
        if (fraction is <= 0 or >= 1)
            return;
        var wedge = new StreamGeometry();
        using (var path = wedge.Open())
        {
            var sweep = fillClockwise ? SweepDirection.Clockwise : SweepDirection.CounterClockwise;
            path.BeginFigure(default, true);
            path.LineTo(PointAt(0, DiscRadius));
            // Two arcs join the same points, and above half the larger one is wanted: 2700 seconds
            // is 0.75 and takes it, 900 is 0.25 and does not.
            path.ArcTo(PointAt(fraction, DiscRadius), new Size(DiscRadius, DiscRadius), 0, fraction > 0.5, sweep);
            path.EndFigure(true);
        }
        context.DrawGeometry(fill, edge, wedge);
    }

    private void DrawIndications(DrawingContext context)
    {
        var fine = new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300), 1.5, lineCap: PenLineCap.Round).ToImmutable();
        var strong = new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_500), 2.5, lineCap: PenLineCap.Round).ToImmutable();
        var ink = new InkPen(context, TextElement.GetFontFamily(this), UISkinManager.GetBrush(SkinColorDefinitions.Neutral_600));
        for (var minute = 0; minute < 60; minute++)
        {
            var (at, isNumbered) = (minute / 60.0, minute % 5 == 0);
            context.DrawLine(isNumbered ? strong : fine, PointAt(at, isNumbered ? 135 : 138), PointAt(at, isNumbered ? 145 : 143));
            if (!isNumbered)
                continue;
            // Text grows with the user's setting only up to 19.6, because the ring at 161 lies
            // close to the dial's edge at 175.
            var number = ink.Lay($"{minute}", 14 * Math.Min(UITextStyleManager.scale, 1.4));
            number.Draw(context, PointAt(at, 161) - new Vector(number.Width / 2, number.Height / 2));
        }
    }

    /// <summary>A slider of minutes.</summary>
    private sealed class Peer(VisualTimer dial) : ControlAutomationPeer(dial), IRangeValueProvider
    {
        public bool IsReadOnly => dial.isLocked;

        public double Minimum => 0;

        public double Maximum => duration / 60;

        /// <summary>
        /// A begun minute counts as whole: 61 seconds reads as 2.
        /// </summary>
        public double Value => Math.Ceiling(dial.remainingTime / 60);

        public double SmallChange => 1;

        public double LargeChange => 5;

        /// <summary>
        /// Nudge adds remainingTime back, so 12 lands on 720 seconds wherever the dial stood. Its
        /// clamp makes 0 one minute.
        /// </summary>
        public void SetValue(double value) => dial.Nudge(value * 60 - dial.remainingTime);

        protected override AutomationControlType GetAutomationControlTypeCore() => AutomationControlType.Slider;
    }
}
