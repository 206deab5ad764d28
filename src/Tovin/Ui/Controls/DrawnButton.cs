using Avalonia;
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>
/// A button that draws itself, for pages that hold hundreds of them. What a screen reader says is only put together when it asks.
/// </summary>
public abstract class DrawnButton : Button
{
    static DrawnButton() => TemplateProperty.OverrideDefaultValue<DrawnButton>(null);

    internal abstract string spokenLabel { get; }

    /// <summary>What the button stands for has changed.</summary>
    protected void Refresh()
    {
        InvalidateVisual();
        (ControlAutomationPeer.FromElement(this) as Peer)?.Refresh();
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == IsPointerOverProperty)
            InvalidateVisual();
    }

    private sealed class Peer(DrawnButton owner) : ButtonAutomationPeer(owner)
    {
        public void Refresh() => RaisePropertyChangedEvent(AutomationElementIdentifiers.NameProperty, null, GetName());

        protected override string GetNameCore() => owner.spokenLabel;
    }
}
