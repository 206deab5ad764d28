/*
 * Creates its icon and label once and leaves them empty until Init fills them.
 */
using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Wellbeing;

/// <summary>An emotion: its icon on a round plate, above its name.</summary>
public sealed class EmotionElem : StackPanel
{
    private readonly ContentControl _icon = new() { Classes = { "plate", "round" }, HorizontalAlignment = HorizontalAlignment.Center };
    private readonly TextBlock _label = new() { Classes = { "Label", "soft" }, HorizontalAlignment = HorizontalAlignment.Center };

    public EmotionElem()
    {
        (Spacing, MinWidth) = (4, 56);
        Children.AddRange([_icon, _label]);
    }

    /// <summary>
    /// May be called again, as it replaces the icon, brushes and text and adds no children.
    /// EmotionListButton passes an empty text for NONE, so that only the icon shows.
    /// </summary>
    public void Init(SpriteLabelAssets.SpriteLabel emotion, string text)
    {
        Look.SetIcon(_icon, emotion.sprite);
        _icon.Foreground = UISkinManager.GetBrush(emotion.color);
        _icon.Background = UISkinManager.GetBrush(emotion.ground);
        _label.Text = text;
    }
}
