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
        _listParent.Children.Clear();
        foreach (var template in _templates.listTemplates)
            AddRow().Init(template, () => Choose(new Choice(template.id, null)));
        foreach (var task in _templates.taskTemplates)
            AddRow().InitAsTask(task, () => Choose(new Choice(null, task)));
        _loadState.ShowStateOf(_templates);
        _empty.IsVisible = _templates.isLoaded && _listParent.Children.Count == 0;
    }

    private TodoTemplatePickerItemView AddRow()
    {
        var row = new TodoTemplatePickerItemView();
        _listParent.Children.Add(row);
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
