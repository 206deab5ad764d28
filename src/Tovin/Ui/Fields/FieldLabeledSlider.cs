using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>A number, set with a slider and written beside the caption.</summary>
public class FieldLabeledSlider : Field
{
    public static readonly StyledProperty<string?> ValueTextProperty = AvaloniaProperty.Register<FieldLabeledSlider, string?>(nameof(ValueText));

    /// <summary>The slider passes many values on its way; only the one it stops at counts.</summary>
    private static readonly TimeSpan Delay = TimeSpan.FromSeconds(0.1);

    private readonly Slider _slider = new();
    private ITimer? _telling;
    private float _currentStep;
    private string _textFormat = "F2";

    public FieldLabeledSlider()
    {
        Content = _slider;
        _slider.OnUserChange(_ => OnSliderChanged());
        AccessibleElement.Ensure(_slider).valueGetter = () => _currentStep > 0 || Unit != null ? ValueText : null; // else the slider's own number is read out
        ShowValue();
    }

    public interface IValueChanged
    {
        void OnValueChanged(FieldLabeledSlider field, float value);
    }

    public interface IValueChangedInt
    {
        void OnValueChanged(FieldLabeledSlider field, int value);
    }

    public InterfaceDelegate<IValueChanged> ValueChanged { get; } = new();

    /// <summary>Listeners to whole numbers; a slider with steps does not call them.</summary>
    public InterfaceDelegate<IValueChangedInt> ValueChangedInt { get; } = new();

    /// <summary>The position of the slider, counted in steps where it has steps.</summary>
    public float Value { get; private set; }

    /// <summary>Written after the value.</summary>
    public string? Unit
    {
        get;
        set
        {
            field = value;
            ShowValue();
        }
    }

    /// <summary>The text that stands for 0, such as "none".</summary>
    public string? ZeroTextId { get; set; }

    public string? ValueText => GetValue(ValueTextProperty);

    protected override Control Target => _slider;

    protected override Type StyleKeyOverride => typeof(FieldLabeledSlider);

    /// <summary>Steps of a size greater than 0 make the field hold whole steps, written with the format.</summary>
    public void InitSlider(float min, float max, float step, string? textFormat)
    {
        _currentStep = step;
        if (step > 0)
            _textFormat = string.IsNullOrEmpty(textFormat) ? "F2" : textFormat;
        var size = step > 0 ? step : 1;
        _slider.IsSnapToTickEnabled = step > 0;
        _slider.TickFrequency = 1;
        _slider.SetRange(min / size, max / size);
        SetPosition((float)_slider.Value);
    }

    /// <summary>Shows a value without telling the listeners.</summary>
    public void SetValue(float value) => SetPosition(_currentStep > 0 ? value / _currentStep : value);

    /// <summary>Shows a position of the slider, counted in steps where it has steps, without telling the listeners.</summary>
    public void SetValue(int value) => SetPosition(value);

    public void SetLabel(string text) => Header = text;

    public override void ResetField() => SetValue(0);

    public override void OnLanguageChanged()
    {
        base.OnLanguageChanged();
        ShowValue();
    }

    private void SetPosition(float position)
    {
        _slider.SetValue(position);
        Value = position;
        ShowValue();
    }

    private void OnSliderChanged()
    {
        Value = (float)_slider.Value;
        ShowValue();
        _telling?.Dispose();
        _telling = UiTimer.Once(Delay, TellListeners);
    }

    private void TellListeners()
    {
        foreach (var listener in ValueChanged)
            listener.OnValueChanged(this, _currentStep > 0 ? _currentStep * Value : Value);
        if (_currentStep > 0)
            return;
        foreach (var listener in ValueChangedInt)
            listener.OnValueChanged(this, (int)Value);
    }

    private void ShowValue()
    {
        var number = _currentStep > 0 ? (_currentStep * Value).ToString(_textFormat, AccessibilityLabels.culture) : $"{(int)Value}";
        if (Value == 0 && ZeroTextId != null)
            number = L.Get(ZeroTextId);
        SetValue(ValueTextProperty, string.IsNullOrEmpty(Unit) ? number : $"{number}\u00a0{Unit}");
        AccessibleElement.Ensure(_slider).SetNodeProperties();
    }
}
