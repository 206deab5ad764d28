using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>The templates of lists, then those of single tasks: a press chooses one.</summary>
public partial class PopupChooseTodoTemplate : Popup
{
    private readonly UserTodoTemplates _templates = AppManager.instance!.userManager.todoTemplates;
    private Action<Choice>? _onChosen;

    public PopupChooseTodoTemplate()
    {
        InitializeComponent();
        _empty.onActionClicked += OnCreateTemplateClicked;
        _templates.onChanged.Listen(lifetime, ShowTemplates);
        ShowTemplates();
    }

    /// <param name="onChosen">Called at most once; see <see cref="TodoTemplateUse"/> for what follows.</param>
    public void Init(Action<Choice> onChosen) => _onChosen = onChosen;

    private void ShowTemplates()
    {
        _listParent.SetRows<TodoRecord>([.. _templates.listTemplates, .. _templates.taskTemplates], MakeRow);
        _loadState.ShowStateOf(_templates);
        _empty.IsVisible = _templates.isLoaded && !_templates.HasAnyChooseableTemplate();
    }

    private TodoTemplatePickerItemView MakeRow(TodoRecord record)
    {
        var row = new TodoTemplatePickerItemView();
        if (record is TodoItem task)
            row.InitAsTask(task, () => Choose(new Choice(null, task)));
        else
            row.Init((UserTodoTemplates.TodoTemplate)record, () => Choose(new Choice(record.id, null)));
        return row;
    }

    private void Choose(Choice choice)
    {
        if (!isOpen)
            return;
        ClosePopup();
        _onChosen?.Invoke(choice);
    }

    private void OnCreateTemplateClicked()
    {
        ClosePopup();
        AppManager.instance!.popupManager.OpenPopup<PopupEditTodoTemplate>();
    }

    /// <summary>The template of a list, by its id, or that of a single task.</summary>
    public readonly record struct Choice(string? templateId, TodoItem? taskTemplate)
    {
        public bool isStandaloneTask => taskTemplate != null;
    }
}
