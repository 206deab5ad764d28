/*
 * Draws a column of numbers around a fractional position and lets drags, taps, the mouse wheel,
 * keys and typed digits move it. Value is the whole number that other code sees, _position is what
 * is drawn. In a drag and the spin after it the position leads and MoveTo writes Value; otherwise
 * a change of Value leads and OnPropertyChanged starts a glide towards it. _isSpinning tells the
 * two apart. Run sets the target, and OnFrame moves the position closer until it arrives or a
 * finger comes down.
 */
using System.Globalization;
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Input;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>
/// A wheel of whole numbers. It follows the finger, spins on by itself and comes to rest on a number;
/// the mouse wheel, the arrow keys and typed digits move it as well.
/// </summary>
public class RollingWheel : RangeBase
{
    /// <summary>
    /// Time constants, not durations: after this long about 37 percent of the way is left. A glide
    /// over one row at 0.2 gets within AtRest, counted in rows, after about 1.1 seconds.
    /// </summary>
    private const double SpinSeconds = 0.4;
    private const double GlideSeconds = 0.2;
    private const double AtRest = 0.005;
    private const double TapDistance = 6;
    private const double DigitWidth = 0.63;
    private const double SideMargin = 8;
    private static readonly TimeSpan FlickTime = TimeSpan.FromSeconds(0.1);
    private static readonly TimeSpan TypingPause = TimeSpan.FromSeconds(1.5);

    private readonly Dictionary<double, Geometry> _texts = [];
    private readonly Queue<(ulong Time, double Position)> _trace = [];
    private double _position;
    private double _target;
    private double _glideSeconds;
    private bool _isRunning;
    /// <summary>
    /// True while the position decides Value, false while the wheel glides to a Value set from
    /// elsewhere.
    /// </summary>
    private bool _isSpinning;
    private Point? _pressed;
    private double _pressedPosition;
    private WheelSteps _scrolled;
    private int _typed;
    private DateTime _typedAt;

    static RollingWheel()
    {
        FocusableProperty.OverrideDefaultValue<RollingWheel>(true);
        AffectsMeasure<RollingWheel>(FontSizeProperty, TextBlock.LineHeightProperty);
        AffectsRender<RollingWheel>(MinimumProperty, MaximumProperty);
    }

    /// <summary>How a number is written.</summary>
    public Func<int, string> Format
    {
        get;
        set
        {
            field = value;
            _texts.Clear();
            InvalidateVisual();
        }
    } = number => number.ToString("00", CultureInfo.InvariantCulture);

    private double rowHeight => TextBlock.GetLineHeight(this);

    /// <summary>Shows a number at once and tells nobody.</summary>
    public void Show(int number)
    {
        this.SetValue(number);
        _isSpinning = false;
        // Comes after Value is set, because that change may have started a glide; with position
        // and target equal, its next frame ends it. Reading Value back keeps a number within the
        // range.
        _position = _target = Value;
        InvalidateVisual();
    }

    public override void Render(DrawingContext context)
    {
        var center = Bounds.Height / 2;
        var line = UISkinManager.GetBrush(SkinColorDefinitions.Neutral_200);
        context.FillRectangle(Brushes.Transparent, new Rect(Bounds.Size)); // so that the whole area can be touched
        context.FillRectangle(line, new Rect(0, center - rowHeight / 2, Bounds.Width, 1));
        context.FillRectangle(line, new Rect(0, center + rowHeight / 2, Bounds.Width, 1));
        // At rest on 20 this draws 17 to 23. Near the lower end counting begins at Minimum itself,
        // so the bounds must be whole numbers.
        var first = Math.Max(Minimum, Math.Ceiling(_position - 3));
        var last = Math.Min(Maximum, Math.Floor(_position + 3));
        for (var number = first; number <= last; number++)
            DrawNumber(context, number, center);
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    protected override Size MeasureOverride(Size availableSize)
    {
        // The outlines are cached at one font size, and a new size leads here through
        // AffectsMeasure.
        _texts.Clear();
        var rows = rowHeight > 60 ? 3 : 5; // with large text a whole popup still fits in a small window
        return new Size(0, rows * rowHeight);
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        // A change that MoveTo made itself already matches the position; gliding to it would break
        // off the drag or spin at each new number.
        if (change.Property == ValueProperty && !(_isSpinning && Value == Math.Round(_position)))
            GlideToValue();
    }

    protected override void OnPointerPressed(PointerPressedEventArgs e)
    {
        base.OnPointerPressed(e);
        if (!e.TryTake())
            return;
        _pressed = e.GetPosition(this);
        _pressedPosition = _position;
        _trace.Clear();
        _trace.Enqueue((e.Timestamp, _position));
    }

    protected override void OnPointerMoved(PointerEventArgs e)
    {
        base.OnPointerMoved(e);
        if (_pressed is not { } start)
            return;
        _isSpinning = true;
        // Counted from where the finger came down, not from the last move: with rows of 40, 50
        // upwards takes 20 to 21.25, and Value becomes 21.
        MoveTo(Math.Clamp(_pressedPosition - (e.GetPosition(this).Y - start.Y) / rowHeight, Minimum, Maximum));
        _trace.Enqueue((e.Timestamp, _position));
    }

    protected override void OnPointerReleased(PointerReleasedEventArgs e)
    {
        base.OnPointerReleased(e);
        if (_pressed is not { } start)
            return;
        // Cleared before the wheel is sent on, since OnFrame stops while a finger is down; a loss
        // of capture after this does nothing.
        _pressed = null;
        // A touch on a moving wheel only catches it and is no tap, however short.
        var wasAtRest = _pressedPosition == Math.Round(_pressedPosition);
        if (wasAtRest && Math.Abs(e.GetPosition(this).Y - start.Y) < TapDistance)
            Tap((start.Y - Bounds.Height / 2) / rowHeight);
        else
            Spin(GetSpeed(e.Timestamp));
    }

    protected override void OnPointerCaptureLost(PointerCaptureLostEventArgs e)
    {
        base.OnPointerCaptureLost(e);
        if (_pressed == null)
            return;
        _pressed = null;
        Spin(0);
    }

    protected override void OnPointerWheelChanged(PointerWheelEventArgs e)
    {
        base.OnPointerWheelChanged(e);
        Value -= _scrolled.Add(e);
        e.Handled = true;
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        double? value = e.Key switch
        {
            Key.Up => Value + SmallChange,
            Key.Down => Value - SmallChange,
            Key.PageUp => Value + LargeChange,
            Key.PageDown => Value - LargeChange,
            Key.Home => Minimum,
            Key.End => Maximum,
            _ => null,
        };
        if (value == null || e.KeyModifiers != KeyModifiers.None)
            return;
        // Steps count from Value, not from the drawn position, so quick presses add up during a
        // glide. RangeBase keeps the result within the range.
        Value = value.Value;
        e.Handled = true;
    }

    /// <summary>Digits typed one after the other make one number; a digit that no longer fits begins the next.</summary>
    protected override void OnTextInput(TextInputEventArgs e)
    {
        base.OnTextInput(e);
        if (e.Text is not [>= '0' and <= '9' and var digit])
            return;
        var now = Clock.UtcNow;
        var joined = _typed * 10 + digit - '0';
        // With a Maximum of 23, 2 and then 3 give 23; a 5 after that would make 235, so it starts
        // again as 5.
        _typed = now - _typedAt < TypingPause && joined <= Maximum ? joined : digit - '0';
        _typedAt = now;
        // Too small a number is kept but not shown: with a Minimum of 10, a 1 waits for its second
        // digit.
        if (_typed >= Minimum)
            Value = _typed;
        e.Handled = true;
    }

    /// <summary>Numbers shrink, fade and close up towards the edges.</summary>
    private void DrawNumber(DrawingContext context, double number, double center)
    {
        var away = number - _position;
        var distance = Math.Abs(away);
        // Grows from 0 in the middle to 1 three rows away, where a number has a quarter of its
        // size; two rows away it is 4/9, which leaves two thirds.
        var bend = Math.Pow(Math.Min(distance, 3) / 3, 2);
        var text = GetText(number);
        var size = (1 - 0.75 * bend) * Math.Min(1, (Bounds.Width - 2 * SideMargin) / text.Bounds.Width);
        var y = center + away * rowHeight - Math.Sign(away) * 25 * Units.ToDip * bend;
        var isChosen = number == Math.Round(_position);
        using (context.PushOpacity(Math.Clamp(1.45 - 0.45 * distance, 0, 1)))
        using (context.PushTransform(Matrix.CreateScale(size, size) * Matrix.CreateTranslation(Bounds.Width / 2, y)))
            context.DrawGeometry(UISkinManager.GetBrush(isChosen ? SkinColorDefinitions.Neutral_700 : SkinColorDefinitions.Neutral_300), null, text);
    }

    /// <summary>The outline of a number around its own centre. Drawn as a shape it moves and grows smoothly, without jumping from pixel to pixel.</summary>
    private Geometry GetText(double number)
    {
        if (_texts.TryGetValue(number, out var known))
            return known;
        var text = Format((int)number);
        // Format must give at least one character, as the first decides whether the text is split.
        var parts = char.IsDigit(text[0]) ? text.Select(c => c.ToString()).ToArray() : [text]; // the font's digits differ in width
        var shape = new GeometryGroup();
        for (var i = 0; i < parts.Length; i++)
        {
            var part = new FormattedText(parts[i], CultureInfo.InvariantCulture, FlowDirection.LeftToRight, new Typeface(FontFamily, weight: FontWeight), FontSize, Brushes.Black);
            // Each digit is centred in a cell of equal width: at font size 100 two digits have
            // their middles at -31.5 and 31.5.
            var middle = (i - (parts.Length - 1) / 2.0) * DigitWidth * FontSize;
            if (part.BuildGeometry(new Point(middle - part.Width / 2, -part.Height / 2)) is { } outline)
                shape.Children.Add(outline);
        }
        return _texts[number] = shape;
    }

    private void MoveTo(double position)
    {
        _position = position;
        InvalidateVisual();
        // Not in a glide: on the way from 10 to 15 the rounded 12 would overwrite the 15 it is
        // heading for.
        if (_isSpinning)
            Value = Math.Round(position); // whoever hears of it may send the wheel elsewhere
    }

    /// <summary>Rows a second over the last moments before the finger left.</summary>
    private double GetSpeed(ulong now)
    {
        // If the finger rested before it left, no place remains and the speed is 0. Half a row in
        // 50 milliseconds gives 10 rows a second.
        while (_trace.TryPeek(out var old) && now - old.Time > FlickTime.TotalMilliseconds)
            _trace.Dequeue();
        return _trace.TryPeek(out var first) && now > first.Time ? (_position - first.Position) * 1000 / (now - first.Time) : 0;
    }

    /// <summary>The row that was touched comes to the middle.</summary>
    private void Tap(double rows)
    {
        Value = Math.Round(_pressedPosition + rows);
        // Needed even if Value stays the same, since the finger may have shifted the wheel by a
        // few pixels.
        GlideToValue();
    }

    /// <summary>Runs out from the finger's speed so that it ends exactly on a number.</summary>
    private void Spin(double speed)
    {
        // From 20.0 at 10 rows a second the target is 24. Four rows at a time constant of 0.4
        // seconds start at just those 10 rows a second, so the release shows no jerk.
        if (Value == Math.Round(_position))
            Run(Math.Clamp(Math.Round(_position + speed * SpinSeconds), Minimum, Maximum), SpinSeconds);
        else
            GlideToValue(); // held back while it was dragged
    }

    private void GlideToValue()
    {
        _isSpinning = false;
        Run(Value, GlideSeconds);
    }

    private void Run(double target, double seconds)
    {
        (_target, _glideSeconds) = (target, seconds);
        if (Tween.isInstant || MotionSettings.reduceMotion || !IsEffectivelyVisible)
            MoveTo(target);
        else if (!_isRunning)
            FrameClock.Start(OnFrame);
        // Compares the fields, not the arguments: MoveTo can reach a listener that sets another
        // Value and so another target.
        _isRunning = _position != _target;
    }

    private bool OnFrame(TimeSpan step)
    {
        if (_pressed != null)
            return _isRunning = false;
        // Exponential decay by the time that really passed, so the pace doesn't depend on the
        // frame rate.
        var rest = (_target - _position) * Math.Exp(-step.TotalSeconds / _glideSeconds);
        MoveTo(Math.Abs(rest) < AtRest ? _target : _target - rest);
        _isRunning = _position != _target;
        _isSpinning &= _isRunning;
        return _isRunning;
    }

    private sealed class Peer(RollingWheel owner) : RangeBaseAutomationPeer(owner)
    {
        protected override AutomationControlType GetAutomationControlTypeCore() => AutomationControlType.Slider;
    }
}
