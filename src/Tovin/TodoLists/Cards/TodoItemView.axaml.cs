using Avalonia.Controls;
using Avalonia.Media;
using Tovin.Calendar;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>A task in a list's card: ticked here, changed in its editor.</summary>
public partial class TodoItemView : UserControl
{
    private string _todoListId = "";
    private bool _canEdit;

    public TodoItemView()
    {
        InitializeComponent();
        _toggle.OnUserChange(isOn =>
        {
            ShowDone();
            onToggled?.Invoke(isOn);
        });
        _end.onEditClicked += () => AppManager.instance!.popupManager.OpenPopup<PopupEditTodoItem>().EditTodoItem(item, _todoListId);
    }

    /// <summary>The user has ticked or unticked it; that is shown already.</summary>
    public event Action<bool>? onToggled;

    public TodoItem item { get; private set; } = null!;

    public bool isSelected => _toggle.IsChecked == true;

    public void Init(TodoItem item, string todoListId, bool canEdit, CalendarItem? linkedEvent)
    {
        (this.item, _todoListId, _canEdit) = (item, todoListId, canEdit);
        _toggle.IsEnabled = canEdit;
        UpdateView(linkedEvent);
    }

    /// <summary>Shows the task as it is now. While a tick is on its way to the server, the last press stays.</summary>
    public void UpdateView(CalendarItem? linkedEvent)
    {
        _label.Text = item.label;
        Look.SetDetail(_toggle, linkedEvent?.GetEventSummaryLine());
        AccessibleElement.Ensure(_toggle).runtimeLabel = TodoRowEnd.Speak(item, linkedEvent);
        _end.Show(item, _canEdit);
        _toggle.SetValue(AppManager.instance!.account.presses.GetValueOrDefault(item, item.isDone));
        ShowDone();
    }

    private void ShowDone()
    {
        _label.TextDecorations = isSelected ? TextDecorations.Strikethrough : null;
        _label.Classes.Set("soft", isSelected);
    }
}
