/*
 * Lets assistive technology fold and unfold a section through a toggle button. IsChecked is the
 * only state: Expand and Collapse set it, and its change event reports the new state to whoever
 * listens to the peer.
 */
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Automation.Provider;

namespace Tovin.Ui;

/// <summary>The heading that folds a section. A screen reader calls it expanded or collapsed, not pressed.</summary>
public sealed class FoldToggle : Avalonia.Controls.Primitives.ToggleButton
{
    /// <summary>
    /// Takes the toggle button's theme; styles are looked up by this type, and FoldToggle itself
    /// would not match them.
    /// </summary>
    protected override Type StyleKeyOverride => typeof(Avalonia.Controls.Primitives.ToggleButton);

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    private sealed class Peer : ButtonAutomationPeer, IExpandCollapseProvider
    {
        private readonly FoldToggle _toggle;

        public Peer(FoldToggle toggle)
            : base(toggle)
        {
            _toggle = toggle;
            // The event comes after the change, so the old state is worked out as the opposite: on
            // checking, Collapsed is reported as old and Expanded as new.
            toggle.IsCheckedChanged += (_, _) => RaisePropertyChangedEvent(
                ExpandCollapsePatternIdentifiers.ExpandCollapseStateProperty, StateOf(toggle.IsChecked != true), ExpandCollapseState);
        }

        public ExpandCollapseState ExpandCollapseState => StateOf(_toggle.IsChecked == true);

        public bool ShowsMenu => false;

        /// <summary>
        /// SetCurrentValue leaves a binding on IsChecked in place.
        /// </summary>
        public void Expand() => _toggle.SetCurrentValue(IsCheckedProperty, true);

        public void Collapse() => _toggle.SetCurrentValue(IsCheckedProperty, false);

        private static ExpandCollapseState StateOf(bool isOpen) => isOpen ? ExpandCollapseState.Expanded : ExpandCollapseState.Collapsed;
    }
}
