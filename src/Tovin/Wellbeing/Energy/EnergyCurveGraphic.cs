/*
 * Draw splits the curve at the present moment into a past and a forecast part, which meet in one
 * interpolated point. Place turns hours and energy into positions in the plot, which needs highest
 * to be above lowest, since it divides by their difference. Areas are painted first, then the
 * lines, then the marker of the present, so that each lies over what came before.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Wellbeing;

/// <summary>Draws the line of energy and the area under it: full up to now, then dashed as a forecast.</summary>
internal sealed class EnergyCurveGraphic(DrawingContext context, Rect plot, EnergyCurve curve, int lowest, int highest, double zoom)
{
    private const SkinColorDefinitions LINE_SKIN = SkinColorDefinitions.Palette2_500;
    private const SkinColorDefinitions FILL_SKIN = SkinColorDefinitions.Palette2_300;
    private const SkinColorDefinitions FORECAST_SKIN = SkinColorDefinitions.Neutral_400;
    private const SkinColorDefinitions FORECAST_FILL_SKIN = SkinColorDefinitions.Neutral_300;
    private const double FILL_ALPHA = 0.22;
    private const double FORECAST_FILL_ALPHA = 0.1;

    /// <summary>
    /// Dash lengths are multiples of the pen's thickness: at zoom 1 the forecast pen of 2.5 draws
    /// dashes of 6 with gaps of 5.
    /// </summary>
    private static readonly DashStyle Dashes = new([2.4, 2], 0);

    /// <param name="ground">Fills the ring around the present moment.</param>
    public void Draw(IBrush? ground)
    {
        var now = curve.now;
        // Between 60 at hour 8 and 40 at hour 10, hour 9 gives 50. The array stays empty outside
        // the period, and then neither part gets a joining point and no marker is drawn.
        Vector2[] present = curve.hasNow ? [new(now, curve.GetValueAt(now))] : [];
        Point[] past = [.. curve.points.Where(point => point.X <= now).Concat(present).Select(Place)];
        Point[] forecast = [.. present.Concat(curve.points.Where(point => point.X > now)).Select(Place)];

        DrawArea(past, FILL_SKIN, FILL_ALPHA);
        DrawArea(forecast, FORECAST_FILL_SKIN, FORECAST_FILL_ALPHA);
        // Goes before the past line, whose solid stroke and round cap then cover the start of the
        // dashes.
        DrawLine(forecast, new Pen(UISkinManager.GetBrush(FORECAST_SKIN), 2.5 * zoom, Dashes, lineJoin: PenLineJoin.Round));
        DrawLine(past, new Pen(UISkinManager.GetBrush(LINE_SKIN), 3 * zoom, lineCap: PenLineCap.Round, lineJoin: PenLineJoin.Round));
        foreach (var moment in present)
            DrawNow(Place(moment), ground);
    }

    /// <summary>What an event costs that ends after the period is seen at its end.</summary>
    private Point Place(Vector2 point) => new(
        plot.X + plot.Width * Math.Min(point.X / curve.width, 1),
        plot.Bottom - plot.Height * (point.Y - lowest) / (highest - lowest));

    private void DrawArea(Point[] line, SkinColorDefinitions color, double opacity)
    {
        // One point encloses no area, and an empty array would make the indexing below throw.
        if (line.Length < 2)
            return;
        using (context.PushOpacity(opacity))
        {
            // The two added corners close the shape along the plot's bottom, which stands for the
            // lowest energy and not for 0.
            var area = new PolylineGeometry([.. line, new(line[^1].X, plot.Bottom), new(line[0].X, plot.Bottom)], true);
            context.DrawGeometry(UISkinManager.GetBrush(color), null, area);
        }
    }

    private void DrawLine(Point[] line, Pen pen)
    {
        if (line.Length > 1)
            context.DrawGeometry(null, pen, new PolylineGeometry(line, false));
    }

    private void DrawNow(Point at, IBrush? ground)
    {
        var color = UISkinManager.GetBrush(LINE_SKIN);
        context.DrawLine(new Pen(color, 1.5 * zoom), new(at.X, plot.Top), new(at.X, plot.Bottom));
        // Painted after the upright line, so that the ground brush hides the line inside the ring;
        // with a null brush it shows through.
        context.DrawEllipse(ground, new Pen(color, 3 * zoom), at, 5.5 * zoom, 5.5 * zoom);
    }
}
