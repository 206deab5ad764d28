using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>A type of alert in the settings. One of the user's own can be deleted.</summary>
public partial class AlertTypeRow : Border
{
    public AlertTypeRow() => InitializeComponent();

    protected override Type StyleKeyOverride => typeof(Border);

    public AlertTypeRow SetData(AlertType type, Action<AlertType> onSelect, Action<AlertType> onDelete)
    {
        _mainButton.Content = type.DisplayName();
        _mainButton.Click += (_, _) => onSelect(type);
        _deleteButton.IsVisible = type is { Builtin: false, Id: > 0 };
        _deleteButton.Click += (_, _) => onDelete(type);
        AccessibleElement.Ensure(_deleteButton).runtimeLabel = $"{L.Get("MenuAlertDefaults_Delete")} {type.DisplayName()}";
        return this;
    }
}
