using System.Numerics;
using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.Imaging;

namespace Tovin.Wellbeing;

/// <summary>Shows a scene over its whole width, and lets it run. Decoration: screen readers pass over it.</summary>
public sealed class GardenView : Control
{
    private const double DissolveSeconds = 0.6;

    private ScenePainter? _painter;
    private RenderTargetBitmap? _before;
    private double _beforeOpacity;
    private bool _hasFrames;

    public GardenView()
    {
        ClipToBounds = true;
        IsHitTestVisible = false;
        RenderOptions.SetBitmapInterpolationMode(this, BitmapInterpolationMode.LowQuality);
    }

    public SceneWorld? world
    {
        get;
        set
        {
            field = value;
            field?.Step(0);
            Repaint();
        }
    }

    /// <summary>The height in the scene that stands in the middle. None: the horizon, or lower where the path would be cut off.</summary>
    public float? focus { get; init; }

    /// <summary>While it is false no frame is asked for.</summary>
    public bool isRunning
    {
        get;
        set
        {
            field = value;
            if (!value || _hasFrames)
                return;
            _hasFrames = true;
            FrameClock.Start(OnFrame);
        }
    }

    private double scaling => TopLevel.GetTopLevel(this)?.RenderScaling ?? 1;

    /// <summary>Changes the scene while the picture of before dissolves, so that nothing comes or goes at a stroke.</summary>
    public async Task ChangeAsync(Action change)
    {
        using var before = TakePicture();
        change();
        world?.Step(0);
        Repaint();
        if (before == null)
            return;
        _before = before;
        await Tween.RunAsync(this, DissolveSeconds, new SineEaseInOut(), t =>
        {
            if (_before == before)
                _beforeOpacity = 1 - t;
            InvalidateVisual();
        });
        if (_before == before)
            _before = null;
    }

    public override void Render(DrawingContext context)
    {
        var pixels = PixelSize.FromSize(Bounds.Size, scaling);
        if (world == null || pixels.Width < 1 || pixels.Height < 1)
            return;
        if (_painter?.pixels != pixels)
        {
            _painter?.Dispose();
            _painter = new ScenePainter(pixels, Frame(pixels));
        }
        using (context.PushTransform(Matrix.CreateScale(1 / scaling, 1 / scaling)))
            Draw(context, _painter, world);
    }

    protected override void OnDetachedFromVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnDetachedFromVisualTree(e);
        isRunning = false;
        Repaint();
    }

    private bool OnFrame(TimeSpan step)
    {
        if (!isRunning)
            return _hasFrames = false;
        world?.Step((float)step.TotalSeconds);
        InvalidateVisual();
        return true;
    }

    /// <summary>As wide as the picture, and larger where that would not fill its height.</summary>
    private Matrix3x2 Frame(PixelSize pixels)
    {
        var scale = Math.Max(pixels.Width / SceneWorld.Size.X, pixels.Height / SceneWorld.Size.Y);
        var cutOff = (SceneWorld.Size.Y - pixels.Height / scale) / 2;
        var middle = Math.Max(focus ?? -cutOff / 2, -cutOff);
        return new Matrix3x2(scale, 0, 0, -scale, pixels.Width / 2f, pixels.Height / 2f + middle * scale);
    }

    private void Draw(DrawingContext context, ScenePainter painter, SceneWorld shown)
    {
        painter.Draw(context, shown.root);
        if (_before == null)
            return;
        using (context.PushOpacity(_beforeOpacity))
            context.DrawImage(_before, new Rect(painter.pixels.ToSize(1)));
    }

    /// <summary>None while nothing has been shown.</summary>
    private RenderTargetBitmap? TakePicture()
    {
        if (_painter == null || world == null)
            return null;
        var picture = new RenderTargetBitmap(_painter.pixels);
        using var context = picture.CreateDrawingContext();
        Draw(context, _painter, world);
        return picture;
    }

    private void Repaint()
    {
        _painter?.Dispose();
        InvalidateVisual();
    }
}
