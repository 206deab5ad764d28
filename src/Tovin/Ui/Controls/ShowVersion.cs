using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>The build's version in the upper right corner of the panel that it is added to. Clicks go through it.</summary>
public class ShowVersion : Border
{
    public ShowVersion()
    {
        HorizontalAlignment = HorizontalAlignment.Right;
        VerticalAlignment = VerticalAlignment.Top;
        Margin = new Thickness(0, 5, 0, 0);
        Padding = new Thickness(6, 2);
        MinWidth = 150;
        MinHeight = 20;
        IsHitTestVisible = false;
        Background = UISkinManager.GetBrush(SkinColorDefinitions.Black_070);
        Child = new TextBlock
        {
            Text = Version.GetVersion(),
            FontSize = 12,
            TextAlignment = TextAlignment.Center,
            Foreground = UISkinManager.GetBrush(SkinColorDefinitions.White_100),
        };
    }
}
