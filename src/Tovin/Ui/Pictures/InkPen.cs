using Avalonia;
using Avalonia.Media;
using Avalonia.Media.TextFormatting;
using FluentIcons.Avalonia;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>
/// Writes short texts and signs for controls that draw themselves, on pages that hold hundreds of them. Laying out a text takes
/// far longer than drawing it, so each word is laid out once and kept, and the lines are put together from words.
/// </summary>
internal readonly struct InkPen(DrawingContext context, FontFamily font, IBrush ink)
{
    private const double LineRatio = 1.3;
    private const double SpaceRatio = 0.26;
    private const int MostKept = 5000;

    /// <summary>From here on there are scripts that are not put together word by word from the left.</summary>
    private const char FirstOtherScript = '\u0590';

    private static readonly Dictionary<Key, TextLayout> _texts = [];
    private static readonly Dictionary<(Symbol, IconVariant), Sign> _signs = [];

    public DrawingContext context { get; } = context;

    public static double GetLineHeight(double size) => Math.Round(size * LineRatio);

    public InkPen With(IBrush other) => new(context, font, other);

    /// <summary>A text in one piece.</summary>
    public TextLayout Lay(string text, double size, bool isStrong = false, double width = double.PositiveInfinity, int lines = 1) =>
        Lay(new Key(text, font, UITextStyleManager.GetWeight(isStrong ? "Weight_Strong" : "Weight_Normal"), size, ink, width, lines));

    /// <summary>
    /// Writes a text from its upper left corner on and answers where it ends: at the right of its last line, and below it.
    /// What is too long for the width goes on in the next line and ends with dots in the last one.
    /// </summary>
    public Point Write(string text, Point at, double size, bool isStrong = false, double width = double.PositiveInfinity, int lines = 1)
    {
        if (text.Any(letter => letter is >= FirstOtherScript and not (>= '\u2000' and < '\u2100')))
        {
            var whole = Lay(text, size, isStrong, Math.Max(0, width), lines);
            whole.Draw(context, at);
            return at + new Vector(whole.Width, whole.Height);
        }
        var pen = this;
        var flow = new TextFlow(width, lines, size * SpaceRatio, word => pen.Lay(word, size, isStrong).Width);
        foreach (var (word, line, x) in flow.Break(text))
            Lay(word, size, isStrong).Draw(context, at + new Vector(x, line * GetLineHeight(size)));
        return at + new Vector(flow.end, flow.lineCount * GetLineHeight(size));
    }

    public void Draw(Symbol symbol, Point at, double size, IconVariant variant = IconVariant.Regular)
    {
        if (!_signs.TryGetValue((symbol, variant), out var sign))
            _signs[(symbol, variant)] = sign = new Sign { Symbol = symbol, IconVariant = variant };
        Lay(new Key(sign.text, sign.font, FontWeight.Normal, size, ink, double.PositiveInfinity, 0)).Draw(context, at);
    }

    private static TextLayout Lay(Key key)
    {
        if (_texts.TryGetValue(key, out var known))
            return known;
        if (_texts.Count >= MostKept)
            _texts.Clear();
        return _texts[key] = new TextLayout(
            key.Text, new Typeface(key.Font, weight: key.Weight), key.Size, key.Ink,
            textWrapping: key.Lines > 1 ? TextWrapping.Wrap : TextWrapping.NoWrap,
            textTrimming: TextTrimming.CharacterEllipsis,
            maxWidth: key.Width,
            lineHeight: key.Lines > 0 ? GetLineHeight(key.Size) : double.NaN,
            maxLines: key.Lines);
    }

    private readonly record struct Key(string Text, FontFamily Font, FontWeight Weight, double Size, IBrush Ink, double Width, int Lines);

    /// <summary>Knows which letter of which font a sign is.</summary>
    private sealed class Sign : SymbolImage
    {
        public string text => IconText;

        public FontFamily font => IconFont.FontFamily;
    }
}
