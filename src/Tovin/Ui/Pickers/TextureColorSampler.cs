using System.Numerics;
using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Input;
using Avalonia.Input.Platform;
using Avalonia.Media;
using Avalonia.Media.Imaging;
using Avalonia.Platform;

namespace Tovin.Ui;

/// <summary>The colour area: hues from left to right, pale below, strong above. The colour under the pointer is picked.</summary>
public class TextureColorSampler : TemplatedControl
{
    private const double RingRadius = 13;
    private const double KeyStep = 0.02;

    // Between these points the colours change so evenly that the picture can be stretched.
    private static readonly PixelSize Grid = new(181, 48);

    private readonly WriteableBitmap _picture = new(Grid, new Avalonia.Vector(96, 96), PixelFormat.Rgba8888, AlphaFormat.Opaque);
    private readonly int[] _pixels = new int[Grid.Width * Grid.Height];

    static TextureColorSampler() => FocusableProperty.OverrideDefaultValue<TextureColorSampler>(true);

    /// <summary>Told of the colour at every new place of the pointer, as it is without <see cref="patch"/>.</summary>
    public event Action<Vector3>? OnPicked;

    /// <summary>How soft and bright the colours are shown.</summary>
    public ColorPatch patch
    {
        get;
        set
        {
            field = value;
            Paint();
        }
    }

    /// <summary>Where the ring stands: 0 to 1 from the left and from below.</summary>
    public Point pointer { get; private set; }

    /// <summary>What the ring holds.</summary>
    public Color selectedColor
    {
        get;
        set
        {
            field = value;
            InvalidateVisual();
        }
    }

    /// <summary>Moves the ring to a colour, as near as there is one, and tells nobody.</summary>
    public void PointAt(Vector3 color)
    {
        var hsv = ColorPatch.ToColor(color).ToHsv();
        PointAt(new Point(hsv.H / 360, hsv.S));
    }

    public void PointAt(Point place)
    {
        pointer = new Point(Math.Clamp(place.X, 0, 1), Math.Clamp(place.Y, 0, 1));
        InvalidateVisual();
    }

    /// <summary>Puts the picked colour on the clipboard as "#RRGGBBAA".</summary>
    public Task CopyLastToClipboard() =>
        TopLevel.GetTopLevel(this)?.Clipboard?.SetTextAsync($"#{selectedColor.R:X2}{selectedColor.G:X2}{selectedColor.B:X2}{selectedColor.A:X2}") ?? Task.CompletedTask;

    public override void Render(DrawingContext context)
    {
        var area = new Rect(Bounds.Size);
        using (context.PushClip(new RoundedRect(area, CornerRadius.TopLeft)))
            context.DrawImage(_picture, area);
        var room = area.Deflate(RingRadius + 2); // the ring stays whole at the edges
        var center = new Point(
            Math.Clamp(pointer.X * area.Width, room.Left, room.Right),
            Math.Clamp((1 - pointer.Y) * area.Height, room.Top, room.Bottom));
        context.DrawEllipse(new SolidColorBrush(selectedColor), new Pen(UISkinManager.GetBrush(selectedColor.Ink()), 3), center, RingRadius, RingRadius);
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    protected override void OnPointerPressed(PointerPressedEventArgs e)
    {
        base.OnPointerPressed(e);
        if (e.TryTake())
            Pick(e);
    }

    protected override void OnPointerMoved(PointerEventArgs e)
    {
        base.OnPointerMoved(e);
        if (e.Pointer.Captured == this)
            Pick(e);
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        Avalonia.Vector? step = e.Key switch
        {
            Key.Left => new(-KeyStep, 0),
            Key.Right => new(KeyStep, 0),
            Key.Up => new(0, KeyStep),
            Key.Down => new(0, -KeyStep),
            Key.PageUp => new(0, 10 * KeyStep),
            Key.PageDown => new(0, -10 * KeyStep),
            _ => null,
        };
        if (step == null)
            return;
        Pick(pointer + step.Value);
        e.Handled = true;
    }

    private void Pick(PointerEventArgs e)
    {
        var place = e.GetPosition(this);
        Pick(new Point(place.X / Bounds.Width, 1 - place.Y / Bounds.Height));
    }

    private void Pick(Point place)
    {
        PointAt(place);
        OnPicked?.Invoke(GetColor(pointer.X, pointer.Y));
    }

    private void Paint()
    {
        for (var y = 0; y < Grid.Height; y++)
        {
            for (var x = 0; x < Grid.Width; x++)
            {
                var color = ColorPatch.ToColor(patch.Apply(GetColor(x / (Grid.Width - 1.0), 1 - y / (Grid.Height - 1.0))));
                _pixels[y * Grid.Width + x] = color.R | color.G << 8 | color.B << 16 | 0xFF << 24;
            }
        }
        using (var buffer = _picture.Lock())
        {
            for (var y = 0; y < Grid.Height; y++)
                Marshal.Copy(_pixels, y * Grid.Width, buffer.Address + y * buffer.RowBytes, Grid.Width);
        }
        InvalidateVisual();
    }

    private static Vector3 GetColor(double hue, double saturation)
    {
        return new Vector3(Channel(0), Channel(2 / 3.0), Channel(1 / 3.0));

        float Channel(double offset)
        {
            var share = Math.Clamp(Math.Abs((hue + offset) % 1 * 6 - 3) - 1, 0, 1);
            share = (share + share * share * (3 - 2 * share)) / 2; // rounded off, so that yellow, cyan and pink are no bright stripes
            return (float)(1 - saturation * (1 - share));
        }
    }

    /// <summary>A slider to a screen reader: something that the arrow keys change.</summary>
    private sealed class Peer(Control owner) : ControlAutomationPeer(owner)
    {
        protected override AutomationControlType GetAutomationControlTypeCore() => AutomationControlType.Slider;
    }
}
