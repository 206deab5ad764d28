using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Social;

/// <summary>A name to tick: a friend for a group, or a category for a contact.</summary>
public class SelectableFriendRow : Decorator
{
    public SelectableFriendRow() => Child = Toggle;

    /// <summary>The id of the person or of the category.</summary>
    public int UserId { get; private set; }

    public bool IsSelected => Toggle.IsChecked == true;

    public CheckBox Toggle { get; } = new() { HorizontalAlignment = HorizontalAlignment.Stretch };

    public void SetData(int id, string? name, bool selected) => (UserId, Toggle.Content, Toggle.IsChecked) = (id, name, selected);
}
