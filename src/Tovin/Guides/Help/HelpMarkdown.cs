using System.Text.RegularExpressions;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Documents;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Guides;

/// <summary>The little markdown of the articles: bold words, numbered steps and bullets. All else is shown letter by letter.</summary>
public static partial class HelpMarkdown
{
    /// <summary>How far the text of a step stands in, in letter heights.</summary>
    private const double Indent = 1.4;

    /// <summary>One label a line, so that a long step goes on under its own beginning.</summary>
    /// <param name="lead">Stands in bold before the first line.</param>
    public static StackPanel ToRichText(string markdown, string? lead = null)
    {
        var lines = new StackPanel { Spacing = 8 };
        lines.Children.AddRange(markdown.Split('\n').Select(line => line.TrimEnd()).SkipWhile(line => line == "").Select(ToLine));
        if (lead == null)
            return lines;
        if (lines.Children is [TextBlock first, ..])
            first.Inlines!.Insert(0, Strong(lead + " "));
        else
            lines.Children.Insert(0, Inline($"**{lead}**"));
        return lines;
    }

    /// <summary>A label in which what stood between pairs of asterisks is bold.</summary>
    public static TextBlock Inline(string text)
    {
        var label = new TextBlock { Classes = { "Text" }, TextWrapping = TextWrapping.Wrap, Inlines = [] };
        foreach (var (index, piece) in Bold().Split(text).Index().Where(piece => piece.Item != ""))
            label.Inlines.Add(index % 2 == 0 ? new Run(piece) : Strong(piece));
        return label;
    }

    private static Run Strong(string text) => new(text) { FontWeight = FontWeight.SemiBold };

    private static Control ToLine(string line) =>
        Numbered().Match(line) is { Success: true } step ? Hang($"**{step.Groups[1].Value}.**", step.Groups[2].Value)
        : Bullet().Match(line) is { Success: true } point ? Hang("•", point.Groups[1].Value)
        : Inline(line);

    private static DockPanel Hang(string mark, string text)
    {
        var marker = Inline(mark);
        marker.Bind(Layoutable.MinWidthProperty, marker.GetObservable(TextBlock.FontSizeProperty, size => size * Indent));
        return new DockPanel { HorizontalSpacing = 2, Children = { marker, Inline(text) } };
    }

    [GeneratedRegex(@"\*\*(.+?)\*\*")]
    private static partial Regex Bold();

    [GeneratedRegex(@"^\s*(\d+)[.)]\s+(.*)$")]
    private static partial Regex Numbered();

    [GeneratedRegex(@"^\s*[-*]\s+(.*)$")]
    private static partial Regex Bullet();
}
