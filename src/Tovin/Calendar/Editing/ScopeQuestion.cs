using static Tovin.Calendar.CalendarRecurrence;

namespace Tovin.Calendar;

/// <summary>Asks how far a change of a repeating event reaches.</summary>
public static class ScopeQuestion
{
    private const string Id = "PopupCalendarEvent_RepeatChoice_";
    private const string SeveralId = "PopupAgendaEventGroup_RepeatChoice_";

    private static readonly string[] Labels = ["Single", "ThisAndFollowing", "All"];

    /// <param name="onChosen">Not called when the user leaves the question without an answer.</param>
    /// <param name="narrowest">The first scope offered, which is also the one proposed.</param>
    public static PopupChoice Ask(Action<Scope> onChosen, string bodyId = Id + "Body", Scope narrowest = Scope.single) =>
        Open(Id, bodyId, narrowest, onChosen);

    /// <summary>The same question about several events at once.</summary>
    public static void AskForSeveral(Action<Scope> onChosen) => Open(SeveralId, Id + "Body", Scope.single, onChosen);

    private static PopupChoice Open(string id, string bodyId, Scope narrowest, Action<Scope> onChosen)
    {
        var question = AppManager.instance!.popupManager.OpenPopup<PopupChoice>();
        string[] choices = [.. Labels.Skip((int)narrowest).Select(label => L.Get(id + label))];
        question.Init(L.Get(id + "Title"), L.Get(bodyId), choices, 0, (index, _) => onChosen(narrowest + index), validOnChoice: false);
        return question;
    }
}
