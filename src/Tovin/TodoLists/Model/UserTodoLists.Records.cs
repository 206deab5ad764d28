namespace Tovin.TodoLists;

/// <summary>The records of the lists.</summary>
public sealed partial class UserTodoLists
{
    /// <summary>A list of tasks, by itself or for one event.</summary>
    public sealed class TodoList : TodoGroup
    {
        public const string KEY_EVENT_ID = "calendar_event_id";
        public const string KEY_SCOPE = "scope";

        public TodoList(Dictionary<string, object?> dic) : base(dic)
        {
            eventId = ScopeOf(DicTools.GetValueString(dic, KEY_EVENT_ID));
            scope = DicTools.GetValueString(dic, KEY_SCOPE);
            items.SortBy(item => item.position);
        }

        /// <summary>None for a list that stands by itself; never empty.</summary>
        public string? eventId { get; private set; }

        /// <summary>How far in the event's series the list reaches.</summary>
        public string? scope { get; private set; }

        public bool isSeriesScope => scope is "all" or "this_and_following";

        /// <summary>An empty list is not.</summary>
        public bool IsCompleted() => items.Count > 0 && items.TrueForAll(item => item.isDone);

        public int CountItems(bool done) => items.Count(item => item.isDone == done);

        public override void UpdateData(TodoRecord fresh)
        {
            base.UpdateData(fresh);
            var list = (TodoList)fresh;
            (eventId, scope) = (list.eventId, list.scope);
        }
    }

    /// <summary>A task. It has no date but that of its list's event.</summary>
    public sealed class TodoItem(Dictionary<string, object?> dic) : TodoRecord(dic)
    {
        public const string KEY_NOTES = "notes";
        public const string KEY_IS_DONE = "is_done";

        public string? notes { get; private set; } = DicTools.GetValueString(dic, KEY_NOTES);

        public bool isDone { get; private set; } = DicTools.GetValueBool(dic, KEY_IS_DONE);

        public override string? details => notes;

        public override void UpdateData(TodoRecord fresh)
        {
            base.UpdateData(fresh);
            var item = (TodoItem)fresh;
            (notes, isDone) = (item.notes, item.isDone);
        }
    }
}
