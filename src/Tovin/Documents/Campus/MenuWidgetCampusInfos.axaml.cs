/*
 * Shows the campus documents in two sections, those of the establishment and those of the user.
 * Refresh draws what is already known, then starts one fetch for each section and draws again when
 * it ends. A changed list or language only redraws, while changed features or a submitted document
 * fetch again. InstantiateDocs does the drawing for all of these, and a rebuilt section calls
 * RegisterFirstTile, so that the guide's anchor moves to the tile that is now first.
 */
using Avalonia.Controls;

namespace Tovin.Documents;

/// <summary>What there is to know about the campus: from the establishment, and from the user.</summary>
public partial class MenuWidgetCampusInfos : MenuWidgetBase, ITextLocalizer
{
    public const string PREF_COLLAPSED_WEBADMIN = "CampusInfos.SectionCollapsed.WebAdmin";
    public const string PREF_COLLAPSED_MINE = "CampusInfos.SectionCollapsed.Mine";

    /// <summary>The documents that come with the program, for a build that is made for one campus.</summary>
    private static readonly UserDocument[] LocalDocs = [];

    private readonly AppManager _app = AppManager.instance!;
    private readonly UserDocuments _userDocs;
    private readonly EstablishmentDocuments _establishmentDocs;

    public MenuWidgetCampusInfos()
    {
        InitializeComponent();
        (_userDocs, _establishmentDocs) = (_app.userManager.docs, _app.userManager.establishmentDocs);
        GuideAnchors.Register(this, "Restore", _webAdminSection._restoreButton, _mineSection._restoreButton);
        _addDocButton.Click += (_, _) => AddDocument();
        _webAdminSection.Init(
            CampusInfosHideList.SECTION_WEBADMIN,
            "MenuWidgetCampusInfos_Section_WebAdmin_Title",
            "MenuWidgetCampusInfos_Section_WebAdmin_Notice",
            PREF_COLLAPSED_WEBADMIN);
        _mineSection.Init(CampusInfosHideList.SECTION_BUILD, "MenuWidgetCampusInfos_Section_Mine_Title", null, PREF_COLLAPSED_MINE);
        // Both are listened to before the first Refresh, so that no rebuild it causes is missed.
        _webAdminSection.onRebuilt += RegisterFirstTile;
        _mineSection.onRebuilt += RegisterFirstTile;
        _userDocs.onListChangedAction.Listen(lifetime, InstantiateDocs);
        _establishmentDocs.onListChangedAction.Listen(lifetime, InstantiateDocs);
        _app.configManager.onFeaturesUpdated.Listen(lifetime, Refresh);
        Refresh();
    }

    public void OnLanguageChanged() => InstantiateDocs();

    private void Refresh()
    {
        InstantiateDocs();
        Run(() => RefreshAsync(_mineSection, _userDocs, _app.userManager.FetchDocumentsAsync()));
        Run(() => RefreshAsync(_webAdminSection, _establishmentDocs, _app.userManager.FetchEstablishmentDocumentsAsync()));
    }

    private async Task RefreshAsync<T>(CampusInfoSection section, DocumentList<T> docs, Task fetching) where T : DocumentRecord
    {
        // Loading is shown only while nothing is known; a known list stays in view during the
        // fetch.
        if (!docs.isKnown)
            section._state.ShowLoading(lifetime);
        // Closing the widget ends the wait, not the fetch, which can still fill the account's
        // list.
        await fetching.WaitAsync(closing);
        InstantiateDocs();
        // Failure is judged by the list, not by the fetch: an older list that is still known stays
        // without a message. Trying again refreshes both sections.
        if (!docs.isKnown)
            section._state.ShowFailure(Refresh);
    }

    private void InstantiateDocs()
    {
        _webAdminSection.IsVisible = _app.configManager.features.HasEstablishmentDocs;
        _webAdminSection.Show([.. _establishmentDocs.docList.Where(doc => doc.IsOwnedByEstablishment)], [], _establishmentDocs.isKnown);
        _mineSection.Show(LocalDocs, [.. _userDocs.docList.Where(doc => doc.IsCampusInfo)], _userDocs.isKnown);
    }

    private void RegisterFirstTile()
    {
        var sections = new[] { _webAdminSection, _mineSection }.Where(section => section.IsVisible).ToList();
        var tile = sections.SelectMany(section => section._docsParent.tiles).FirstOrDefault();
        // Without a tile the first visible section is the anchor. That is _mineSection when the
        // establishment has no such documents, and nothing in this class hides it.
        GuideAnchors.Register(this, "CampusDocs", (Control?)tile ?? sections[0]); // a newcomer has no document yet
    }

    private void AddDocument()
    {
        var editor = _app.popupManager.OpenPopup<PopupDocument>();
        editor.SetContext(UserDocument.CONTEXT_CAMPUS_INFO);
        editor.onDocSubmittedAction += Refresh;
    }
}
