using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>What controls that are dragged or turned have in common.</summary>
internal static class PointerInput
{
    /// <summary>Takes a press of the main button for the control alone; the page around it must not scroll instead.</summary>
    public static bool TryTake(this PointerPressedEventArgs e)
    {
        if (!e.Properties.IsLeftButtonPressed)
            return false;
        e.PreventGestureRecognition();
        return e.Handled = true;
    }
}

/// <summary>Counts the steps of the mouse wheel. Touchpads send small parts of them.</summary>
internal struct WheelSteps
{
    private double _turned;

    /// <summary>The whole steps that are full now, those upwards above 0.</summary>
    public int Add(PointerWheelEventArgs e)
    {
        _turned += e.Delta.Y;
        var steps = (int)_turned;
        _turned -= steps;
        return steps;
    }
}
