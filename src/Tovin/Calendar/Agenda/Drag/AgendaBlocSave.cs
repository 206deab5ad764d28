namespace Tovin.Calendar;

/// <summary>Saves a dropped event, and says so when it had to go back.</summary>
internal static class AgendaBlocSave
{
    /// <param name="onDecided">The calendar has the event at its new place, or the user has thought better of it.</param>
    public static void Start(EventMove move, Action onDecided)
    {
        var app = AppManager.instance!;
        var isFeedEvent = app.calendarManager.GetSourceFromId(move.item.sourceId) is { isInternal: false };
        if (move.item.recurrence == null || isFeedEvent) // of a feed's series only one occurrence can be moved
        {
            Save(null);
            onDecided();
            return;
        }
        ScopeQuestion.Ask(scope => Save(scope.ToString())).onClosed += onDecided;

        void Save(string? scope) => app.Run(() => SaveAsync(app, move, scope));
    }

    private static async Task SaveAsync(AppManager app, EventMove move, string? scope)
    {
        var sign = new FailureSign { title = move.item.titleWithOverride, textId = "AgendaBloc_NotMoved_Body" };
        if (!await app.SaveInBackgroundAsync(app.calendarManager.MoveEventAsync(move.item, move.start, move.end, scope), sign))
            return;
        var range = AccessibilityLabels.SpokenRange(move.start, move.end, false);
        AccessibilityManager.Announce(string.Format(L.Get("AgendaBloc_Moved"), range), nameof(AgendaBlocDrag));
    }
}
