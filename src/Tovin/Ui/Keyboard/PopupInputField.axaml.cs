/*
 * Moves the form row around a text box into this popup and back again. FocusInputField trades the
 * row for `_place` in the form's panel and hangs it in `_anchor`. From then on each keyboard
 * change runs FollowKeyboard, which either sets the panel's margin or schedules the closing, and
 * OnClosed undoes the trade.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.LogicalTree;

namespace Tovin.Ui;

/// <summary>Holds the row of a form just above the on-screen keyboard while it is written in. An empty place of its size stays in the form.</summary>
public partial class PopupInputField : Popup
{
    private const double Gap = 24;

    /// <summary>The keyboard goes and comes back while the row changes its place.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(0.5);

    private readonly Border _place = new();
    private readonly Latest _closing;
    private TextBox? _inputField;
    private Control? _row;

    public PopupInputField()
    {
        InitializeComponent();
        _copyButton.Click += (_, _) => OnAll(box => box.Copy());
        _pasteButton.Click += (_, _) => OnAll(box => box.Paste());
        _closing = new Latest(lifetime);
        MobileKeyboardWatcher.OnChanged.Listen(lifetime, FollowKeyboard);
    }

    public void FocusInputField(TextBox inputField)
    {
        _inputField = inputField;
        // The outermost part that still sits directly in a panel: for a box inside a Border inside
        // a StackPanel, the Border. Without such an ancestor First throws.
        _row = inputField.GetSelfAndLogicalAncestors().OfType<Control>().First(control => control.Parent is Panel);
        (_place.Width, _place.Height, _place.Margin) = (_row.Bounds.Width, _row.Bounds.Height, _row.Margin);
        // The form's Grid or DockPanel reads these from its children; without them the empty place
        // would land in another cell and the form would shift.
        foreach (var property in new AvaloniaProperty[] { Grid.RowProperty, Grid.ColumnProperty, Grid.RowSpanProperty, Grid.ColumnSpanProperty, DockPanel.DockProperty })
            _place.SetValue(property, _row.GetValue(property));
        // Comes before the Add, since a control can have only one parent.
        Exchange(_row, _place);
        _anchor.Children.Add(_row);
        if (MobileKeyboardWatcher.Height > 0) // without a keyboard it stays until the user leaves it
            FollowKeyboard();
        UpdateLayout();
        inputField.Focus();
    }

    public void ShowCopyPasteButton(bool show) => _copyButton.IsVisible = _pasteButton.IsVisible = show;

    protected override void OnClosed()
    {
        if (_row != null)
        {
            // Frees the row from `_anchor` first, or the form's panel could not take it back.
            _anchor.Children.Clear();
            Exchange(_place, _row);
        }
    }

    private static void Exchange(Control former, Control next)
    {
        var siblings = ((Panel)former.Parent!).Children;
        siblings[siblings.IndexOf(former)] = next;
    }

    private void FollowKeyboard()
    {
        // A keyboard that returns within the half second thereby cancels the pending close.
        _closing.Stop();
        if (MobileKeyboardWatcher.Height <= 0)
        {
            _closing.After(Patience, ClosePopup);
            return;
        }
        panel!.VerticalAlignment = VerticalAlignment.Bottom;
        panel.Margin = new Thickness(0, 0, 0, MobileKeyboardWatcher.Height + Gap);
    }

    private void OnAll(Action<TextBox> action)
    {
        // With everything selected, Copy takes the whole text and Paste replaces it.
        _inputField?.SelectAll();
        if (_inputField != null)
            action(_inputField);
    }
}
