using static Tovin.TodoLists.TodoRecord;
using static Tovin.TodoLists.UserTodoLists;
using static Tovin.TodoLists.UserTodoTemplates;

namespace Tovin.TodoLists;

/// <summary>Reads all templates with their tasks.</summary>
public sealed class WebServiceApiTodoGetTemplates()
    : WebServiceApiBase<List<TodoTemplate>>(RequestType.GET, $"/todo/templates?include_items=true", Answer.List(dic => new TodoTemplate(dic)));

/// <summary>Makes an empty template.</summary>
public sealed class WebServiceApiTodoCreateTemplate(TodoValues values)
    : WebServiceApiBase<TodoTemplate>(RequestType.POST, $"/todo/templates", Answer.Object(dic => new TodoTemplate(dic)), values.Given(KEY_DESC));

/// <summary>Makes a template with the title and the tasks of a list.</summary>
public sealed class WebServiceApiTodoConvertListToTemplate(string listId)
    : WebServiceApiBase<TodoTemplate>(RequestType.POST, $"/todo/lists/{listId}/to-template", Answer.Object(dic => new TodoTemplate(dic)), []);

/// <summary>Changes a template.</summary>
public sealed class WebServiceApiTodoUpdateTemplate(string templateId, TodoValues values) : WebServiceApiBase<TodoTemplate>(
    RequestType.PATCH, $"/todo/templates/{templateId}", Answer.Object(dic => new TodoTemplate(dic)), values.Given(KEY_DESC));

/// <summary>Deletes a template with its tasks.</summary>
public sealed class WebServiceApiTodoDeleteTemplate(string templateId) : WebServiceApiBase(RequestType.DELETE, $"/todo/templates/{templateId}");

/// <summary>Adds a task at the end of a template.</summary>
public sealed class WebServiceApiTodoCreateTemplateItem(string templateId, TodoValues values) : WebServiceApiBase<TodoItem>(
    RequestType.POST, $"/todo/templates/{templateId}/items", Answer.Object(dic => new TodoItem(dic)), values.Given(TodoItem.KEY_NOTES));

/// <summary>Changes a task of a template.</summary>
public sealed class WebServiceApiTodoUpdateTemplateItem(string templateId, string itemId, TodoValues values) : WebServiceApiBase<TodoItem>(
    RequestType.PATCH, $"/todo/templates/{templateId}/items/{itemId}", Answer.Object(dic => new TodoItem(dic)), values.Given(TodoItem.KEY_NOTES));

/// <summary>Deletes a task of a template.</summary>
public sealed class WebServiceApiTodoDeleteTemplateItem(string templateId, string itemId)
    : WebServiceApiBase(RequestType.DELETE, $"/todo/templates/{templateId}/items/{itemId}");

/// <summary>Makes a list from a template; without a title it takes the template's.</summary>
public sealed class WebServiceApiTodoApplyTemplate(string templateId, string? title, string? eventId)
    : WebServiceApiBase(RequestType.POST, $"/todo/templates/{templateId}/apply", new TodoValues(title, null, null).Given(KEY_DESC).WithEvent(eventId));
