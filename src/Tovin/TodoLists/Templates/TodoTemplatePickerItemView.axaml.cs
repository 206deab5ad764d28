/*
 * Fills one button of the template chooser, through Init for a list template or InitAsTask for a
 * single task. Both pass through SetContent, but only Init adds lines for the tasks.
 */
using Avalonia.Controls;
using Avalonia.Media;
using FluentIcons.Common;
using static Tovin.TodoLists.UserTodoLists;
using static Tovin.TodoLists.UserTodoTemplates;

namespace Tovin.TodoLists;

/// <summary>A template to choose, with a glimpse of its tasks.</summary>
public partial class TodoTemplatePickerItemView : UserControl
{
    private const int MaxLines = 4;

    private Action? _onClick;

    public TodoTemplatePickerItemView()
    {
        InitializeComponent();
        // Subscribed once; SetContent only swaps the action that is called.
        _button.Click += (_, _) => _onClick?.Invoke();
    }

    public void Init(TodoTemplate template, Action onClick)
    {
        SetContent(template, Symbol.TaskList, onClick);
        // The line that counts the rest takes one of the four places: 4 tasks show 4 titles, while
        // 5 show 3 titles and a count of 2.
        var shown = template.items.Count <= MaxLines ? template.items.Count : MaxLines - 1;
        foreach (var item in template.items.Take(shown))
            AddLine($"• {item.title}");
        if (shown < template.items.Count)
            AddLine(L.Get("PopupChooseTodoTemplate_More").Replace("%COUNT%", $"{template.items.Count - shown}"));
    }

    public void InitAsTask(TodoItem taskTemplate, Action onClick) => SetContent(taskTemplate, Symbol.CheckboxChecked, onClick);

    private void SetContent(TodoRecord record, Symbol icon, Action onClick)
    {
        _onClick = onClick;
        _titleLabel.Text = record.title;
        (_descLabel.Text, _descLabel.IsVisible) = (record.details, !string.IsNullOrEmpty(record.details));
        Look.SetIcon(_button, icon);
    }

    /// <summary>
    /// Lines are only ever appended, so Init is for a view that has none yet.
    /// </summary>
    private void AddLine(string text) => _itemsParent.Children.Add(new TextBlock
    {
        Classes = { "Label", "soft" },
        Text = text,
        TextWrapping = TextWrapping.Wrap,
        TextTrimming = TextTrimming.CharacterEllipsis,
        MaxLines = 2,
    });
}
