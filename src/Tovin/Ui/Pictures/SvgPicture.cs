/*
 * Draws an SvgDrawing scaled into the control's bounds. A change of Source loads the drawing at
 * once, and the registrations in the static constructor bring on a new measure and render.
 * Measure, arrange and render all work from the drawing's ViewBox and Stretch; without a drawing
 * the control asks for no room and paints nothing.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>Shows a packaged picture, as large as there is room. Decoration: screen readers pass over it.</summary>
public class SvgPicture : Control
{
    public static readonly StyledProperty<string?> SourceProperty =
        AvaloniaProperty.Register<SvgPicture, string?>(nameof(Source));

    public static readonly StyledProperty<Stretch> StretchProperty =
        AvaloniaProperty.Register<SvgPicture, Stretch>(nameof(Stretch), Stretch.Uniform);

    static SvgPicture()
    {
        AffectsMeasure<SvgPicture>(SourceProperty, StretchProperty);
        AffectsRender<SvgPicture>(SourceProperty, StretchProperty);
        // With UniformToFill the drawing can be larger than the bounds and would paint over its
        // neighbours.
        ClipToBoundsProperty.OverrideDefaultValue<SvgPicture>(true);
    }

    /// <summary>Name of a file of Assets/Pictures, without its ending.</summary>
    public string? Source
    {
        get => GetValue(SourceProperty);
        set => SetValue(SourceProperty, value);
    }

    public Stretch Stretch
    {
        get => GetValue(StretchProperty);
        set => SetValue(StretchProperty, value);
    }

    /// <summary>The drawing shown. Whoever moves its groups calls InvalidateVisual after it.</summary>
    public SvgDrawing? Drawing { get; private set; }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        // Load makes a new SvgDrawing each time, so moving its groups leaves other controls with
        // the same Source alone.
        if (change.Property == SourceProperty)
            Drawing = Source is null ? null : SvgDrawing.Load(Source);
        base.OnPropertyChanged(change);
    }

    protected override Size MeasureOverride(Size availableSize) =>
        Drawing is null ? default : Stretch.CalculateSize(availableSize, Drawing.ViewBox.Size);

    protected override Size ArrangeOverride(Size finalSize) =>
        Drawing is null ? default : Stretch.CalculateSize(finalSize, Drawing.ViewBox.Size);

    public override void Render(DrawingContext context)
    {
        if (Drawing is null)
            return;
        var box = Drawing.ViewBox;
        var scale = Stretch.CalculateScaling(Bounds.Size, box.Size);
        // Centres the scaled box: with Uniform, a 100 x 50 view box in 200 x 200 gets the scale 2,
        // becomes 200 x 100 and starts at (0, 50). The transform below first brings the view box's
        // corner to the origin, so that scaling does not shift it.
        var shown = new Rect(Bounds.Size).CenterRect(new Rect(box.Size * scale));
        using (context.PushTransform(
            Matrix.CreateTranslation(-box.X, -box.Y) * Matrix.CreateScale(scale) * Matrix.CreateTranslation(shown.Position)))
            Drawing.Root.Draw(context);
    }
}
