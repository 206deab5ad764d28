using Avalonia.Controls;
using FluentIcons.Common;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A time of day or a duration, changed on the wheels of its picker.</summary>
public class FieldLabeledTime : Field
{
    private readonly Button _openButton = new() { Classes = { "field" } };
    private PopupRollingTimer? _timer;
    private float _minTimeInSecond;
    private float _maxTimeInSecond = 86399;
    private bool _showSeconds;
    private bool _showHours = true;
    private string? _pickerTitle;

    public FieldLabeledTime()
    {
        Content = _openButton;
        Look.SetIcon(_openButton, Symbol.Clock);
        _openButton.Click += (_, _) => OpenPicker();
        OpenOnDigit(_openButton);
        var element = AccessibleElement.Ensure(_openButton);
        element.labelKey = "Accessibility_Field_Time";
        element.valueGetter = () => _showSeconds // a time of day has none: midnight is "0 h", not "0 s"
            ? AccessibilityLabels.SpokenDuration(timeInSecond)
            : AccessibilityLabels.SpokenTime(DateTime.MinValue.AddSeconds(timeInSecond));
        ShowTime();
    }

    /// <summary>A wheel of the picker has turned: the time in seconds, with every step.</summary>
    public event Action<float>? onTimeChanged;

    /// <summary>The user has left the picker with another time, in seconds.</summary>
    public event Action<float>? onTimeChosen;

    public float timeInSecond { get; private set; }

    public override string? words => ConvertTimeInSecond(timeInSecond, _showSeconds);

    protected override Control Target => _openButton;

    /// <summary>Hours and minutes, with seconds where they count; the hours go on after 24.</summary>
    public static string ConvertTimeInSecond(float seconds, bool showSeconds)
    {
        var whole = (int)seconds;
        var text = $"{whole / 3600:00}:{whole / 60 % 60:00}";
        return showSeconds ? $"{text}:{whole % 60:00}" : text;
    }

    public void InitTime(float seconds, bool showSeconds, bool showHours)
    {
        (_showSeconds, _showHours) = (showSeconds, showHours);
        SetTime(seconds);
    }

    /// <summary>Shows a time without telling the owner.</summary>
    public void SetTime(float seconds)
    {
        timeInSecond = seconds;
        ShowTime();
    }

    /// <summary>The first and last time that can be chosen; the time shown moves into the range.</summary>
    public void SetRange(float min, float max)
    {
        (_minTimeInSecond, _maxTimeInSecond) = (min, max);
        SetTime(Math.Max(min, Math.Min(timeInSecond, max)));
    }

    public void SetInteractable(bool interactable) => Locked = !interactable;

    public void SetColor(SkinColorDefinitions color) => _openButton.Foreground = UISkinManager.GetBrush(color);

    /// <summary>The spoken name of a field without a caption.</summary>
    public void SetAccessibleLabel(string key) => AccessibleElement.Ensure(_openButton).labelKey = key;

    /// <summary>The title of the picker; without one it is the caption.</summary>
    public void SetPickerTitle(string key) => _pickerTitle = key;

    /// <summary>Closes the picker.</summary>
    public override void ResetField() => _timer?.ClosePopup();

    private void OpenPicker()
    {
        var former = timeInSecond;
        _timer = Shell.current!.popups.OpenPopup<PopupRollingTimer>();
        _timer.onClosed += () =>
        {
            if (timeInSecond != former)
                onTimeChosen?.Invoke(timeInSecond);
        };
        _timer.InitTimer(timeInSecond);
        _timer.SetRange(_minTimeInSecond, _maxTimeInSecond);
        _timer.SetOnTimerChanged(OnTimerChanged);
        _timer.ShowSeconds(_showSeconds);
        _timer.ShowHours(_showHours);
        if ((AccessibilityLabels.Localize(_pickerTitle) ?? Header as string)?.TrimEnd(' ', '\u00a0', ':') is { Length: > 0 } title)
            _timer.SetTitle(title);
    }

    private void OnTimerChanged(float seconds)
    {
        SetTime(seconds);
        onTimeChanged?.Invoke(seconds);
    }

    private void ShowTime()
    {
        _openButton.Content = ConvertTimeInSecond(timeInSecond, _showSeconds);
        AccessibleElement.Ensure(_openButton).SetNodeProperties();
    }
}
