/*
 * Shows what energy the day leaves, as a sentence, a gauge and a curve. While the card is
 * attached, Follow fetches the day's events at once and again on each change of day; the retry
 * button uses the same Latest. FetchAsync sets the day and the failure flag, and Show turns these
 * and the calendar's data into one of three states: loading, failed or known. Changes of events,
 * budget or language only call Show, without a new fetch.
 */
using Avalonia.Controls;
using Tovin.Calendar;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Wellbeing;

/// <summary>Today's curve, and a gauge of what will be left in the evening. It follows the budget and the events by itself.</summary>
public partial class EnergyTodayCard : UserControl, ITextLocalizer
{
    private readonly AppManager _app = AppManager.instance!;
    private Latest? _fetch;
    private DateTime _today;
    private bool _hasFailed;

    public EnergyTodayCard()
    {
        InitializeComponent();
        GuideAnchors.RegisterAs(this, nameof(MenuWidgetMyEnergy), "Gauge", _energyGauge, _graph);
        L.AddTextLocalizerListener(this);
        // Does nothing before the card is first attached, since Follow creates the Latest.
        _retryButton.Click += (_, _) => _fetch?.Run(FetchAsync);
        _graph.onGraphClicked += (firstDate, points, period) =>
        {
            var popup = _app.popupManager.OpenPopup<PopupGraphEnergy>();
            popup.InitValues(firstDate, points, period);
            popup.ToggleFullScreen(true);
        };
        this.WhileAttached(Follow);
    }

    public void OnLanguageChanged() => Show();

    private void Follow(Lifetime lifetime)
    {
        _fetch = new Latest(lifetime);
        _app.calendarManager.onCalendarEventAction.Listen(lifetime, Show);
        _app.userManager.onEnergySettingsUpdated.Listen(lifetime, Show);
        Clock.onDayChanged.Listen(lifetime, () => _fetch.Run(FetchAsync));
        _fetch.Run(FetchAsync);
    }

    private async Task FetchAsync(CancellationToken cancellation)
    {
        (_today, _hasFailed) = (Clock.Now.Date, false);
        // Runs before the wait, so that a retry takes away the failure text and its button at
        // once.
        Show();
        _hasFailed = !await _app.calendarManager.FetchEventsAsync(_today, _today.AddDays(1), cancellation);
        Show();
    }

    /// <summary>A full gauge would be a lie as long as nobody knows the events.</summary>
    private void Show()
    {
        var (calendar, settings) = (_app.calendarManager, _app.userManager.energySettings);
        _pictures.IsVisible = calendar.IsKnown(_today);
        // A failed fetch offers a retry only if the day is unknown; events known already stay on
        // display.
        _retryButton.IsVisible = !_pictures.IsVisible && _hasFailed;
        if (!_pictures.IsVisible)
        {
            _sentence.Text = L.Get(_hasFailed ? "MenuWidgetMyEnergy_NoEvents" : "Global_Loading");
            return;
        }
        // Sentence and gauge share this value: 40 left of 100 a day fills the gauge to 0.4.
        var left = calendar.GetTotalEnergy(_today, Period.Day, settings);
        _sentence.Text = string.Format(L.Get("MenuWidgetMyEnergy_LeftTonight"), EnergyCurve.Format(left), settings.maxPerDay);
        _energyGauge.Show(left, settings);
        _graph.InitValues(_today, calendar.GetValuesForGraphicFromItems(_today, Period.Day, settings), Period.Day);
    }
}
