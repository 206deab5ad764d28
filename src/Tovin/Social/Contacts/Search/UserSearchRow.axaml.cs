using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>A name with the button that adds the person, or that says why it does not.</summary>
public partial class UserSearchRow : UserControl
{
    private Action? _onAdd;

    public UserSearchRow()
    {
        InitializeComponent();
        _addButton.Click += (_, _) => _onAdd?.Invoke();
    }

    public void SetData(UserSearchResult hit, Action<UserSearchResult> onAdd)
    {
        _onAdd = () => onAdd(hit);
        _nameLabel.Text = hit.DisplayName;
    }

    /// <summary>Without a text the person can be added.</summary>
    public void SetLinkedState(string? locKey)
    {
        TextLocalisation.SetId(_addButton, locKey ?? "MenuAddFriend_Add");
        _addButton.IsEnabled = locKey == null;
        AccessibleElement.Ensure(_addButton).valueGetter = () => _nameLabel.Text;
    }
}
