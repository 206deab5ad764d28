using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>
/// Sky, hills and a sun (by night a moon) in the colours of the skin, as wide as there is room. The hills stand at the
/// bottom; more height gives more sky.
/// </summary>
public class HeaderPicture : Control
{
    private const double DesignWidth = 430;
    private const double DesignHeight = 250;

    /// <summary>Hills drawn higher than this would be mountains.</summary>
    private const double LargestScale = 1.3;

    public static readonly StyledProperty<bool> HasLastHillProperty =
        AvaloniaProperty.Register<HeaderPicture, bool>(nameof(HasLastHill));

    public static readonly StyledProperty<double> GroundProperty =
        AvaloniaProperty.Register<HeaderPicture, double>(nameof(Ground));

    public static readonly StyledProperty<bool> HasSunProperty =
        AvaloniaProperty.Register<HeaderPicture, bool>(nameof(HasSun), true);

    public static readonly StyledProperty<bool> IsSunAsideProperty =
        AvaloniaProperty.Register<HeaderPicture, bool>(nameof(IsSunAside));

    static HeaderPicture()
    {
        AffectsRender<HeaderPicture>(HasLastHillProperty, GroundProperty, HasSunProperty, IsSunAsideProperty);
        ClipToBoundsProperty.OverrideDefaultValue<HeaderPicture>(true);
    }

    /// <summary>A last hill in the colour of the page, into which the picture then runs out.</summary>
    public bool HasLastHill
    {
        get => GetValue(HasLastHillProperty);
        set => SetValue(HasLastHillProperty, value);
    }

    /// <summary>Height below the hills that they fill as well, for pictures much higher than wide.</summary>
    public double Ground
    {
        get => GetValue(GroundProperty);
        set => SetValue(GroundProperty, value);
    }

    /// <summary>Off where a text lies over the place of the sun and would be hard to read on it.</summary>
    public bool HasSun
    {
        get => GetValue(HasSunProperty);
        set => SetValue(HasSunProperty, value);
    }

    /// <summary>High up at the edge, clear of a figure that stands in the middle.</summary>
    public bool IsSunAside
    {
        get => GetValue(IsSunAsideProperty);
        set => SetValue(IsSunAsideProperty, value);
    }

    protected override Size MeasureOverride(Size availableSize) => new(0, DesignHeight + Ground);

    public override void Render(DrawingContext context)
    {
        context.FillRectangle(UISkinManager.GetBrush(SkinColorDefinitions.Palette1_100), new Rect(Bounds.Size));
        var wide = Bounds.Width / DesignWidth;
        var high = Math.Min(Math.Min(wide, LargestScale), (Bounds.Height - Ground) / DesignHeight);
        if (high <= 0)
            return;
        var horizon = Bounds.Height - Ground - DesignHeight * high;
        var sun = IsSunAside ? new Point(364 * wide, 0.29 * Bounds.Height) : new Point(318 * wide, horizon + 118 * high);
        if (HasSun)
            context.DrawEllipse(UISkinManager.GetBrush(SkinColorDefinitions.White_040), null, sun, 34 * high, 34 * high);

        using (context.PushTransform(Matrix.CreateScale(wide, high) * Matrix.CreateTranslation(0, horizon)))
        {
            DrawHill(context, "M0 150C70 118 130 128 190 150C250 172 320 120 430 140", SkinColorDefinitions.Palette1_200, 0.6);
            DrawHill(context, "M0 190C90 150 170 168 240 186C310 204 370 176 430 168", SkinColorDefinitions.Palette4_200, 0.75);
            if (HasLastHill)
                DrawHill(context, "M0 226C110 196 220 206 300 222C350 232 400 226 430 214", SkinColorDefinitions.Bkg, 1);
            var near = DesignHeight + Ground / high * 0.65;
            if (Ground > 0)
                DrawHill(context, FormattableString.Invariant($"M0 {near}C120 {near - 50} 260 {near - 30} 430 {near + 20}"), SkinColorDefinitions.Palette4_300, 0.16);
        }

        void DrawHill(DrawingContext target, string ridge, SkinColorDefinitions color, double opacity)
        {
            var bottom = FormattableString.Invariant($"V{DesignHeight + Ground / high + 1}H0Z");
            using (target.PushOpacity(opacity))
                target.DrawGeometry(UISkinManager.GetBrush(color), null, StreamGeometry.Parse(ridge + bottom));
        }
    }
}
