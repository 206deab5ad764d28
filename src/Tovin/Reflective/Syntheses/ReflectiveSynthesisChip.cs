using Avalonia.Controls;

namespace Tovin.Reflective;

/// <summary>One topic, request or conclusion.</summary>
public class ReflectiveSynthesisChip : ContentControl
{
    public ReflectiveSynthesisChip(string text)
    {
        Classes.Add("chip");
        Content = text;
    }

    protected override Type StyleKeyOverride => typeof(ContentControl);

    /// <summary>The chips of all entries that say something.</summary>
    public static WrapPanel MakeAll(List<string> entries)
    {
        var chips = new WrapPanel { ItemSpacing = 8, LineSpacing = 8, IsVisible = entries.Count > 0 };
        chips.Children.AddRange(entries.Where(entry => !string.IsNullOrWhiteSpace(entry)).Select(entry => new ReflectiveSynthesisChip(entry)));
        return chips;
    }
}
