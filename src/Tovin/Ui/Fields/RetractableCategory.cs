using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>A section under a heading that folds it away. The class "bare" leaves the heading out.</summary>
public class RetractableCategory : Expander
{
    public static readonly StyledProperty<object?> ActionsProperty = AvaloniaProperty.Register<RetractableCategory, object?>(nameof(Actions));

    /// <summary>The buttons at the end of the heading.</summary>
    public object? Actions { get => GetValue(ActionsProperty); set => SetValue(ActionsProperty, value); }

    protected override Type StyleKeyOverride => typeof(RetractableCategory);

    /// <summary>Opens at once, without movement.</summary>
    public void Expand() => Turn(true);

    /// <summary>Folds at once, without movement.</summary>
    public void Retract() => Turn(false);

    /// <summary>Whether the user can fold and unfold; without that there is no arrow.</summary>
    public void SetEditable(bool canEdit) => Classes.Set("fixed", !canEdit);

    private void Turn(bool open)
    {
        Classes.Add("still");
        IsExpanded = open;
        Classes.Remove("still");
    }
}
