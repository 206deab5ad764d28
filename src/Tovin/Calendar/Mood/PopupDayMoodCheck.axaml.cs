using System.Globalization;
using Avalonia.Input;

namespace Tovin.Calendar;

/// <summary>The evening's question: how did the events of the day go? Each thumb is saved as it is given.</summary>
public partial class PopupDayMoodCheck : Popup, ITextLocalizer
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly List<AgendaEventThumbRow> _rows = [];

    public PopupDayMoodCheck() => InitializeComponent();

    /// <summary>Lists the events of a day that are over and have no thumb yet; closes at once when there is none.</summary>
    public void Init(DateTime day)
    {
        var toRate = (_app.calendarManager.GetItemsForDay(day) ?? [])
            .Where(item => item.isOver && string.IsNullOrEmpty(_app.calendarManager.GetThumb(item)));
        foreach (var item in toRate.OrderBy(item => item.startDateUtcWithOverride))
        {
            var row = new AgendaEventThumbRow();
            row.Init(item, thumb => _app.Run(() => PersistThumbAsync(row, item, thumb)));
            _rows.Add(row);
        }
        if (_rows.Count == 0)
        {
            ClosePopup();
            return;
        }
        _rowContainer.Children.AddRange(_rows);
        GuideAnchors.Register(this, "List", _rowContainer);
        GuideAnchors.Register(this, "Thumbs", _rows[0].thumbsDisplay);
        UpdateSubtitle();
    }

    public void OnLanguageChanged() => UpdateSubtitle();

    /// <summary>Not a thumb: nobody should rate an event by accident.</summary>
    protected override IInputElement FirstFocus() => this;

    private void UpdateSubtitle()
    {
        var count = _rows.Count(row => string.IsNullOrEmpty(row.currentThumb));
        SetSubtitle(L.Get(count > 0 ? "PopupDayMoodCheck_Subtitle" : "PopupDayMoodCheck_Done").Replace("%COUNT%", count.ToString(CultureInfo.InvariantCulture)));
    }

    private async Task PersistThumbAsync(AgendaEventThumbRow row, CalendarItem item, string? thumb)
    {
        UpdateSubtitle();
        var sign = new FailureSign(lifetime, row.errorLine) { title = item.titleWithOverride, textId = "Global_Error" };
        if (await _app.SaveInBackgroundAsync(_app.calendarManager.SaveThumbAsync(item, thumb), sign))
            return;
        row.TakeBack(item.annotation?.extra?.thumb);
        UpdateSubtitle();
    }
}
