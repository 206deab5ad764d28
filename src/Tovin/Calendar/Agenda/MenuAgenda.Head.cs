using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Tovin.Wellbeing;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Calendar;

/// <summary>
/// What stands above the pages: in three lines, in wider windows in two or one. What is pressed again and again, arrows and tabs,
/// keeps its place whatever the date and the energy say.
/// </summary>
public partial class MenuAgenda
{
    /// <summary>From these widths on, at usual text size, two lines are enough, then one.</summary>
    private const double TwoLinesWidth = 760;
    private const double OneLineWidth = 1130;

    private const double TitleSize = 22;
    private const double LeastTitleSize = 15;

    /// <summary>What stands beside the title in three lines.</summary>
    private const double BesideTitle = 128;

    /// <summary>The title reaches up to the arrows, although the tools under them are wider.</summary>
    private const double ArrowsWidth = 88;

    /// <summary>Row, column and number of columns of title, arrows, tabs, energy and tools, in one line, in two and in three.</summary>
    private static readonly (int Row, int Column, int Columns)[][] HeadPlaces =
    [
        [(0, 0, 1), (0, 1, 1), (0, 2, 1), (0, 3, 1), (0, 4, 1)],
        [(0, 0, 1), (0, 1, 1), (1, 0, 3), (1, 3, 2), (0, 4, 1)],
        [(0, 0, 5), (0, 4, 1), (1, 0, 5), (2, 0, 4), (2, 4, 1)],
    ];

    /// <summary>With very large text, dates and the energy are written short: in full they would take the room of the events.</summary>
    private bool _isBrief;

    private string? spokenTitle => AccessibleElement.Ensure(_title).runtimeLabel ?? _title.Text;

    private string? spokenTotal => _totalEnergyRoot.IsVisible ? AccessibleElement.Ensure(_totalEnergy).runtimeLabel : null;

    /// <summary>The width of the language's longest date beside the height of its letters.</summary>
    private static double longestTitle => AccessibilityLabels.culture.TwoLetterISOLanguageName == "en" ? 16.2 : 14.3;

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == BoundsProperty || change.Property == FontSizeProperty)
            FitHead();
        else if (change.Property == Layout.CoveredProperty)
            PlaceAddButton();
    }

    private void PlaceAddButton() => _add.Margin = new Thickness(20, 0, 20, 20 + Layout.GetCovered(this));

    /// <summary>All dates get the size at which the longest one stays on its line, so that nothing moves when pages are turned.</summary>
    private void FitHead()
    {
        var (width, scale) = (Bounds.Width, UITextStyleManager.scale);
        ArrangeHead(width >= OneLineWidth * scale ? 1 : width >= TwoLinesWidth * scale ? 2 : 3);
        _title.FontSize = Math.Clamp((width - BesideTitle) / longestTitle, LeastTitleSize * scale, TitleSize * scale);
        _title.LineHeight = _title.FontSize * 1.35;
        var isBrief = UITextStyleManager.isLarge && width > 0 && longestTitle * _title.FontSize > width - BesideTitle + 1;
        var lines = isBrief ? 1 : Math.Ceiling(longestTitle * _title.FontSize / (width - BesideTitle) - 0.01);
        _head.RowDefinitions[0].MinHeight = Math.Clamp(lines, 1, 3) * _title.LineHeight;
        if (isBrief == _isBrief)
            return;
        _isBrief = isBrief;
        UpdateTitle();
        UpdateTotalEnergyDisplay();
    }

    private void ArrangeHead(int lines)
    {
        foreach (var (part, (row, column, columns)) in _head.Children.Zip(HeadPlaces[lines - 1]))
        {
            Grid.SetRow(part, row);
            Grid.SetColumn(part, column);
            Grid.SetColumnSpan(part, columns);
        }
        var isHigh = lines == 3;
        _head.ColumnSpacing = isHigh ? 0 : 12;
        _head.Margin = isHigh ? new Thickness(20, 10, 20, 8) : new Thickness(28, 16, 32, 16);
        _heading.Margin = new Thickness(0, 0, isHigh ? ArrowsWidth : 0, 0);
        _turn.HorizontalAlignment = isHigh ? HorizontalAlignment.Right : HorizontalAlignment.Left;
        _heading.Width = isHigh ? double.NaN : longestTitle * TitleSize * UITextStyleManager.scale;
        _totalEnergyRoot.HorizontalAlignment = isHigh ? HorizontalAlignment.Left : HorizontalAlignment.Right;
    }

    private void UpdateTitle()
    {
        var culture = AccessibilityLabels.culture;
        var monday = GetFirstDayOfWeek(_currentDate);
        var title = _currentPeriod switch
        {
            Period.Day => AccessibilityLabels.LongDay(_currentDate),
            Period.Week => string.Format(culture, "{0:d} - {1:d}", monday, monday.AddDays(6)),
            Period.Month => _currentDate.ToString("MMMM yyyy", culture),
            _ => _currentDate.ToString("yyyy", culture),
        };
        title = AccessibilityLabels.Capitalize(title);
        _title.Text = _isBrief ? AccessibilityLabels.Capitalize(BriefTitle(monday)) : title;
        AccessibleElement.Ensure(_title).runtimeLabel = _currentPeriod != Period.Week ? title : L.Get("Accessibility_WeekRange")
            .Replace("%START%", AccessibilityLabels.SpokenDay(monday))
            .Replace("%END%", AccessibilityLabels.SpokenDay(monday.AddDays(6)));
        TextLocalisation.SetTipId(_prev, "MenuAgenda_Previous_" + _currentPeriod);
        TextLocalisation.SetTipId(_next, "MenuAgenda_Next_" + _currentPeriod);
    }

    /// <summary>A week goes by the month of its Thursday: its days stand over the columns.</summary>
    private string BriefTitle(DateTime monday) => _currentPeriod switch
    {
        Period.Day => AccessibilityLabels.BriefDay(_currentDate),
        Period.Week => monday.AddDays(3).ToString("MMM yyyy", AccessibilityLabels.culture),
        Period.Month => _currentDate.ToString("MMM yyyy", AccessibilityLabels.culture),
        _ => _currentDate.ToString("yyyy", AccessibilityLabels.culture),
    };

    /// <summary>
    /// What the shown day or week leaves of the energy; nothing while its events are not known. They are drawn with it, because
    /// some are marked for what they cost.
    /// </summary>
    private void UpdateTotalEnergyDisplay()
    {
        var settings = _app.userManager.energySettings;
        _energyBtn.IsEnabled = AgendaContainer.IsHourly(_currentPeriod) && isKnown;
        _totalEnergyRoot.IsVisible = settings.displayInAgenda && _energyBtn.IsEnabled;
        if (_totalEnergyRoot.IsVisible)
        {
            var total = _app.calendarManager.GetTotalEnergy(_currentDate, _currentPeriod, settings);
            var (most, threshold) = _currentPeriod == Period.Day
                ? (settings.maxPerDay, settings.thresholdPerDay)
                : (7 * settings.maxPerDay, settings.thresholdPerWeek);
            var label = L.Get("MenuAgenda_TotalEnergy_" + _currentPeriod);
            var share = $"{EnergyCurve.Format(total)}/{most}";
            _totalEnergy.Content = _isBrief ? share : $"{label} {share}";
            AccessibleElement.Ensure(_totalEnergy).runtimeLabel = $"{label}, {string.Format(L.Get("MenuHome_Energy_A11yValue"), total, most)}";
            _totalEnergy.Classes.Set("low", total <= threshold);
            _totalEnergy.Classes.Set("none", total <= 0);
        }
        _pages.ShowDate(_currentDate, _currentPeriod);
    }
}
