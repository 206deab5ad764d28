/*
 * Turns a drag, a key press or a value set by a screen reader into a move of the row that holds
 * the handle. The handle looks up its list when it is first attached and passes everything on to
 * it through Follow and MoveRow; the list does the moving. Peer keeps no state and asks the list
 * for the position on each call.
 */
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Automation.Provider;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.VisualTree;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>The grip at the end of a row, there in reorder mode: the row follows the pointer, or the Up and Down keys.</summary>
public class ReorderableRowHandle : Button
{
    private ReorderableList? _list;

    public ReorderableRowHandle()
    {
        Classes.AddRange(["icon", "handle"]);
        Look.SetIcon(this, Symbol.ReOrderDotsVertical);
        // The property is inherited, so the list sets it once on itself and the handles in its
        // rows appear or vanish with it.
        this[!IsVisibleProperty] = this[!ReorderableList.IsReorderModeProperty];
    }

    protected override Type StyleKeyOverride => typeof(Button);

    protected override void OnAttachedToVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnAttachedToVisualTree(e);
        // RowList takes rows out and puts them back as the user scrolls; a second Follow would
        // have each drag handled twice.
        if (_list != null)
            return;
        _list = this.FindAncestorOfType<ReorderableList>();
        _list?.Follow(new SlideableButton(this) { longClickTime = TimeSpan.Zero });
    }

    protected override void OnKeyDown(KeyEventArgs e)
    {
        // Alt with an arrow is left to Carrying, which listens on the panel.
        if (e.Key is Key.Up or Key.Down && e.KeyModifiers == KeyModifiers.None)
        {
            _list?.MoveRow(this, e.Key == Key.Up ? -1 : 1);
            // Also when the row is already first or last and Move does nothing.
            e.Handled = true;
        }
        base.OnKeyDown(e);
    }

    protected override AutomationPeer OnCreateAutomationPeer() => new Peer(this);

    /// <summary>"Move the letter, position 2 of 5": a value that a screen reader can read and change.</summary>
    private sealed class Peer(ReorderableRowHandle handle) : ControlAutomationPeer(handle), IRangeValueProvider
    {
        public bool IsReadOnly => false;

        public double Minimum => 1;

        public double Maximum => Position.count;

        public double Value => Position.index;

        public double SmallChange => 1;

        public double LargeChange => 1;

        private (int index, int count) Position => handle._list?.PositionOf(handle) ?? default;

        /// <summary>
        /// Becomes a relative step: 4 set on a row at position 2 gives +2. Carrying.Move ignores
        /// targets outside the list.
        /// </summary>
        public void SetValue(double value) => handle._list?.MoveRow(handle, (int)value - Position.index);

        protected override AutomationControlType GetAutomationControlTypeCore() => AutomationControlType.Slider;

        protected override string GetNameCore()
        {
            var row = handle.GetVisualAncestors().OfType<ListRow>().FirstOrDefault();
            // The row is named by its first visible text that is not empty.
            var texts = row?.GetVisualDescendants().OfType<TextBlock>().Where(text => text.IsEffectivelyVisible).Select(AccessibilityLabels.TextOf);
            return $"{L.Get("Accessibility_ReorderRow").Replace("%NAME%", texts?.FirstOrDefault(text => text != ""))}, {Carrying.PositionLabel(Position.index, Position.count)}";
        }
    }
}
