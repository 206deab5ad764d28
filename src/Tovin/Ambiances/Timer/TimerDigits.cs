using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Ambiances;

/// <summary>Hours, minutes and seconds. The font's digits differ in width, so each has a cell, and the line stands still while it counts.</summary>
public sealed class TimerDigits : StackPanel
{
    public TimerDigits()
    {
        Orientation = Orientation.Horizontal;
        foreach (var sign in text)
        {
            var cell = new TextBlock { Classes = { "Number" }, TextAlignment = TextAlignment.Center, ClipToBounds = false };
            AutomationProperties.SetAccessibilityView(cell, AccessibilityView.Raw); // the dial says the time
            cell.PropertyChanged += (_, change) =>
            {
                if (change.Property == TextBlock.FontSizeProperty)
                    cell.Width = cell.FontSize * (sign == ':' ? 0.36 : 0.65);
            };
            Children.Add(cell);
        }
    }

    public string text { get; private set; } = "00:00:00";

    public void Show(double seconds)
    {
        text = FieldLabeledTime.ConvertTimeInSecond((float)Math.Ceiling(seconds), showSeconds: true);
        foreach (var (cell, sign) in Children.Cast<TextBlock>().Zip(text))
            cell.Text = $"{sign}";
    }
}
