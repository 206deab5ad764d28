using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.TextFormatting;

namespace Tovin.Ui;

/// <summary>A title in large letters, which get smaller before a long word has to break.</summary>
public class TitleText : TextBlock
{
    protected override Type StyleKeyOverride => typeof(TextBlock);

    protected override TextLayout CreateTextLayout(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return base.CreateTextLayout(text);
        var room = GetMaxSizeFromConstraint();
        if (TextTrimming != TextTrimming.None) // a name that somebody typed is cut short instead
            return Write(text, 1, room.Width);
        var widestWord = text.Split(' ').Max(word => Write(word, 1, double.PositiveInfinity).WidthIncludingTrailingWhitespace);
        return Write(text, Math.Min(1, room.Width / widestWord), room.Width);
    }

    private TextLayout Write(string text, double scale, double width) => new(
        text, new Typeface(FontFamily, FontStyle, FontWeight, FontStretch), FontSize * scale, Foreground, TextAlignment,
        MaxLines == 1 ? TextWrapping.NoWrap : TextWrapping, TextTrimming,
        maxWidth: width, lineHeight: LineHeight * scale, letterSpacing: LetterSpacing, maxLines: MaxLines);
}
