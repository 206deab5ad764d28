using Avalonia.Controls;

namespace Tovin.TodoLists;

/// <summary>The frame of a list or a template: a heading that folds it, a row for each task, and the button that adds one.</summary>
public partial class TodoCard : UserControl
{
    public TodoCard() => InitializeComponent();

    public bool isExpanded => _category.IsExpanded;

    protected bool canEdit { get; private set; }

    protected bool isHeaderHidden { get; private set; }

    /// <summary>Without the heading the tasks look like single ones, and none can be added here.</summary>
    public void SetHeaderHidden(bool hidden)
    {
        isHeaderHidden = hidden;
        _category.Classes.Set("bare", hidden);
        _addItemButton.IsVisible = canEdit && !hidden;
    }

    public void Expand() => _category.Expand();

    /// <summary>Opens the card and takes the keyboard to where its next task is added.</summary>
    public void GoToAddItem()
    {
        Expand();
        UpdateLayout();
        _addItemButton.Focus();
    }

    protected void InitFrame(bool editable, bool expand)
    {
        canEdit = editable;
        _category.SetEditable(editable);
        SetHeaderHidden(isHeaderHidden);
        if (expand)
            Expand();
    }

    protected void ShowHeader(TodoGroup group, string? eventLine)
    {
        _label.Text = group.label;
        (_dateLabel.Text, _dateLabel.IsVisible) = (eventLine, eventLine != null);
        _end.Show(group, canEdit);
        AccessibleElement.Ensure(_category).runtimeLabel = isHeaderHidden ? null : TodoRowEnd.Speak(group, eventLine);
    }
}
