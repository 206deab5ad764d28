/*
 * Draws one event as a row around a single control, which the constructor picks: a check box where
 * several events can be selected, a button where one is chosen. SetInfo has to run before the row
 * is attached, because attaching paints the colours from calendarItem. What the user does leaves
 * through onSelectionUpdate; SelectEvent goes the other way and sets the box from outside.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;
using Avalonia.Media.Immutable;

namespace Tovin.Calendar;

/// <summary>A found event in its colour. The whole row is a check box, in a picker a button.</summary>
public partial class AgendaEventSelectable : UserControl
{
    private readonly Button _control;

    public AgendaEventSelectable() : this(false)
    {
    }

    public AgendaEventSelectable(bool isPicker)
    {
        InitializeComponent();
        _control = isPicker
            ? new Button { Classes = { "row" }, Background = Brushes.Transparent }
            : new CheckBox { Margin = new Thickness(12, 2), HorizontalAlignment = HorizontalAlignment.Stretch };
        _bkg.Child = _control;
        _control.Content = _texts;
        // A button has no state to take back, so each click reports true; only the check box can
        // report false.
        if (_control is CheckBox box)
            box.OnUserChange(isOn => onSelectionUpdate?.Invoke(calendarItem, isOn));
        else
            _control.Click += (_, _) => onSelectionUpdate?.Invoke(calendarItem, true);
        this.WhileAttached(lifetime =>
        {
            ShowColors();
            UISkinManager.onSkinChanged.Listen(lifetime, ShowColors);
        });
    }

    /// <summary>The user has chosen the event, or taken it back.</summary>
    public event Action<CalendarItem, bool>? onSelectionUpdate;

    public CalendarItem calendarItem { get; private set; } = null!; // set before it is shown

    public void SetInfo(CalendarItem item)
    {
        calendarItem = item;
        var (start, end) = (item.startDateWithOverride, item.endDateWithOverride);
        var culture = AccessibilityLabels.culture;
        _labelSummary.Text = item.titleWithOverride;
        // Only the year is shortened: dd/MM/yyyy becomes dd/MM/yy. A pattern without "yyyy" stays
        // as it is.
        _labelDate.Text = start.ToString(culture.DateTimeFormat.ShortDatePattern.Replace("yyyy", "yy"), culture);
        _labelHours.Text = item.allDayWithOverride ? L.Get("PopupCalendarEvent_AllDay") : $"{start:HH:mm} - {end:HH:mm}";
        _labelLocation.Text = item.locationWithOverride;
        _labelLocation.IsVisible = item.locationWithOverride != "";
        _tagList.Init(item.tags);
        AccessibleElement.Ensure(_control).runtimeLabel = SpokenEvent.Describe(item);
    }

    /// <summary>Shows whether it is selected, without telling anybody.</summary>
    public void SelectEvent(bool isOn) => (_control as CheckBox)?.SetValue(isOn);

    /// <summary>
    /// The text colour is derived from the fill after its adjustment to the dark or light skin, so
    /// a skin change has to redo both together.
    /// </summary>
    private void ShowColors()
    {
        var fill = AppManager.instance!.calendarManager.GetColorFromItem(calendarItem).UserFill(UISkinManager.currentModel.isDark);
        _bkg.Background = new ImmutableSolidColorBrush(fill);
        foreach (var label in new[] { _labelSummary, _labelDate, _labelHours, _labelLocation })
            label.Foreground = UISkinManager.GetBrush(fill.Ink());
    }
}
