using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.TextFormatting;

namespace Tovin.Ui;

/// <summary>A title in large letters, which get smaller before a long word has to break.</summary>
public class TitleText : TextBlock
{
    /// <summary>With large text, a title of three lines would take a third of a small window.</summary>
    private const double LongTitleScale = 0.78;

    protected override Type StyleKeyOverride => typeof(TextBlock);

    protected override TextLayout CreateTextLayout(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return base.CreateTextLayout(text);
        var room = GetMaxSizeFromConstraint();
        if (TextTrimming != TextTrimming.None) // a name that somebody typed is cut short instead
            return Write(text, 1, room.Width);
        var widestWord = text.Split(' ').Max(word => Write(word, 1, double.PositiveInfinity).WidthIncludingTrailingWhitespace);
        var scale = Math.Min(1, room.Width / widestWord);
        var layout = Write(text, scale, room.Width);
        var isTooHigh = UITextStyleManager.isLarge && Classes.Contains("Title") && layout.TextLines.Count > 2;
        return isTooHigh ? Write(text, Math.Min(scale, LongTitleScale), room.Width) : layout;
    }

    private TextLayout Write(string text, double scale, double width) => new(
        text, new Typeface(FontFamily, FontStyle, FontWeight, FontStretch), FontSize * scale, Foreground, TextAlignment,
        MaxLines == 1 ? TextWrapping.NoWrap : TextWrapping, TextTrimming,
        maxWidth: width, lineHeight: LineHeight * scale, letterSpacing: LetterSpacing, maxLines: MaxLines);
}
