using Avalonia.Controls;
using Tovin.Calendar;

namespace Tovin.Tests.Journeys;

/// <summary>Léa at her agenda, with the real server behind it.</summary>
public abstract class AgendaJourney : Journey
{
    /// <summary>A Tuesday in the holidays, with none of the sample events.</summary>
    protected static readonly DateTime FreeDay = new(2026, 7, 14);

    protected CalendarManager calendar => app.calendarManager;

    protected async Task<MenuAgenda> OpenAgendaAsync()
    {
        await OpenAsAsync();
        app.menuManager.Open(MenuId.MenuAgenda);
        return await SeeAsync<MenuAgenda>();
    }

    /// <summary>Gives Léa an event of an hour.</summary>
    protected async Task<CalendarItem> CreateAsync(string title, DateTime start, string? rule = null)
    {
        var served = await new WebServiceApiCalendarCreateEvent(new()
        {
            ["title"] = title,
            ["start"] = CalendarTime.ToText(start),
            ["end"] = CalendarTime.ToText(start.AddHours(1)),
            ["recurrence"] = rule == null ? null : JSON.Deserialize(rule),
        }).ReadAsync();
        calendar.AddItem(served!.item, true);
        return served.item;
    }

    /// <summary>The events of this title as the server has them, in the weeks around a day.</summary>
    protected async Task<List<CalendarItem>> ServedAsync(string title, DateTime? around = null)
    {
        await stage.SettleAsync();
        var served = await new WebServiceApiCalendarGetEvents((around ?? FreeDay).AddDays(-20), (around ?? FreeDay).AddDays(20)).ReadAsync();
        return [.. served!.Select(one => one.item).Where(item => item.titleWithOverride == title).OrderBy(item => item.startTimestampWithOverride)];
    }

    protected async Task OpenSettingAsync(string row)
    {
        await PressAsync("PopupAgendaParam_Title");
        await PressAsync(row);
    }

    protected async Task ConfirmAsync(string answer)
    {
        await FindAsync<Button>(answer, _ => app.popupManager.topPopup is PopupConfirm);
        await PressAsync(answer);
    }
}
