using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Does to the agenda what the user has confirmed. Of a series only the one occurrence changes.</summary>
sealed class AgendaActions(Database db, EventEditor editor, Annotations annotations)
{
    /// <returns>False when the event is no longer there.</returns>
    public async Task<bool> TryCarryOutAsync(int accountId, PendingAction action)
    {
        var (title, eventId, start, end, points) = action.Params;
        if (action.Action == PendingAction.Create)
        {
            await editor.CreateAsync(accountId, new(title, Start: start, End: end));
            return true;
        }
        var row = await db.CalendarEvents.FirstOrDefaultAsync(row =>
            row.Id == eventId && row.AccountId == accountId && !row.IsGap && row.Source!.DisabledReason != DisabledReason.User);
        if (row is null)
            return false;
        await (action.Action switch
        {
            PendingAction.Update => editor.ChangeAsync(row, new(Start: start, End: end)),
            PendingAction.Delete => editor.DeleteAsync(row, Reach.Single),
            _ => annotations.ChangeAsync(row, series: null, new(EnergyPoints: new(points))),
        });
        return true;
    }
}
