using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Layout;
using static Tovin.Calendar.CalendarManager;
using Vector2 = System.Numerics.Vector2;

namespace Tovin.Wellbeing;

/// <summary>The energy chart, large enough to read: in a panel, or over the whole window, where it can be enlarged further.</summary>
public partial class PopupGraphEnergy : Popup
{
    private const double MIN_ZOOM_FACTOR = 1;
    private const double MAX_ZOOM_FACTOR = 5;
    private const double ZOOM_STEP = 0.25;
    private const double PORTRAIT_ASPECT = 4 / 3.0;
    private const double PanelHeight = 280;

    private bool _fullScreen;
    private bool _closeOnFullscreen;
    private double _zoomFactor = MIN_ZOOM_FACTOR;
    private double? _pinched;

    public PopupGraphEnergy()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => ClosePopup();
        _graph.onGraphClicked += (_, _, _) => OnGraphClicked();
        _scroll.SizeChanged += (_, _) => SizeGraph();
        _scroll.AddHandler(PointerWheelChangedEvent, OnWheel, RoutingStrategies.Tunnel);
        _graph.GestureRecognizers.Add(new PinchGestureRecognizer());
        _graph.Pinch += (_, e) => OnPinch(e.Scale);
        _graph.PinchEnded += (_, _) => (_pinched, _scroll.PanLocked) = (null, false);
        _graph.PointerTouchPadGestureMagnify += (_, e) => SetZoomFactor(_zoomFactor * (1 + e.Delta.Y));
    }

    private bool isHigh => Layout.ShapeOf(Bounds.Size) == WindowShape.Portrait;

    public void InitValues(DateTime firstDate, List<Vector2> points, Period period)
    {
        TitleId = period == Period.Week ? "PopupGraphEnergy_Week" : "PopupGraphEnergy_Day";
        _graph.InitValues(firstDate, points, period);
    }

    /// <summary>Changes between the panel and the whole window.</summary>
    /// <param name="closeOnFullscreen">Whether a press on the chart then closes the popup; else it leads back to the panel.</param>
    public void ToggleFullScreen(bool closeOnFullscreen)
    {
        _closeOnFullscreen = closeOnFullscreen;
        _fullScreen = !_fullScreen;
        Classes.Set("full", _fullScreen);
        _zoomFactor = MIN_ZOOM_FACTOR;
        Foot = _fullScreen ? null : _okButton;
        Fit();
    }

    /// <summary>Enlarges the chart around its middle.</summary>
    public void SetZoomFactor(double value) => SetZoomFactor(value, new Point(_scroll.Viewport.Width / 2, _scroll.Viewport.Height / 2));

    protected override IInputElement FirstFocus() => _graph;

    protected override void Fit()
    {
        base.Fit();
        if (panel == null)
            return;
        panel.Height = _fullScreen ? Bounds.Height : double.NaN;
        _scroll.VerticalAlignment = isHigh ? VerticalAlignment.Center : VerticalAlignment.Stretch;
        if (_fullScreen)
            (panel.Width, panel.MaxHeight, panel.CornerRadius) = (Bounds.Width, Bounds.Height, default);
        else
            panel.ClearValue(Border.CornerRadiusProperty);
        SizeGraph();
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        if (_fullScreen && !e.KeyModifiers.HasFlag(KeyModifiers.Control)) // with Ctrl, plus and minus enlarge the whole program
            e.Handled = Press(e);
        base.OnKeyDown(e);
    }

    private bool Press(KeyEventArgs e)
    {
        Action? action = e.KeySymbol is "+" or "=" ? () => SetZoomFactor(_zoomFactor + ZOOM_STEP)
            : e.KeySymbol is "-" ? () => SetZoomFactor(_zoomFactor - ZOOM_STEP)
            : e.Key switch
            {
                Key.Left => _scroll.LineLeft,
                Key.Right => _scroll.LineRight,
                Key.Up => _scroll.LineUp,
                Key.Down => _scroll.LineDown,
                _ => null,
            };
        action?.Invoke();
        return action != null;
    }

    private void OnGraphClicked()
    {
        if (_fullScreen && _closeOnFullscreen)
            ClosePopup();
        else
            ToggleFullScreen(false);
    }

    /// <summary>The fingers that enlarge the chart do not move it as well.</summary>
    private void OnPinch(double scale)
    {
        _scroll.PanLocked = true;
        SetZoomFactor((_pinched ??= _zoomFactor) * scale);
    }

    private void OnWheel(object? sender, PointerWheelEventArgs e)
    {
        if (!_fullScreen || e.Delta.Y == 0)
            return;
        e.Handled = true;
        SetZoomFactor(_zoomFactor + ZOOM_STEP * Math.Clamp(e.Delta.Y, -1, 1), e.GetPosition(_scroll)); // a touchpad turns by fractions
    }

    /// <summary>What is seen at a point of the window stays there.</summary>
    private void SetZoomFactor(double value, Point at)
    {
        if (!double.IsFinite(value) || !_fullScreen)
            return;
        var former = _zoomFactor;
        _zoomFactor = Math.Clamp(value, MIN_ZOOM_FACTOR, MAX_ZOOM_FACTOR);
        var offset = (_scroll.Offset + at) * (_zoomFactor / former) - at;
        SizeGraph();
        UpdateLayout();
        _scroll.Offset = offset;
    }

    /// <summary>In a wide window the chart fills it, in a high one it keeps a shape that can be read.</summary>
    private void SizeGraph()
    {
        _graph.zoom = _zoomFactor;
        _graph.Width = _fullScreen ? _scroll.Bounds.Width * _zoomFactor : double.NaN;
        _graph.Height = !_fullScreen ? PanelHeight
            : isHigh ? _scroll.Bounds.Width * _zoomFactor / PORTRAIT_ASPECT
            : _scroll.Bounds.Height * _zoomFactor;
    }
}
