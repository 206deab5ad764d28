/*
 * Draws a tag as a filled circle in an outline; the constructor fixes the shape, and Init takes
 * both colours from the tag.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media.Immutable;

namespace Tovin.Calendar;

/// <summary>A tag as a dot.</summary>
public class TagBulletView : Border
{
    private const double Diameter = 10;
    private const double Ring = 1.5;
    private const double DarkBelow = 0.5;

    public TagBulletView()
    {
        // 10 + 2 * 1.5 gives 13 each way, and the radius of 6.5 makes that square round.
        Width = Height = Diameter + 2 * Ring;
        CornerRadius = new CornerRadius(Width / 2);
        BorderThickness = new Thickness(Ring);
    }

    public void Init(UserTags.Tag tag)
    {
        Background = new ImmutableSolidColorBrush(tag.color);
        BorderBrush = UISkinManager.GetBrush(tag.color.Ink(DarkBelow));
    }
}
