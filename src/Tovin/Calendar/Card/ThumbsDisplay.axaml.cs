using Avalonia.Controls;

namespace Tovin.Calendar;

/// <summary>Two thumbs to say how an event went. A second tap on the chosen one takes it back.</summary>
public partial class ThumbsDisplay : UserControl
{
    private Action<string?>? _onValueChanged;

    public ThumbsDisplay()
    {
        InitializeComponent();
        _thumbUpButton.OnUserChange(isOn => Choose(isOn ? CalendarExtra.THUMB_UP : null));
        _thumbDownButton.OnUserChange(isOn => Choose(isOn ? CalendarExtra.THUMB_DOWN : null));
    }

    /// <summary>"up", "down" or none.</summary>
    public string? thumb { get; private set; }

    public void Init(string? value, Action<string?> onValueChanged, bool locked)
    {
        _onValueChanged = onValueChanged;
        SetThumb(value);
        SetLocked(locked);
    }

    public void SetLocked(bool locked) => IsEnabled = !locked;

    /// <summary>Shows a value without telling anybody.</summary>
    public void SetThumb(string? value)
    {
        thumb = value;
        _thumbUpButton.SetValue(thumb == CalendarExtra.THUMB_UP);
        _thumbDownButton.SetValue(thumb == CalendarExtra.THUMB_DOWN);
    }

    private void Choose(string? value)
    {
        SetThumb(value);
        _onValueChanged?.Invoke(value);
    }
}
