using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Guides;

/// <summary>A text that appears letter by letter. It is only uncovered: its size stays, and a screen reader has all of it at once.</summary>
internal sealed class TypedText : TextBlock
{
    public const double CHARS_PER_SECOND = 45;

    private double _typed;

    public bool isTyping => _typed < Text?.Length;

    protected override Type StyleKeyOverride => typeof(TextBlock);

    /// <summary>The text that stands there already is not typed again.</summary>
    public void Begin(string text)
    {
        if (text != Text)
            (Text, _typed, Clip) = (text, 0, new RectangleGeometry());
    }

    public void Complete() => (_typed, Clip) = (double.MaxValue, null);

    public void Type(double seconds)
    {
        _typed += CHARS_PER_SECOND * seconds;
        if (!isTyping)
        {
            Complete();
            return;
        }
        var caret = TextLayout.HitTestTextPosition((int)_typed);
        Point[] uncovered = [default, new(Bounds.Width, 0), new(Bounds.Width, caret.Top), caret.TopLeft, caret.BottomLeft, new(0, caret.Bottom)];
        Clip = new PolylineGeometry(uncovered, true);
    }
}
