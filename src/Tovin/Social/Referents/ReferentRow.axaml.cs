/*
 * Shows a name above a role and runs the caller's action on a click; the single click handler
 * reads the current action, so SetData can be called again.
 */
using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>A name with a second line, and perhaps a button that removes the person.</summary>
public partial class ReferentRow : Border
{
    private Action? _onDelete;

    public ReferentRow()
    {
        InitializeComponent();
        _deleteButton.Click += (_, _) => _onDelete?.Invoke();
    }

    protected override Type StyleKeyOverride => typeof(Border);

    public ReferentRow SetData(string? name, string role, Action? onDelete = null)
    {
        (_nameLabel.Text, _roleLabel.Text, _onDelete) = (name, role, onDelete);
        // Without an action the button is hidden, and an earlier action is dropped.
        _deleteButton.IsVisible = onDelete != null;
        AccessibleElement.Ensure(_deleteButton).runtimeLabel = $"{L.Get("MenuReferents_Delete_Confirm")} {name}";
        return this;
    }
}
