using Avalonia.Controls;
using Tovin.Calendar;

namespace Tovin.TodoLists;

/// <summary>The frame of a list or a template: a heading that folds it, a row for each task, and the button that adds one.</summary>
public abstract partial class TodoCard : UserControl
{
    private AccessibleElement? _spokenHeading;
    private string? _spokenName;

    protected TodoCard()
    {
        InitializeComponent();
        _category.TemplateApplied += (_, e) =>
        {
            _spokenHeading = AccessibleElement.Ensure(e.NameScope.Get<Control>("PART_Toggle"));
            _spokenHeading.runtimeLabel = _spokenName;
        };
        _category.Content = null; // most cards stay folded, and then cost no more than their heading
        _category.Expanding += (_, _) =>
        {
            _category.Content = _body;
            ShowRows();
        };
    }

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

    /// <summary>Brings the rows up to date; called only once the card has been open.</summary>
    protected abstract void ShowRows();

    protected void Show(TodoGroup group, CalendarItem? linkedEvent)
    {
        if (_category.Content != null)
            ShowRows();
        _label.Text = group.label;
        (_dateLabel.Text, _dateLabel.IsVisible) = (linkedEvent?.GetEventSummaryLine(), linkedEvent != null);
        _end.Show(group, canEdit);
        _spokenName = TodoRowEnd.Speak(group, linkedEvent);
        _spokenHeading?.runtimeLabel = _spokenName;
        AccessibleElement.Ensure(_addItemButton).valueGetter = () => _label.Text;
        _rows.SetSubject(isHeaderHidden ? "" : group.label);
    }
}
