using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Reflective;

/// <summary>A card of a few lines that is pressed as a whole, and spoken as one.</summary>
public abstract class ReflectiveCard : Button
{
    private readonly StackPanel _lines = new() { Spacing = 4 };

    protected ReflectiveCard()
    {
        Classes.Add("row");
        (Padding, CornerRadius) = (default, new CornerRadius(20));
        (HorizontalAlignment, HorizontalContentAlignment) = (HorizontalAlignment.Stretch, HorizontalAlignment.Stretch);
        Content = new Border { Classes = { "card" }, Child = _lines };
    }

    protected override Type StyleKeyOverride => typeof(Button);

    protected static string DateOf(DateTime time) => time.InLocalZone().ToString("d", AccessibilityLabels.culture);

    protected void Add(Control part) => _lines.Children.Add(part);

    /// <param name="look">The style classes of the text.</param>
    protected void AddLine(string? text, string look, int maxLines = 0)
    {
        if (string.IsNullOrEmpty(text))
            return;
        var line = new TextBlock { Text = text, TextWrapping = TextWrapping.Wrap, MaxLines = maxLines, TextTrimming = TextTrimming.WordEllipsis };
        line.Classes.AddRange(look.Split(' '));
        Add(line);
        AddSpoken(text);
    }

    protected void AddSpoken(string text) => AutomationProperties.SetName(this, AutomationProperties.GetName(this) is { } said ? $"{said}, {text}" : text);
}
