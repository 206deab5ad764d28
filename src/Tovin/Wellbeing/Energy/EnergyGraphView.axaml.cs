/*
 * Draws energy over time with a grid, energies at the side and times below, and hands its data on
 * when pressed. InitValues replaces the curve; that, a new language and the app's minute signal
 * lead to Refresh, which renews the present energy and the spoken text and asks for a redraw.
 * Render works in layers: grid and curve first, then strips of background that cover them, and the
 * numbers on these. Above a zoom of 1 the strips follow the part in sight, which the viewport
 * handler stores.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Wellbeing;

/// <summary>The chart of the energy left through a day or a week. It can be pressed, to see it larger.</summary>
public partial class EnergyGraphView : Button, ITextLocalizer
{
    private const double LineRatio = 1.35;

    private EnergyCurve? _curve;
    private Rect _seen;

    static EnergyGraphView() => AffectsRender<EnergyGraphView>(FontSizeProperty, ForegroundProperty, BackgroundProperty);

    public EnergyGraphView()
    {
        InitializeComponent();
        this.WhileAttached(lifetime => AppManager.instance!.onMinute.Listen(lifetime, Refresh)); // the present moment moves on
        L.AddTextLocalizerListener(this);
        EffectiveViewportChanged += (_, e) =>
        {
            _seen = e.EffectiveViewport;
            // Render uses the seen part only above a zoom of 1, so at the usual size scrolling
            // needs no redraw.
            if (zoom > 1)
                InvalidateVisual();
        };
    }

    /// <summary>The chart was pressed. Brings what it shows.</summary>
    public event Action<DateTime, List<Vector2>, Period>? onGraphClicked;

    /// <summary>How much larger than usual numbers and lines are drawn.</summary>
    public double zoom
    {
        get;
        set
        {
            field = value;
            InvalidateVisual();
        }
    } = 1;

    protected override Type StyleKeyOverride => typeof(EnergyGraphView);

    private double letters => FontSize * zoom;

    /// <param name="values">Hours since the first date, and the energy left then. Without any the chart is empty.</param>
    public void InitValues(DateTime firstDate, List<Vector2> values, Period period)
    {
        _curve = values.Count > 0 ? new EnergyCurve(firstDate, values, period) : null;
        Refresh();
    }

    public void OnLanguageChanged() => Refresh();

    public override void Render(DrawingContext context)
    {
        if (_curve is not { } curve)
            return;
        var (top, foot) = (Math.Max(letters * LineRatio / 2, 8 * zoom), letters * LineRatio + 6);
        var height = Math.Max(0, Bounds.Height - top - foot);
        var energies = EnergyAxes.GetEnergies(curve.points, height, letters);
        var labels = energies.Select(energy => Write(EnergyCurve.Format(energy))).ToArray();
        var side = labels.Max(label => label.Width) + 8;
        var plot = new Rect(side, top, Math.Max(0, Bounds.Width - side - 6 * zoom), height);

        var grid = new Pen(UISkinManager.GetBrush(UISkinDefinition.SkinColorDefinitions.Neutral_200));
        foreach (var i in Enumerable.Range(0, labels.Length))
            context.DrawLine(grid, new(plot.Left, HeightOf(i)), new(plot.Right, HeightOf(i)));
        new EnergyCurveGraphic(context, plot, curve, energies[0], energies[^1], zoom).Draw(Background);

        var seen = zoom > 1 ? _seen.Intersect(new Rect(Bounds.Size)) : new Rect(Bounds.Size); // the numbers of an enlarged chart stay in sight
        var below = new Rect(seen.X + side, seen.Bottom - foot, seen.Width - side, foot);
        context.FillRectangle(Background!, below);
        WriteTimes(context, curve, plot, below);
        context.FillRectangle(Background!, new Rect(seen.X, seen.Y, side, seen.Height));
        // In full sight the lowest line lies just on the upper edge of the strip below; the half
        // unit keeps its number despite rounding. Numbers further down would run into the times.
        foreach (var (i, label) in labels.Index().Where(row => HeightOf(row.Index) <= below.Y + 0.5))
            context.DrawText(label, new(seen.X + side - 8 - label.Width, HeightOf(i) - label.Height / 2));

        // Label 0 lies at the bottom, the last one at the top: of 5 labels on a height of 200,
        // label 1 lies 50 above the bottom. The division needs at least two labels.
        double HeightOf(int label) => plot.Bottom - plot.Height * label / (labels.Length - 1);
    }

    protected override void OnClick()
    {
        base.OnClick();
        if (_curve is { } curve)
            onGraphClicked?.Invoke(curve.firstDate, curve.points, curve.period);
    }

    /// <summary>Hours stand at their moment, days in their middle.</summary>
    private void WriteTimes(DrawingContext context, EnergyCurve curve, Rect plot, Rect place)
    {
        // A day counts 25 hours, so that both its midnights, 0 and 24, have a place.
        var count = curve.isWeek ? 7 : 25;
        foreach (var time in EnergyAxes.GetTimes(count, plot.Width, letters))
        {
            var label = Write(curve.isWeek ? curve.firstDate.AddDays(time).ToString("ddd d", AccessibilityLabels.culture) : $"{time:00}h");
            // On a width of 700 the first day stands at 50; on a width of 240 hour 6 stands at 60.
            var x = plot.X + plot.Width * (curve.isWeek ? (time + 0.5) / count : time / 24.0);
            // A label at an edge is pushed inwards. When it is wider than the plot, the inner
            // maximum keeps the upper bound from falling below the lower one, for which Clamp
            // throws.
            var start = Math.Clamp(x - label.Width / 2, plot.Left, Math.Max(plot.Left, plot.Right - label.Width));
            if (start >= place.X && start + label.Width <= place.Right)
                context.DrawText(label, new(start, place.Y + 6));
        }
    }

    private FormattedText Write(string text) =>
        new(text, AccessibilityLabels.culture, FlowDirection.LeftToRight, new Typeface(FontFamily, weight: FontWeight), letters, Foreground);

    private void Refresh()
    {
        InvalidateVisual();
        // Only the curve of a day with a present moment gets a new energy. This comes before the
        // spoken text is taken from the curve; the redraw asked for above runs later, and so shows
        // it too.
        if (_curve is { isWeek: false, hasNow: true } && AppManager.instance is { } app)
            _curve = _curve with { energyNow = app.calendarManager.GetEnergyNow(app.userManager.energySettings) };
        var spoken = AccessibleElement.Ensure(this);
        (spoken.runtimeLabel, spoken.hint) = (_curve?.summary, _curve?.changes);
    }
}
