using static Tovin.TodoLists.UserTodoLists;
using static Tovin.TodoLists.UserTodoTemplates;

namespace Tovin.TodoLists;

/// <summary>The card of one template. It follows the user's templates by itself.</summary>
public sealed class TodoTemplateView : TodoCard
{
    private readonly AppManager _app = AppManager.instance!;
    private TodoTemplate _template = null!;

    public TodoTemplateView()
    {
        _addItemButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupEditTodoTemplateItem>().InitNewTodoTemplateItem(id);
        _end.onEditClicked += () => _app.popupManager.OpenPopup<PopupEditTodoTemplate>().EditTodoTemplate(_template);
        _rows.SetEnabled(false);
    }

    public string id => _template.id;

    /// <summary>Once, right after the card is made.</summary>
    public void Init(TodoTemplate template, bool canEdit, bool expand)
    {
        _template = template;
        InitFrame(canEdit, expand);
        // Drawing at once on attaching makes up for changes that came while the card was not
        // listening.
        this.WhileAttached(lifetime =>
        {
            _app.userManager.todoTemplates.onChanged.Listen(lifetime, UpdateView);
            UpdateView();
        });
    }

    protected override void ShowRows()
    {
        // The rows are matched to the tasks first, then each one is drawn, so that a row made
        // earlier shows its task's present text.
        _rows.UpdateRows(_template.items, MakeRow);
        foreach (var row in _rows.madeRows.Cast<TodoTemplateItemView>())
            row.UpdateView();
    }

    private void UpdateView() => Show(_template, null);

    private TodoTemplateItemView MakeRow(TodoItem item)
    {
        var row = new TodoTemplateItemView();
        row.Init(item, id, canEdit);
        return row;
    }
}
