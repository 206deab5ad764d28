using static Tovin.TodoLists.TodoRecord;

namespace Tovin.TodoLists;

/// <summary>What the user says about a task, a list or a template.</summary>
/// <param name="details">The description or the notes; none when nothing was ever typed.</param>
public sealed record TodoValues(string? title, string? details, bool? isImportant)
{
    public static TodoValues Of(TodoRecord record) => new(record.title, record.details, record.isImportant);

    /// <summary>The body of a call that names all values, also missing ones.</summary>
    internal Dictionary<string, object?> All(string detailsKey) =>
        new() { [KEY_TITLE] = title, [detailsKey] = details, [KEY_IS_IMPORTANT] = isImportant };

    /// <summary>The body of a call that leaves missing values out.</summary>
    internal Dictionary<string, object?> Given(string detailsKey) => All(detailsKey).Where(pair => pair.Value != null).ToDictionary();
}

/// <summary>What the bodies of the calls hold besides.</summary>
internal static class TodoBodies
{
    extension(Dictionary<string, object?> body)
    {
        /// <summary>Adds what has a value.</summary>
        public Dictionary<string, object?> With(string key, object? value)
        {
            if (value != null)
                body[key] = value;
            return body;
        }

        /// <param name="unlinks">Without an event the link is cut, not left as it is.</param>
        public Dictionary<string, object?> WithEvent(string? eventId, bool unlinks = false)
        {
            if (unlinks)
                body[UserTodoLists.TodoList.KEY_EVENT_ID] = null;
            return body.With(UserTodoLists.TodoList.KEY_EVENT_ID, ToNumber(eventId));
        }
    }

    /// <summary>Ids travel as numbers; one that is none is left out.</summary>
    public static Dictionary<string, object?> Order(string key, IEnumerable<string> ids) => new() { [key] = ids.Select(ToNumber).OfType<object>().ToList() };

    private static long? ToNumber(string? id) => long.TryParse(id, out var number) ? number : null;
}
