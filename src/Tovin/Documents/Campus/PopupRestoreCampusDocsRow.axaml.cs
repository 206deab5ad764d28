/*
 * Shows one hidden document's title and hands its id to the given callback when the button is
 * pressed.
 */
using Avalonia.Automation;
using Avalonia.Controls;

namespace Tovin.Documents;

/// <summary>A hidden document with the button that brings it back.</summary>
public partial class PopupRestoreCampusDocsRow : UserControl
{
    public PopupRestoreCampusDocsRow() => InitializeComponent();

    public string DocId { get; private set; } = "";

    /// <summary>
    /// Call it once per row: a second call would add a second click handler beside the first.
    /// </summary>
    public PopupRestoreCampusDocsRow Init(string id, string? title, Action<string> onRestore)
    {
        (DocId, _titleLabel.Text) = (id, title);
        AutomationProperties.SetName(_restoreButton, $"{L.Get("PopupRestoreCampusDocs_RestoreOne")}, {title}");
        _restoreButton.Click += (_, _) => onRestore(id);
        return this;
    }
}
