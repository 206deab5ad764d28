using static Tovin.TodoLists.TodoRecord;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Reads all lists with their tasks.</summary>
public sealed class WebServiceApiTodoGetLists()
    : WebServiceApiBase<List<TodoList>>(RequestType.GET, $"/todo/lists?include_items=true", Answer.List(dic => new TodoList(dic)));

/// <summary>Reads the lists of one event with their tasks.</summary>
public sealed class WebServiceApiCalendarGetEventTodoLists(string eventId) : WebServiceApiBase<List<TodoList>>(
    RequestType.GET, $"/calendar/events/{eventId}/todo-lists?include_items=true", Answer.List(dic => new TodoList(dic)));

/// <summary>Makes a list.</summary>
public sealed class WebServiceApiTodoCreateList(TodoValues values, string? eventId)
    : WebServiceApiBase<TodoList>(RequestType.POST, $"/todo/lists", Answer.Object(dic => new TodoList(dic)), values.All(KEY_DESC).WithEvent(eventId));

/// <summary>Changes a list.</summary>
public sealed class WebServiceApiTodoUpdateList(string listId, TodoValues values, string? eventId, bool unlinks = false) : WebServiceApiBase<TodoList>(
    RequestType.PATCH, $"/todo/lists/{listId}", Answer.Object(dic => new TodoList(dic)), values.All(KEY_DESC).WithEvent(eventId, unlinks));

/// <summary>Deletes a list with its tasks.</summary>
public sealed class WebServiceApiTodoDeleteList(string listId) : WebServiceApiBase(RequestType.DELETE, $"/todo/lists/{listId}");

/// <summary>Gives the named lists the positions 0, 1 and so on.</summary>
public sealed class WebServiceApiTodoReorderLists(IEnumerable<string> listIds)
    : WebServiceApiBase(RequestType.PATCH, $"/todo/lists/reorder", TodoBodies.Order("list_ids", listIds));

/// <summary>Adds an open task to a list. Here alone the server calls its notes a description.</summary>
public sealed class WebServiceApiTodoCreateListItem(string listId, TodoValues values) : WebServiceApiBase<TodoItem>(
    RequestType.POST, $"/todo/lists/{listId}/items", Answer.Object(dic => new TodoItem(dic)), values.All(KEY_DESC).With(TodoItem.KEY_IS_DONE, false));

/// <summary>Changes a task; it stays done or open unless told.</summary>
public sealed class WebServiceApiTodoUpdateListItem(string listId, string itemId, TodoValues values, bool? isDone = null, string? eventId = null)
    : WebServiceApiBase<TodoItem>(
        RequestType.PATCH, $"/todo/lists/{listId}/items/{itemId}", Answer.Object(dic => new TodoItem(dic)),
        values.All(TodoItem.KEY_NOTES).With(TodoItem.KEY_IS_DONE, isDone).WithEvent(eventId));

/// <summary>Deletes a task.</summary>
public sealed class WebServiceApiTodoDeleteListItem(string listId, string itemId)
    : WebServiceApiBase(RequestType.DELETE, $"/todo/lists/{listId}/items/{itemId}");

/// <summary>Puts the tasks of a list in this order.</summary>
public sealed class WebServiceApiTodoReorderItems(string listId, IEnumerable<string> itemIds)
    : WebServiceApiBase(RequestType.PATCH, $"/todo/lists/{listId}/items/reorder", TodoBodies.Order("item_ids", itemIds));
