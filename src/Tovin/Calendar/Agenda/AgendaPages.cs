using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Layout;
using Avalonia.Media;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>The shown page, and beside it the one that comes with the finger when it is turned.</summary>
public class AgendaPages : Panel
{
    /// <summary>How much of its width a page must be drawn aside to be turned.</summary>
    private const double TurnShare = 0.2;

    /// <summary>Two fingers that move aside on a touchpad turn a page after this way, and one only, however long the touchpad lets them glide on.</summary>
    private const double GlideWay = 1;
    private static readonly TimeSpan GlideEnd = TimeSpan.FromSeconds(0.2);

    private AgendaPage _shown = new();
    private AgendaPage _beside = new() { IsVisible = false };
    private DateTime _date;
    private Period _period;
    private double _start;
    private double _shift;
    private object? _movement;
    private double _glided;
    private ITimer? _glide;

    public AgendaPages()
    {
        Background = Brushes.Transparent; // so that the finger can begin anywhere
        ClipToBounds = true;
        Children.Add(_shown);
        var finger = new SlideableButton(this) { takesScroll = TakesScroll };
        finger.onScroll += e => Shift(e.GetPosition(this).X - _start);
        finger.onScrollEnd += LetGo;
        AddHandler(PointerWheelChangedEvent, OnGlided, RoutingStrategies.Tunnel);
    }

    /// <summary>The page before (-1) or after (1) is shown now.</summary>
    public event Action<int>? onTurned;

    /// <summary>Whether pages can be turned just now.</summary>
    public Func<bool> canTurn { get; set; } = () => true;

    public IReadOnlyList<AgendaPage> pages => [_shown, _beside];

    /// <summary>Makes the page beside ready for the first finger. The shown one does not wait for it.</summary>
    public void Prepare()
    {
        if (Children.Count == 1)
            Children.Add(_beside);
    }

    /// <summary>A date some periods later.</summary>
    public static DateTime Move(DateTime date, Period period, int count) => period switch
    {
        Period.Day => date.AddDays(count),
        Period.Week => date.AddDays(7 * count),
        Period.Month => date.AddMonths(count),
        _ => date.AddYears(count),
    };

    public void ShowDate(DateTime date, Period period)
    {
        (_date, _period) = (date, period);
        _shown.ShowDate(date, period);
    }

    private void OnGlided(object? sender, PointerWheelEventArgs e)
    {
        if (Math.Abs(e.Delta.X) <= Math.Abs(e.Delta.Y))
            return;
        e.Handled = true;
        var before = Math.Abs(_glided);
        _glided += e.Delta.X;
        _glide?.Dispose();
        _glide = UiTimer.Once(GlideEnd, () => _glided = 0);
        if (before < GlideWay && Math.Abs(_glided) >= GlideWay)
            onTurned?.Invoke(-Math.Sign(_glided));
    }

    private bool TakesScroll(PointerEventArgs press, Orientation direction)
    {
        if (direction != Orientation.Horizontal || !canTurn())
            return false;
        Prepare();
        _movement = null; // the page before may still be on its way
        Shift(0);
        _start = press.GetPosition(this).X;
        return true;
    }

    /// <summary>Draws the page aside and shows the one on the side that becomes free.</summary>
    private void Shift(double shift)
    {
        if (shift != 0 && Math.Sign(shift) != Math.Sign(_shift))
            _beside.ShowDate(Move(_date, _period, -Math.Sign(shift)), _period);
        _shift = shift;
        _beside.IsVisible = shift != 0;
        _shown.RenderTransform = new TranslateTransform(shift, 0);
        _beside.RenderTransform = new TranslateTransform(shift - Math.Sign(shift) * Bounds.Width, 0);
    }

    /// <summary>The page counts as turned at once: what is pressed while it still moves goes on from its date.</summary>
    private void LetGo()
    {
        var turned = Math.Abs(_shift) > TurnShare * Bounds.Width ? -Math.Sign(_shift) : 0;
        if (turned != 0)
        {
            (_shown, _beside) = (_beside, _shown);
            _shift += turned * Bounds.Width;
            onTurned?.Invoke(turned);
        }
        var from = _shift;
        var movement = _movement = new object();
        _ = Tween.RunAsync(this, MotionSettings.reduceMotion ? 0 : Tween.SlideSeconds, new CubicEaseOut(), t =>
        {
            if (_movement == movement)
                Shift(from * (1 - t));
        });
    }
}
