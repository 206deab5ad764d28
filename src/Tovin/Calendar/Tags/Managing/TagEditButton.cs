/*
 * A button that shows a tag and opens PopupEditTag for it. After an update it shows the changed
 * tag, and after a deletion it raises onDeleted, at which TagCategoryView takes the chip away.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using FluentIcons.Common;

namespace Tovin.Calendar;

/// <summary>A tag's chip with a pencil. The whole chip is the button that opens its editor.</summary>
public class TagEditButton : Button
{
    private readonly TagView _chip = new() { MinHeight = 40, [Look.EndIconProperty] = Symbol.Edit };
    private UserTags.Tag _tag = null!;

    public TagEditButton(UserTags.Tag tag)
    {
        (Content, Background, Padding, MinHeight, FontWeight) = (_chip, Brushes.Transparent, new Thickness(0, 4), 48, FontWeight.Normal);
        Click += (_, _) => OnEditClicked();
        Show(tag);
    }

    /// <summary>The user has deleted the tag.</summary>
    public event Action? onDeleted;

    /// <summary>
    /// Keeps the theme of Button, which Avalonia would otherwise look up under this subclass.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(Button);

    private void Show(UserTags.Tag tag)
    {
        // Replaced after each update, so that the next edit starts from the changed tag.
        _tag = tag;
        _chip.Init(tag);
        // Reads the chip's content, so it must follow the chip's Init.
        AccessibleElement.Ensure(this).runtimeLabel = $"{_chip.Content}, {L.Get("PopupEditTag_Title_Edit")}";
    }

    private void OnEditClicked()
    {
        var editor = AppManager.instance!.popupManager.OpenPopup<PopupEditTag>();
        editor.EditTag(_tag);
        editor.onTagChanged += (change, tag) =>
        {
            if (change == PopupEditTag.TagEvent.DELETED)
                onDeleted?.Invoke();
            else
                Show(tag);
        };
    }
}
