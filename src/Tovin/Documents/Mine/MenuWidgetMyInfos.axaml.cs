/*
 * Lists the user's documents that are not campus infos and opens the popup to add one. The
 * constructor draws what is known and then fetches; the end of the fetch and each announced change
 * of the list draw again. _shownIds holds the ids of the last known list, by which InstantiateDocs
 * recognises a single new document and scrolls to it.
 */
using Avalonia.Controls;

namespace Tovin.Documents;

/// <summary>The user's personal documents.</summary>
public partial class MenuWidgetMyInfos : MenuWidgetBase
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly UserDocuments _userDocs;
    private HashSet<string?>? _shownIds;

    public MenuWidgetMyInfos()
    {
        InitializeComponent();
        GuideAnchors.Register(this, "AddButton", _addDocButton);
        _addDocButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupDocument>().HideCampusSelector();
        _userDocs = _app.userManager.docs;
        _userDocs.onListChangedAction.Listen(lifetime, InstantiateDocs);
        InstantiateDocs();
        Run(RefreshAsync);
    }

    /// <summary>What is known can be used meanwhile: it may be needed at once, with the server far away.</summary>
    private async Task RefreshAsync()
    {
        if (!_userDocs.isKnown)
            _notice.ShowLoading(lifetime);
        await _app.userManager.FetchDocumentsAsync().WaitAsync(closing);
        InstantiateDocs();
        if (!_userDocs.isKnown)
            _notice.ShowFailure(() => Run(RefreshAsync));
    }

    private void InstantiateDocs()
    {
        var docs = _userDocs.docList.Where(doc => !doc.IsCampusInfo).ToList();
        _docsParent.Show(docs);
        _emptyLabel.IsVisible = _userDocs.isKnown && docs.Count == 0;
        GuideAnchors.Register(this, "List", _docsParent.tiles.FirstOrDefault());
        // An unknown list must not reach _shownIds, or the documents loaded next would pass for
        // new ones.
        if (!_userDocs.isKnown)
            return;
        _notice.Hide();
        // While _shownIds is null the comparison yields null, not false, so nothing is new on the
        // first known list. Two or more new documents at once do not match the pattern, and the
        // view stays where it is.
        if (_docsParent.tiles.Where(tile => _shownIds?.Contains(tile.doc.id) == false).ToList() is [var added])
        {
            GuideAnchors.Register(this, "NewDoc", added);
            // The new tile has no position until the layout has run, and BringIntoView needs one.
            UpdateLayout();
            added.BringIntoView();
        }
        // Replaced only after the comparison above, which needs the former ids.
        _shownIds = [.. docs.Select(doc => doc.id)];
    }
}
