using System.Globalization;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Input;
using Avalonia.Media.Immutable;

namespace Tovin.Calendar;

/// <summary>The card of an event, in its colour. What the event does not have is left out.</summary>
public partial class PopupAgendaShowEvent : Popup, ITextLocalizer
{
    private readonly AppManager _app = AppManager.instance!;
    private Border _head = null!;
    private Button _closeButton = null!;
    private TextBlock _dateLabel = null!;
    private TextBlock _timesLabel = null!;
    private CalendarItem _item = null!;

    public PopupAgendaShowEvent() => InitializeComponent();

    public void Init(CalendarItem item)
    {
        _item = item;
        SetTitle(item.titleWithOverride);
        ShowThumbs();
        _todoListsSection.Init(item, canEdit: false, lifetime);
        ShowColors();
        UISkinManager.onSkinChanged.Listen(lifetime, ShowColors);
        OnLanguageChanged();
    }

    public void OnLanguageChanged()
    {
        ShowTimes();
        ShowFacts();
    }

    protected override void OnApplyTemplate(TemplateAppliedEventArgs e)
    {
        _head = e.NameScope.Find<Border>("Head")!;
        _closeButton = e.NameScope.Find<Button>("PART_Close")!;
        _dateLabel = e.NameScope.Find<TextBlock>("Date")!;
        _timesLabel = e.NameScope.Find<TextBlock>("Times")!;
        e.NameScope.Find<Button>("Edit")!.Click += (_, _) => OnEditClicked();
        base.OnApplyTemplate(e);
    }

    /// <summary>Not a thumb: nobody should rate an event by accident.</summary>
    protected override IInputElement FirstFocus() => _closeButton;

    internal static string FormatReminderOffset(int minutes) => minutes switch
    {
        60 => L.Get("PopupCalendarEvent_Reminder_1h"),
        30 => L.Get("PopupCalendarEvent_Reminder_30min"),
        15 => L.Get("PopupCalendarEvent_Reminder_15min"),
        _ when minutes % 60 != 0 => Count("PopupCalendarEvent_Reminder_MinutesBefore", minutes),
        _ => Count("PopupCalendarEvent_Reminder_HoursBefore", minutes / 60),
    };

    private static string Count(string textId, int count) => L.Get(textId).Replace("%COUNT%", count.ToString(CultureInfo.InvariantCulture));

    private void OnEditClicked()
    {
        _app.popupManager.OpenPopup<PopupAgendaEvent>().Init(_item);
        ClosePopup();
    }

    /// <summary>Colours that users choose are toned down at night, which may fall while the card is open.</summary>
    private void ShowColors()
    {
        var fill = _app.calendarManager.GetColorFromItem(_item).UserFill(UISkinManager.currentModel.isDark);
        _head.Background = new ImmutableSolidColorBrush(fill);
        _head.Classes.Set("dark", fill.Ink() == UISkinDefinition.SkinColorDefinitions.White_100);
        _tagList.Init(_item.tags, null);
    }

    /// <summary>An event that lasts several days also shows its last one.</summary>
    private void ShowTimes()
    {
        var (start, end) = (_item.startDateWithOverride, _item.endDateWithOverride);
        Func<DateTime, string> write = UITextStyleManager.isLarge ? AccessibilityLabels.BriefDay : AccessibilityLabels.LongDay;
        var date = AccessibilityLabels.Capitalize(write(start));
        var lastDay = AccessibilityLabels.GetLastDay(start, end, _item.allDayWithOverride);
        _dateLabel.Text = lastDay is { } last ? $"{date} – {write(last)}" : date;
        _timesLabel.Text = _item.allDayWithOverride ? L.Get("PopupCalendarEvent_AllDay") : $"{start:HH:mm} – {end:HH:mm}";
    }

    private void ShowFacts()
    {
        _locationSection.IsVisible = _item.locationWithOverride != "";
        _locationLabel.Text = _item.locationWithOverride;
        _descriptionSection.IsVisible = _item.descriptionWithOverride != "";
        _descriptionLabel.Text = _item.descriptionWithOverride;
        ShowFact(_tagsSection, "PopupAgendaShowEvent_Tags", _app.userManager.tags.GetTagsAsString(_item.tags));
        _energySection.IsVisible = _item.effectiveEnergy != 0;
        _energyLabel.Text = L.Get(_item.hasActualEnergy && _item.isOver ? "PopupCalendarEvent_ActualEnergy" : "PopupCalendarEvent_PlannedEnergy");
        _energyView.Init(_item.effectiveEnergy, false);
        _recurrenceSection.Content = _item.shownRecurrence?.GetDisplayText();
        ShowFact(_recurrenceSection, "PopupAgendaShowEvent_Repeat", (string?)_recurrenceSection.Content);
        _remindersSection.Content = _item.firstReminder is { } reminder ? FormatReminderOffset(reminder.offsetMinutes) : null;
        ShowFact(_remindersSection, "PopupAgendaShowEvent_Reminder", (string?)_remindersSection.Content);
    }

    /// <summary>A screen reader says in words what the sign before the text says.</summary>
    private static void ShowFact(Control section, string nameId, string? text)
    {
        section.IsVisible = !string.IsNullOrEmpty(text);
        AccessibleElement.Ensure(section).runtimeLabel = $"{L.Get(nameId)}, {text}";
    }

    /// <summary>An event can be rated when it is over.</summary>
    private void ShowThumbs()
    {
        var thumb = _app.calendarManager.GetThumb(_item);
        _thumbsSection.IsVisible = _item.isOver || thumb != null;
        _thumbs.Init(thumb, value => _app.Run(() => SaveThumbAsync(value)), !_item.isOver);
    }

    private async Task SaveThumbAsync(string? thumb)
    {
        _thumbsError.Hide();
        var sign = new FailureSign(lifetime, _thumbsError) { title = _item.titleWithOverride, textId = "Global_Error" };
        if (!await _app.SaveInBackgroundAsync(_app.calendarManager.SaveThumbAsync(_item, thumb), sign))
            _thumbs.SetThumb(_item.annotation?.extra?.thumb);
    }
}
