using Avalonia;
using Avalonia.Controls;
using Tovin.Calendar;

namespace Tovin.TodoLists;

/// <summary>The end of a task's row or a card's heading: the star, and the pencil that gives way to a handle in reorder mode.</summary>
public partial class TodoRowEnd : UserControl
{
    private ReorderableRowHandle? _dragHandle;

    public TodoRowEnd()
    {
        InitializeComponent();
        _editButton.Click += (_, _) =>
        {
            ReorderableList.CommitActive();
            onEditClicked?.Invoke();
        };
    }

    public event Action? onEditClicked;

    /// <summary>What a screen reader says for a record; the star is only seen.</summary>
    public static string Speak(TodoRecord record, CalendarItem? linkedEvent) =>
        string.Join(", ", new[] { record.label, record.isImportant ? L.Get("TodoLists_Important") : null, linkedEvent?.GetSpokenSummary() }.OfType<string>());

    public void Show(TodoRecord record, bool canEdit)
    {
        _importantIcon.IsVisible = record.isImportant;
        if (!canEdit)
            _parts.Children.Remove(_editButton);
        AccessibleElement.Ensure(_editButton).runtimeLabel = L.Get("TodoLists_Edit").Replace("%TITLE%", record.title);
    }

    /// <summary>The handle is made when it is first needed: most rows are never moved.</summary>
    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == ReorderableList.IsReorderModeProperty && _dragHandle == null)
            _parts.Children.Add(_dragHandle = new ReorderableRowHandle());
    }
}
