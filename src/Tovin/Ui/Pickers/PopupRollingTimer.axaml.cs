using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>A time on up to three wheels. Every change is told at once; leaving without "Valider" gives the first time back.</summary>
public partial class PopupRollingTimer : Popup
{
    private const float LastSecond = 86399;

    private Action<float>? _onTimerChangedAction;
    private float _initialTime;
    private float _minTime;
    private float _maxTime = LastSecond;

    public PopupRollingTimer()
    {
        InitializeComponent();
        foreach (var wheel in new[] { _hours, _minutes, _seconds })
            wheel.OnUserChange(_ => TriggerEvent());
        _validButton.Click += (_, _) => ClosePopup();
    }

    /// <summary>The time in seconds that the wheels start on.</summary>
    public void InitTimer(float time)
    {
        _initialTime = Math.Clamp(time, 0, LastSecond);
        ForEachWheel(_initialTime, (wheel, value) => wheel.Show(value));
    }

    /// <summary>The first and last time that can be chosen. Hours beyond the last are not offered.</summary>
    public void SetRange(float minTime, float maxTime)
    {
        (_minTime, _maxTime) = (minTime, maxTime);
        _hours.Maximum = Math.Clamp(MathF.Ceiling(maxTime / 3600), 0, 23);
    }

    public void SetOnTimerChanged(Action<float>? callback) => _onTimerChangedAction = callback;

    /// <summary>A hidden wheel keeps its part of the time.</summary>
    public void ShowSeconds(bool show) => _secondPart.IsVisible = show;

    /// <inheritdoc cref="ShowSeconds"/>
    public void ShowHours(bool show) => _hourPart.IsVisible = show;

    /// <summary>Without a title of its own the popup keeps the general one.</summary>
    public override void SetTitle(string? title)
    {
        if (!string.IsNullOrEmpty(title))
            base.SetTitle(title);
    }

    protected override IInputElement FirstFocus() => _hourPart.IsVisible ? _hours : _minutes;

    protected override void OnBackgroundClicked()
    {
        CancelToInitial();
        base.OnBackgroundClicked();
    }

    protected override void OnCloseClicked()
    {
        CancelToInitial();
        base.OnCloseClicked();
    }

    protected override void OnClosed()
    {
        _onTimerChangedAction = null; // a wheel may still be spinning
    }

    private void CancelToInitial() => _onTimerChangedAction?.Invoke(_initialTime);

    private void TriggerEvent()
    {
        var chosen = (float)(_hours.Value * 3600 + _minutes.Value * 60 + _seconds.Value);
        var allowed = Math.Max(_minTime, Math.Min(chosen, _maxTime));
        if (allowed != chosen)
        {
            ForEachWheel(allowed, (wheel, value) => wheel.SetValue(value)); // they glide back
            AccessibilityManager.Announce(L.Get(allowed < chosen ? "Accessibility_TimeAtMost" : "Accessibility_TimeAtLeast"), nameof(PopupRollingTimer));
        }
        _onTimerChangedAction?.Invoke(allowed);
    }

    private void ForEachWheel(float time, Action<RollingWheel, int> set)
    {
        var seconds = (int)time;
        set(_hours, seconds / 3600);
        set(_minutes, seconds / 60 % 60);
        set(_seconds, seconds % 60);
    }
}
