using Avalonia.Controls;
using Avalonia.LogicalTree;

namespace Tovin.Calendar;

/// <summary>An event to rate: its title, its start and two thumbs.</summary>
public partial class AgendaEventThumbRow : UserControl
{
    public AgendaEventThumbRow() => InitializeComponent();

    public ThumbsDisplay thumbsDisplay => _thumbsDisplay;

    public string? currentThumb => _thumbsDisplay.thumb;

    public MessageLine errorLine => _error;

    public void Init(CalendarItem item, Action<string?> onThumbChanged)
    {
        _titleLabel.Text = item.titleWithOverride;
        _timeLabel.Text = item.allDayWithOverride ? L.Get("PopupCalendarEvent_AllDay") : item.startDateWithOverride.ToString("HH:mm");
        _thumbsDisplay.Init(item.annotation?.extra?.thumb, OnThumbToggle, false);
        foreach (var thumb in _thumbsDisplay.GetLogicalDescendants().OfType<Button>())
            AccessibleElement.Ensure(thumb).runtimeLabel = $"{item.titleWithOverride}, {L.Get(TextLocalisation.GetTipId(thumb)!)}";

        void OnThumbToggle(string? thumb)
        {
            _error.Hide();
            onThumbChanged(thumb);
        }
    }

    /// <summary>The thumb was not saved: the row shows again the one that the event has.</summary>
    public void TakeBack(string? thumb) => _thumbsDisplay.SetThumb(thumb);
}
