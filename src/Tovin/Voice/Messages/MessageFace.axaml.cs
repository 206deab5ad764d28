using Avalonia;
using Avalonia.Controls;

namespace Tovin.Voice;

/// <summary>What written and recorded messages show alike: the words, which a press shows in large letters, then edit and delete.</summary>
public partial class MessageFace : UserControl
{
    /// <summary>With less than this for the words at the usual text size, the two buttons go below them.</summary>
    private const double WordsWidth = 150;
    private const double ActionsWidth = 88;

    public MessageFace()
    {
        InitializeComponent();
        _bkgButton.Click += (_, _) => Shell.current!.popups.OpenPopup<PopupShowMessage>().Init(_title.Text);
        _editButton.Click += (_, _) => onEditClicked?.Invoke();
        _deleteButton.Click += (_, _) => onDeleteClicked?.Invoke();
    }

    public event Action? onEditClicked;

    public event Action? onDeleteClicked;

    internal Button words => _bkgButton;

    /// <summary>Shows the words, or for none the text of that id, and answers with what stands there.</summary>
    public string Show(string? text, string emptyId)
    {
        var isEmpty = string.IsNullOrWhiteSpace(text);
        var shown = _title.Text = isEmpty ? L.Get(emptyId) : text!;
        _title.Classes.Set("soft", isEmpty);
        AccessibleElement.Ensure(_bkgButton).labelKey = "MessageFace_Show";
        AccessibleElement.Ensure(_editButton).labelKey = "Global_Edit";
        AccessibleElement.Ensure(_deleteButton).labelKey = "MessageFace_Delete";
        foreach (var button in new[] { _bkgButton, _editButton, _deleteButton })
            AccessibleElement.Ensure(button).valueGetter = () => shown;
        return shown;
    }

    protected override Size MeasureOverride(Size available)
    {
        var isNarrow = available.Width - ActionsWidth < WordsWidth * UITextStyleManager.scale;
        Grid.SetColumnSpan(_bkgButton, isNarrow ? 2 : 1);
        Grid.SetRow(_actions, isNarrow ? 1 : 0);
        return base.MeasureOverride(available);
    }
}
