using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>An answer on a scale of whole numbers, filled from its middle.</summary>
public class InputQuestion : Slider
{
    public InputQuestion()
    {
        Classes.Add("answer");
        (Minimum, Maximum) = (-2, 2);
        (IsSnapToTickEnabled, TickFrequency) = (true, 1);
        this.OnUserChange(_ => onValueChanged?.Invoke(value));
    }

    /// <summary>Raised by the user and by <see cref="SetValue"/>.</summary>
    public event Action<int>? onValueChanged;

    public int value => (int)Math.Round(Value);

    public int minValue => (int)Math.Round(Minimum);

    public int maxValue => (int)Math.Round(Maximum);

    public float centerValue => (float)(Minimum + Maximum) / 2;

    protected override Type StyleKeyOverride => typeof(Slider);

    public void SetValue(int value)
    {
        UIEventSyncExtensions.SetValue(this, value);
        onValueChanged?.Invoke(this.value);
    }

    public void SetRange(int min, int max) => UIEventSyncExtensions.SetRange(this, min, max);
}
