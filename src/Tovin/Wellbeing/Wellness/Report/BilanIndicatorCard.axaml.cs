using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.Media.Immutable;
using Tovin.Calendar;

namespace Tovin.Wellbeing;

/// <summary>One indicator as a chart of stacked bars, with its legend.</summary>
public partial class BilanIndicatorCard : UserControl
{
    public BilanIndicatorCard() => InitializeComponent();

    /// <summary>A bar was pressed; brings its beginning. The bar of a single day leads nowhere.</summary>
    public event Action<DateTime>? onBarClicked;

    public bool HasData => _bars.Children.Count > 0;

    /// <summary>Draws the chart anew; without an indicator, or with nothing above 0 in it, there is none.</summary>
    public void SetIndicator(WellnessIndicator? indicator)
    {
        var hadKeyboard = _bars.IsKeyboardFocusWithin;
        _bars.Children.Clear();
        _legendParent.Children.Clear();
        if (indicator == null)
            return;
        var chart = new IndicatorChart(indicator, AppManager.instance!.userManager.tags);
        _bars.Children.AddRange(chart.stacks.Select(stack => MakeBar(stack, indicator.period != "day")));
        _legendParent.Children.AddRange(chart.series.Select(MakeChip));
        KeyboardNavigation.SetTabOnceActiveElement(_bars, _bars.Children.FirstOrDefault());
        if (hadKeyboard)
            _bars.Children.FirstOrDefault()?.Focus();
    }

    private static DockPanel MakeChip(IndicatorChart.Series series) => new()
    {
        Children =
        {
            new Border { Classes = { "swatch" }, Background = new ImmutableSolidColorBrush(series.color) },
            new TextBlock { Classes = { "Label" }, Text = series.label, TextWrapping = TextWrapping.Wrap },
        },
    };

    private BilanBar MakeBar(IndicatorChart.Stack stack, bool isTappable)
    {
        var bar = new BilanBar(stack);
        if (isTappable)
            bar.onBarClicked += bucket => onBarClicked?.Invoke(bucket);
        return bar;
    }
}
