using Tovin.Accounts;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>The signed-in user's templates, in the order in which they came.</summary>
public sealed class UserTodoTemplates(Account account) : TodoStore<UserTodoTemplates.TodoTemplate>(account)
{
    /// <summary>Marks the template whose tasks are the templates of single tasks. The user never sees it as a template.</summary>
    public const string STANDALONE_TEMPLATE_TITLE = "__standalone_task_templates__";

    public IReadOnlyList<TodoTemplate> todoTemplates => records;

    public List<TodoTemplate> listTemplates => records.FindAll(template => !IsHiddenTemplate(template));

    public IReadOnlyList<TodoItem> taskTemplates => GetStandaloneTasksTemplate()?.items ?? [];

    public static bool IsHiddenTemplate(TodoTemplate? template) => template?.title == STANDALONE_TEMPLATE_TITLE;

    public TodoTemplate? GetTodoTemplateFromId(string? id) => records.WithId(id);

    public TodoTemplate? GetTodoTemplateFromName(string name) => records.Find(template => template.title == name);

    public TodoTemplate? GetStandaloneTasksTemplate() => records.Find(IsHiddenTemplate);

    public bool HasAnyChooseableTemplate() => listTemplates.Count + taskTemplates.Count > 0;

    public Task<bool> DeleteTemplateAsync(TodoTemplate template) => DeleteAsync(new WebServiceApiTodoDeleteTemplate(template.id), template.id, records, template.id);

    public Task<bool> DeleteItemAsync(TodoItem item, string templateId) =>
        DeleteAsync(new WebServiceApiTodoDeleteTemplateItem(templateId, item.id), templateId, GetTodoTemplateFromId(templateId)?.items, item.id);

    protected override WebServiceBase<List<TodoTemplate>> MakeFetch() => new WebServiceApiTodoGetTemplates();

    /// <summary>A list to make others from.</summary>
    public sealed class TodoTemplate(Dictionary<string, object?> dic) : TodoGroup(dic);
}
