using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using FluentIcons.Avalonia;
using FluentIcons.Common;
using static Tovin.Ui.SpriteLabelAssets;

namespace Tovin.Social;

/// <summary>One word on how another person is, after its icon: an emotion, or whether they are open to talk.</summary>
public class MoodView : DockPanel
{
    private MoodView(SpriteLabel entry, string text, bool isTalk)
    {
        this.text = text;
        var color = UISkinManager.GetBrush(entry.color);
        Children.Add(new SymbolIcon
        {
            Symbol = entry.sprite,
            IconVariant = isTalk ? IconVariant.Filled : IconVariant.Regular,
            FontSize = 20,
            Foreground = color,
            Margin = new Thickness(0, 0, 4, 0),
            VerticalAlignment = VerticalAlignment.Center,
        });
        var label = new TextBlock { Text = text, Classes = { "Label", "soft" }, TextWrapping = Avalonia.Media.TextWrapping.Wrap };
        if (isTalk)
            label.Foreground = color;
        Children.Add(label);
    }

    public string text { get; }

    /// <summary>None for somebody who does not say, and for a value that this program does not know.</summary>
    public static MoodView? OfTalk(string? canTalk, Func<SpriteLabel, string> word) =>
        canTalk != NONE && availabilities.GetSpriteLabelFromName(canTalk) is { } entry ? new MoodView(entry, word(entry), true) : null;

    /// <summary>One for each emotion that this program knows.</summary>
    public static IEnumerable<MoodView> OfEmotions(IEnumerable<string> names) => names.Where(name => name != NONE)
        .Select(emotions.GetSpriteLabelFromName).OfType<SpriteLabel>().Select(entry => new MoodView(entry, L.Get(entry.label), false));
}
