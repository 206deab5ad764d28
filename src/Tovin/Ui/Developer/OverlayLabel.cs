using System.Globalization;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A small label for developers, at an edge of the panel that it is added to. Clicks go through it.</summary>
public abstract class OverlayLabel : Border
{
    private readonly TextBlock _label = new()
    {
        FontSize = 12,
        TextWrapping = TextWrapping.Wrap,
        Foreground = UISkinManager.GetBrush(SkinColorDefinitions.White_100),
    };

    protected OverlayLabel(HorizontalAlignment side, VerticalAlignment height)
    {
        (HorizontalAlignment, VerticalAlignment) = (side, height);
        Margin = new Thickness(0, 5, 0, 0);
        Padding = new Thickness(6, 2);
        IsHitTestVisible = false;
        Background = UISkinManager.GetBrush(SkinColorDefinitions.Black_070);
        Child = _label;
    }

    public string? text { get => _label.Text; protected set => _label.Text = value; }

    /// <summary>Keeps the text true as long as the label is in the window.</summary>
    protected void Follow(TimeSpan period, Func<string> read) => this.WhileAttached(lifetime =>
    {
        text = read();
        lifetime.Every(period, () => text = read());
    });
}

/// <summary>The build's version.</summary>
public sealed class ShowVersion : OverlayLabel
{
    public ShowVersion() : base(HorizontalAlignment.Right, VerticalAlignment.Top) => text = Version.GetVersion();
}

/// <summary>The window's size in pixels and their density, as they were when the label came.</summary>
public sealed class ShowSize : OverlayLabel
{
    public ShowSize() : base(HorizontalAlignment.Right, VerticalAlignment.Top) => this.WhileAttached(_ =>
    {
        var window = TopLevel.GetTopLevel(this)!;
        var size = PixelSize.FromSize(window.ClientSize, window.RenderScaling);
        text = $"{size.Width}x{size.Height} - DPI {96 * window.RenderScaling}";
    });
}

/// <summary>The bytes of the managed heap, after a full collection at each refresh.</summary>
public sealed class GCMemory : OverlayLabel
{
    public GCMemory() : this(refreshDelay: 1)
    {
    }

    /// <param name="refreshDelay">In seconds.</param>
    public GCMemory(float refreshDelay) : base(HorizontalAlignment.Right, VerticalAlignment.Bottom) =>
        Follow(TimeSpan.FromSeconds(refreshDelay), () => GC.GetTotalMemory(forceFullCollection: true).ToString(CultureInfo.InvariantCulture));
}

/// <summary>The last lines of the log.</summary>
public sealed class LogConsole : OverlayLabel
{
    public LogConsole() : base(HorizontalAlignment.Stretch, VerticalAlignment.Center) =>
        Follow(TimeSpan.FromSeconds(0.5), () => string.Join('\n', AppLog.GetLastLines()));
}

/// <summary>Frames a second. It asks for every frame itself, so it tells what the window can do.</summary>
public sealed class ShowFrameRate : OverlayLabel
{
    public ShowFrameRate() : base(HorizontalAlignment.Left, VerticalAlignment.Top) => this.WhileAttached(lifetime =>
    {
        var frames = 0;
        FrameClock.Start(_ =>
        {
            frames++;
            return !lifetime.hasEnded;
        });
        lifetime.Every(TimeSpan.FromSeconds(1), () => (text, frames) = ($"{frames} fps", 0));
    });
}
