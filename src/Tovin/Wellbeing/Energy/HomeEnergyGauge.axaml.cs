using Avalonia.Controls;
using Tovin.Calendar;

namespace Tovin.Wellbeing;

/// <summary>
/// The energy that is left now, on the home screen. It follows the events and the time by itself, and opens the agenda.
/// Whoever does not show energy in the agenda does not see it here either.
/// </summary>
public partial class HomeEnergyGauge : Button, ITextLocalizer
{
    public const string GUIDE_ANCHOR = "MenuHome/Energy";

    private static readonly TimeSpan REFRESH_TIME = TimeSpan.FromSeconds(60);

    private readonly AppManager _app = AppManager.instance!;
    private DateTime _lastFetch;

    public HomeEnergyGauge()
    {
        InitializeComponent();
        GuideAnchors.RegisterAs(this, "MenuHome", "Energy", this);
        AccessibleElement.Ensure(this).labelKey = "MenuHome_Energy_A11y";
        L.AddTextLocalizerListener(this);
        OnLanguageChanged();
        this.WhileAttached(Follow);
    }

    protected override Type StyleKeyOverride => typeof(Button);

    public void OnLanguageChanged() => AccessibleElement.Ensure(this).hint = L.Get("MenuHome_Energy_A11yHint");

    /// <summary>Shows the present energy, and asks the server for today's events unless it has just been asked.</summary>
    public void Refresh()
    {
        Recompute();
        if ((Clock.Now - _lastFetch).Duration() >= REFRESH_TIME)
            Fetch();
    }

    protected override void OnClick()
    {
        base.OnClick();
        _app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Agenda);
    }

    private void Follow(Lifetime lifetime)
    {
        _app.onMinute.Listen(lifetime, Recompute);
        _app.calendarManager.onCalendarEventAction.Listen(lifetime, Recompute);
        _app.userManager.onEnergySettingsUpdated.Listen(lifetime, Recompute);
        _app.menuManager.onCurrentChanged.Listen(lifetime, Refresh);
        _app.shell.onWindowActivated.Listen(lifetime, Refresh);
        Refresh();
    }

    private void Recompute()
    {
        var settings = _app.userManager.energySettings;
        IsVisible = settings.displayInAgenda && _app.calendarManager.IsKnown(Clock.Now);
        if (_lastFetch.Date != Clock.Now.Date)
            Fetch();
        if (!IsVisible)
            return;
        var max = Math.Max(1, settings.maxPerDay);
        var energy = _app.calendarManager.GetEnergyNow(settings);
        var shown = (int)Math.Round(energy);
        _visual.Show(energy, settings);
        (_value.Text, _maximum.Text) = (EnergyCurve.Format(shown), $"/{max}");
        AccessibleElement.Ensure(this).valueGetter = () => string.Format(L.Get("MenuHome_Energy_A11yValue"), shown, max);
    }

    /// <summary>Without an answer the calendar itself asks again.</summary>
    private void Fetch()
    {
        if (!_app.userManager.energySettings.displayInAgenda)
            return;
        _lastFetch = Clock.Now;
        GuideAnchors.SetPending(GUIDE_ANCHOR, !IsVisible);
        _app.Run(async () =>
        {
            await _app.calendarManager.FetchEventsAsync(_lastFetch, _lastFetch.AddDays(1));
            GuideAnchors.SetPending(GUIDE_ANCHOR, false);
        });
    }
}
