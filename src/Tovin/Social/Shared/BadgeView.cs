/*
 * Draws a label on a coloured ground, with ink chosen for contrast, and repaints on attachment and
 * on skin changes while attached.
 */
using Avalonia.Controls;
using Avalonia.Media.Immutable;

namespace Tovin.Social;

/// <summary>One badge beside a name, readable in every skin.</summary>
public class BadgeView : ContentControl
{
    private readonly RoleBadge.Badge _badge;

    public BadgeView(RoleBadge.Badge badge)
    {
        _badge = badge;
        Content = badge.Label;
        Classes.Add("badge");
        Paint();
        this.WhileAttached(lifetime =>
        {
            // Skin changes are not heard while detached, so the colours may be out of date by now.
            Paint();
            UISkinManager.onSkinChanged.Listen(lifetime, Paint);
        });
    }

    protected override Type StyleKeyOverride => typeof(ContentControl);

    private void Paint()
    {
        var skin = UISkinManager.currentModel;
        // A colour of the badge's own wins; a null one falls back to the skin's.
        var ground = _badge.Color?.UserFill(skin.isDark) ?? skin.GetColor(_badge.Skin);
        Background = new ImmutableSolidColorBrush(ground);
        Foreground = new ImmutableSolidColorBrush(RoleBadge.InkOn(ground));
    }
}
