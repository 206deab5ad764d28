/*
 * Turns three text ids into a title, a body and a button. The constructor and each change of an id
 * run Show, which hands the ids to TextLocalisation and hides the parts that have none. A click on
 * the button comes out as onActionClicked.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>What stands where a list has nothing to show: the mascot, a sentence, and what fills the list.</summary>
public partial class EmptyState : UserControl
{
    public static readonly StyledProperty<string?> TitleIdProperty = AvaloniaProperty.Register<EmptyState, string?>(nameof(TitleId));
    public static readonly StyledProperty<string?> BodyIdProperty = AvaloniaProperty.Register<EmptyState, string?>(nameof(BodyId));
    public static readonly StyledProperty<string?> ActionIdProperty = AvaloniaProperty.Register<EmptyState, string?>(nameof(ActionId));

    public EmptyState()
    {
        // Comes first, because _title, _body and _action are used right after it.
        InitializeComponent();
        _action.Click += (_, _) => onActionClicked?.Invoke();
        // An id left at its default null raises no change, so this call is what hides its part.
        Show();
    }

    public event Action? onActionClicked;

    public string? TitleId { get => GetValue(TitleIdProperty); set => SetValue(TitleIdProperty, value); }

    public string? BodyId { get => GetValue(BodyIdProperty); set => SetValue(BodyIdProperty, value); }

    /// <summary>The text of the button; without one there is no button.</summary>
    public string? ActionId { get => GetValue(ActionIdProperty); set => SetValue(ActionIdProperty, value); }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == TitleIdProperty || change.Property == BodyIdProperty || change.Property == ActionIdProperty)
            Show();
    }

    private void Show()
    {
        foreach (var (part, id) in new (Control, string?)[] { (_title, TitleId), (_body, BodyId), (_action, ActionId) })
        {
            TextLocalisation.SetId(part, id);
            // Only null hides a part; an id that is empty but not null leaves it visible.
            part.IsVisible = id != null;
        }
    }
}
