using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Rows that the user can put in another order. A long press, the first move or the right mouse button begins the reorder
/// mode, in which every row shows its handle, and another long press ends it. Whatever way the user leaves it, the owner is
/// told to save the new order.
/// </summary>
public class ReorderableList : RowList
{
    /// <summary>Known to everything in the rows, so that handles can come and other buttons make room for them.</summary>
    public static readonly AttachedProperty<bool> IsReorderModeProperty =
        AvaloniaProperty.RegisterAttached<ReorderableList, Control, bool>("IsReorderMode", inherits: true);

    private readonly Carrying _carrying;

    /// <summary>The way in for the keyboard and for screen readers; seen only while it has the focus.</summary>
    private readonly Button _entry = new() { Classes = { "skip" }, TabIndex = 0, ZIndex = 2 };

    private bool _isChanged;
    private bool _wasReorderMode;

    public ReorderableList()
    {
        SetValue(IsReorderModeProperty, false); // not that of a list around this one
        _carrying = new Carrying(this);
        _carrying.onStart += () =>
        {
            _wasReorderMode = isReorderMode;
            EnterReorderMode();
        };
        _carrying.onHeld += () =>
        {
            if (_wasReorderMode)
                Commit();
        };
        _carrying.onReordered += (from, to) =>
        {
            _isChanged = true;
            onReordered?.Invoke(from, to);
        };
        ContextRequested += OnContextRequested;
        KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Local); // the entry comes before these rows, not before the whole window
        TextLocalisation.SetId(_entry, "Accessibility_Reorder");
        _entry.Click += (_, _) =>
        {
            EnterReorderMode();
            UpdateLayout();
            this.FindDescendantOfType<ReorderableRowHandle>()?.Focus(NavigationMethod.Tab);
        };
        LogicalChildren.Add(_entry);
        VisualChildren.Add(_entry);
    }

    /// <summary>A list has entered the mode, or the last one has left it.</summary>
    public static Signal<bool> onAnyModeChanged { get; } = new();

    /// <summary>A row has been moved, from one index to another.</summary>
    public event Action<int, int>? onReordered;

    /// <summary>The user has finished, and rows were moved: the order is to be saved.</summary>
    public event Action? onCommit;

    /// <summary>The one list in reorder mode.</summary>
    public static ReorderableList? Active { get; private set; }

    public bool isReorderMode => Active == this;

    /// <summary>Ends the reorder mode wherever it is on, and has the order saved.</summary>
    public static void CommitActive() => Active?.Commit();

    public static bool GetIsReorderMode(Control control) => control.GetValue(IsReorderModeProperty);

    /// <summary>Tells the list from others on the same screen, for a screen reader.</summary>
    public void SetSubject(string subject) => AccessibleElement.Ensure(_entry).valueGetter = () => subject;

    public void SetEnabled(bool isEnabled)
    {
        if (!isEnabled)
            Commit();
        _carrying.isEnabled = isEnabled;
        ShowEntry();
    }

    public void EnterReorderMode()
    {
        if (isReorderMode || !_carrying.isEnabled)
            return;
        CommitActive();
        SetMode(this);
        AccessibilityManager.Announce(L.Get("Accessibility_ReorderModeOn"));
    }

    public void Commit()
    {
        if (!isReorderMode)
            return;
        _carrying.Drop(true);
        var focused = TopLevel.GetTopLevel(this)?.FocusManager?.GetFocusedElement();
        SetMode(null);
        if (focused is Control { IsEffectivelyVisible: false })
            _entry.Focus(); // not lost with the handle or the "Done" button that had it
        if (!_isChanged)
            return;
        _isChanged = false;
        onCommit?.Invoke();
    }

    /// <summary>Moves the row that holds this control up or down.</summary>
    public void MoveRow(Control part, int delta) => _carrying.Move(RowOf(part), IndexOf(RowOf(part)) + delta);

    /// <summary>The place of the row that holds this control, from 1, and the number of rows.</summary>
    public (int index, int count) PositionOf(Control part) => (IndexOf(RowOf(part)) + 1, count);

    internal void Follow(SlideableButton surface) => _carrying.Follow(surface);

    protected override void OnRowsChanged()
    {
        base.OnRowsChanged();
        ShowEntry();
    }

    protected override Size MeasureOverride(Size available)
    {
        _entry.Measure(available);
        return base.MeasureOverride(available);
    }

    protected override Size ArrangeOverride(Size final)
    {
        _entry.Arrange(new Rect(final.Width - _entry.DesiredSize.Width, 0, _entry.DesiredSize.Width, _entry.DesiredSize.Height));
        return base.ArrangeOverride(final);
    }

    /// <summary>Another tab or new rows around it have taken the list away.</summary>
    protected override void OnDetachedFromVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnDetachedFromVisualTree(e);
        Commit();
    }

    private Control RowOf(Control part) => part.GetSelfAndVisualAncestors().OfType<Control>().First(control => control.Parent == this);

    private void SetMode(ReorderableList? active)
    {
        Active = active;
        SetValue(IsReorderModeProperty, isReorderMode);
        ShowEntry();
        onAnyModeChanged.Raise(isReorderMode);
    }

    private void ShowEntry() => _entry.IsVisible = _carrying.isEnabled && !isReorderMode && count > 1;

    private void OnContextRequested(object? sender, ContextRequestedEventArgs e)
    {
        if (!_carrying.isEnabled)
            return;
        e.Handled = true;
        if (_carrying.isPressed)
            return; // a finger is held here: the long press follows
        if (isReorderMode)
            Commit();
        else
            EnterReorderMode();
    }
}
