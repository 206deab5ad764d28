/*
 * Draws one task of a template as a row: Init keeps the task with its template's id and draws it,
 * and UpdateView draws it again. Init must come first, since item is null until then.
 */
using Avalonia.Controls;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>A task in a template's card; there is nothing to tick.</summary>
public partial class TodoTemplateItemView : UserControl
{
    private string _templateId = "";
    private bool _canEdit;

    public TodoTemplateItemView()
    {
        InitializeComponent();
        // Both values are read at the click, so Init can set them later.
        _end.onEditClicked += () => AppManager.instance!.popupManager.OpenPopup<PopupEditTodoTemplateItem>().EditTodoTemplateItem(item, _templateId);
    }

    public TodoItem item { get; private set; } = null!;

    public void Init(TodoItem item, string templateId, bool canEdit)
    {
        (this.item, _templateId, _canEdit) = (item, templateId, canEdit);
        UpdateView();
    }

    public void UpdateView()
    {
        _label.Text = item.label;
        AccessibleElement.Ensure(_label).runtimeLabel = TodoRowEnd.Speak(item, null);
        _end.Show(item, _canEdit);
    }
}
