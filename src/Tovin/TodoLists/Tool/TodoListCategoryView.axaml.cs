using Avalonia.Controls;

namespace Tovin.TodoLists;

/// <summary>A section of the tool: its heading, the single tasks, then the cards of the lists. Without any it is not seen.</summary>
public partial class TodoListCategoryView : UserControl
{
    public TodoListCategoryView() => InitializeComponent();

    /// <summary>The cards that have a heading.</summary>
    public ReorderableList lists => _lists;

    public Panel firstRows => _tasks.IsVisible ? _tasks : _lists;

    /// <param name="labelId">None for a section without heading.</param>
    public void SetLabel(string? labelId)
    {
        TextLocalisation.SetId(_label, labelId);
        _label.IsVisible = labelId != null;
    }

    /// <summary>Scrolls to the card of a list or template; none when it is not here.</summary>
    public TodoCard? Reveal(TodoGroup? group)
    {
        UpdateLayout(); // the lists of a section that has just appeared are not in the window yet
        return (_tasks.Reveal(group) ?? _lists.Reveal(group)) as TodoCard;
    }

    /// <summary>Cards that are there already stay as the user left them.</summary>
    public void Show<T>(IReadOnlyList<T> holders, IReadOnlyList<T> groups, Func<T, Control> makeCard) where T : TodoGroup
    {
        (_tasks.IsVisible, _lists.IsVisible) = (holders.Count > 0, groups.Count > 0);
        IsVisible = _tasks.IsVisible || _lists.IsVisible;
        _tasks.UpdateRows(holders, makeCard);
        _lists.UpdateRows(groups, makeCard);
    }
}
