using Avalonia.Controls;
using Tovin.Calendar;

namespace Tovin.Tests;

/// <summary>Léa at the editor of an event.</summary>
public abstract class EditorTest : ProgramTest
{
    protected const string Id = "PopupCalendarEvent_";

    protected CalendarManager calendar => app.calendarManager;

    /// <summary>The coming occurrences with this title, as the server has them now.</summary>
    protected async Task<List<CalendarItem>> FetchAsync(string title)
    {
        await stage.SettleAsync();
        await calendar.LoadAsync();
        return [.. calendar.GetItems(Clock.Now, Clock.Now.AddDays(55)).Where(item => item.titleWithOverride == title)];
    }

    /// <summary>A new event, tomorrow from 09:30 to 10:30.</summary>
    protected async Task NewAsync(string title)
    {
        app.popupManager.OpenPopup<PopupAgendaEvent>().Init(Clock.Now.AddDays(1), 9.5f * 3600, 10.5f * 3600);
        await FillAsync(Id + "Name", title);
    }

    protected async Task EditAsync(CalendarItem item)
    {
        app.popupManager.OpenPopup<PopupAgendaShowEvent>().Init(item);
        await PressAsync(Id + "Title_Edit");
        await SeeAsync<PopupAgendaEvent>();
    }

    protected async Task ChooseAsync(string field, string choice)
    {
        await PressAsync(field);
        await SeeAsync<PopupChoice>();
        await PressAsync(choice);
    }

    /// <param name="scope">The end of the text id of a scope, for an event that repeats.</param>
    protected async Task SaveAsync(string? scope = null)
    {
        await PressAsync("Global_Save");
        await FinishAsync(scope);
    }

    protected async Task FinishAsync(string? scope = null)
    {
        if (scope != null)
        {
            await PressAsync(Id + "RepeatChoice_" + scope);
            await PressAsync("Global_Validate");
        }
        await UntilAsync(() => app.popupManager.topPopup == null);
    }

    protected async Task<string?> ReadAsync(string field) => (await FindAsync<TextBox>(field)).Text;
}
