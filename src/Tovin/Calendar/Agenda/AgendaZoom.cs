using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>
/// How large the agenda's pages are drawn. Each period has a zoom of its own, which is remembered. It changes with two fingers,
/// with Ctrl and the mouse wheel or the arrow keys, and with plus and minus of the number pad.
/// </summary>
public sealed class AgendaZoom
{
    public const float MIN_ZOOM = 1;
    public const float MAX_ZOOM = 2.5f;
    public const float ZOOM_STEP = 0.25f;

    private const string PREF_ZOOM_PREFIX = "agenda_zoom_";

    /// <summary>Days and weeks once shared one zoom.</summary>
    private const string PREF_ZOOM_LEGACY = "agenda_hour_zoom";

    private static readonly TimeSpan KEY_REPEAT_DELAY = TimeSpan.FromSeconds(0.3);
    private static readonly TimeSpan KEY_REPEAT_INTERVAL = TimeSpan.FromSeconds(0.15);

    private readonly Control _screen;
    private readonly AgendaContainer[] _pages;
    private readonly EnumArray<Period, float> _zoomByPeriod = new();
    private Period _period;
    private float _pinchStartZoom;
    private float _exactZoom;
    private DateTime? _keyRepeatAt;

    public AgendaZoom(Control screen, params AgendaContainer[] pages)
    {
        (_screen, _pages) = (screen, pages);
        foreach (var period in Enum.GetValues<Period>())
        {
            var former = AgendaContainer.IsHourly(period) ? PlayerPrefs.GetFloat(PREF_ZOOM_LEGACY, MIN_ZOOM) : MIN_ZOOM;
            _zoomByPeriod[period] = QuantiseZoom(PlayerPrefs.GetFloat(PREF_ZOOM_PREFIX + period, former));
        }
        screen.GestureRecognizers.Add(new PinchGestureRecognizer());
        screen.Pinch += (_, e) => OnPinch(e);
        screen.PinchEnded += (_, _) => SetPanLocked(false);
        screen.PointerTouchPadGestureMagnify += (_, e) => SetZoom(_exactZoom * (1 + (float)e.Delta.Y));
        screen.AddHandler(InputElement.PointerWheelChangedEvent, OnWheel, RoutingStrategies.Tunnel);
        screen.WhileAttached(ListenToKeys);
        ShowPeriod(default);
    }

    /// <summary>While two fingers zoom, nothing is tapped and no page is turned.</summary>
    public bool isPinching { get; private set; }

    public float currentZoom => _zoomByPeriod[_period];

    /// <summary>The zoom as it is shown: in whole steps between the limits.</summary>
    public static float QuantiseZoom(float raw) => Math.Clamp(MathF.Round(raw / ZOOM_STEP) * ZOOM_STEP, MIN_ZOOM, MAX_ZOOM);

    /// <summary>Gives the pages the zoom of the period that they are about to show.</summary>
    public void ShowPeriod(Period period)
    {
        _period = period;
        _exactZoom = currentZoom;
        PushZoomToPages();
    }

    public void SetZoom(float raw)
    {
        if (!float.IsFinite(raw))
            return;
        _exactZoom = Math.Clamp(raw, MIN_ZOOM, MAX_ZOOM);
        var zoom = QuantiseZoom(raw);
        if (zoom == currentZoom)
            return;
        _zoomByPeriod[_period] = zoom;
        PushZoomToPages();
        PlayerPrefs.SetFloat(PREF_ZOOM_PREFIX + _period, zoom);
        PlayerPrefsExt.SetDirty();
    }

    private void PushZoomToPages()
    {
        foreach (var page in _pages)
        {
            if (AgendaContainer.IsHourly(_period))
                page.SetHourZoom(currentZoom);
            else
                page.SetGridZoom(currentZoom);
        }
    }

    private void SetPanLocked(bool locked)
    {
        isPinching = locked;
        foreach (var page in _pages)
            page.SetPanLocked(locked);
    }

    private void OnPinch(PinchEventArgs e)
    {
        if (!isPinching)
            _pinchStartZoom = currentZoom;
        SetPanLocked(true);
        SetZoom(_pinchStartZoom * (float)e.Scale);
    }

    private void OnWheel(object? sender, PointerWheelEventArgs e)
    {
        if (!e.KeyModifiers.HasFlag(KeyModifiers.Control) || e.Delta.Y == 0)
            return;
        e.Handled = true;
        SetZoom(currentZoom + Math.Sign(e.Delta.Y) * ZOOM_STEP);
    }

    /// <summary>The keys work wherever the keyboard is, as long as the screen is the one in use.</summary>
    private void ListenToKeys(Lifetime lifetime)
    {
        var window = TopLevel.GetTopLevel(_screen)!;
        lifetime.Keep(window.AddDisposableHandler(InputElement.KeyDownEvent, OnKeyDown, RoutingStrategies.Tunnel));
        lifetime.Keep(window.AddDisposableHandler(InputElement.KeyUpEvent, OnKeyUp, RoutingStrategies.Tunnel));
    }

    private void OnKeyDown(object? sender, KeyEventArgs e)
    {
        var direction = (e.Key, e.KeyModifiers) switch
        {
            (Key.Add, KeyModifiers.None) or (Key.Up, KeyModifiers.Control) => 1,
            (Key.Subtract, KeyModifiers.None) or (Key.Down, KeyModifiers.Control) => -1,
            _ => 0,
        };
        if (direction == 0 || !_screen.IsEffectivelyVisible || AppManager.instance?.popupManager.topPopup != null)
            return;
        e.Handled = true;
        var now = Clock.UtcNow;
        if (now < _keyRepeatAt)
            return;
        _keyRepeatAt = now + (_keyRepeatAt == null ? KEY_REPEAT_DELAY : KEY_REPEAT_INTERVAL);
        SetZoom(currentZoom + direction * ZOOM_STEP);
    }

    private void OnKeyUp(object? sender, KeyEventArgs e) => _keyRepeatAt = null;
}
