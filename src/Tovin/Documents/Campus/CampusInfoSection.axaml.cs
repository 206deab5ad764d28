using Avalonia.Controls;

namespace Tovin.Documents;

/// <summary>A section of the campus tool that folds away, with its tiles and the way back for those that were hidden.</summary>
public partial class CampusInfoSection : UserControl
{
    private string _section = "";
    private IReadOnlyList<DocumentRecord> _hideable = [];
    private IReadOnlyList<DocumentRecord> _own = [];
    private bool _isKnown;

    public CampusInfoSection()
    {
        InitializeComponent();
        _restoreButton.Click += (_, _) => OfferHidden();
    }

    public event Action? onRebuilt;

    /// <param name="section">Its name in the <see cref="CampusInfosHideList"/>.</param>
    /// <param name="collapsedKey">The preference that keeps whether it is folded.</param>
    public void Init(string section, string titleId, string? noticeId, string collapsedKey)
    {
        _section = section;
        TextLocalisation.SetId(_header, titleId);
        TextLocalisation.SetId(_noticeLabel, noticeId);
        _noticeLabel.IsVisible = noticeId != null;
        _header.IsExpanded = PlayerPrefs.GetInt(collapsedKey) == 0;
        _header.PropertyChanged += (_, change) =>
        {
            if (change.Property != Expander.IsExpandedProperty)
                return;
            PlayerPrefs.SetInt(collapsedKey, _header.IsExpanded ? 0 : 1);
            PlayerPrefsExt.SetDirty();
        };
    }

    /// <param name="hideable">Those that the user can only hide.</param>
    /// <param name="own">Those that the user can change and delete.</param>
    /// <param name="isKnown">False while the server's list has not come: what is missing then is not gone.</param>
    public void Show(IReadOnlyList<DocumentRecord> hideable, IReadOnlyList<DocumentRecord> own, bool isKnown)
    {
        (_hideable, _own, _isKnown) = (hideable, own, isKnown);
        if (isKnown)
            CampusInfosHideList.Reconcile(_section, hideable.Select(HideIdOf));
        Rebuild();
    }

    /// <summary>The documents that come with the program have a name only.</summary>
    private static string HideIdOf(DocumentRecord doc) => (doc is UserDocument shipped ? shipped.name : doc.id) ?? "";

    private List<(string id, string? title)> FindHidden() =>
    [
        .. CampusInfosHideList.GetHidden(_section)
            .Join(_hideable, id => id, HideIdOf, (id, doc) => (id, DocumentFace.Of(doc).title)),
    ];

    private void Rebuild()
    {
        _docsParent.Show([.. _hideable.Where(doc => !CampusInfosHideList.IsHidden(_section, HideIdOf(doc))), .. _own], OfferHiding);
        if (_isKnown)
            _state.Show(_hideable.Count + _own.Count == 0 ? "MenuWidgetCampusInfos_Empty" : null);
        var hidden = FindHidden().Count;
        _restoreButton.IsVisible = hidden > 0;
        _restoreButton.Content = string.Format(L.Get("MenuWidgetCampusInfos_RestoreHidden"), hidden);
        onRebuilt?.Invoke();
    }

    private void OfferHiding(DocumentView tile)
    {
        if (_hideable.Contains(tile.doc))
            tile.EnableLocalHide(HideIdOf(tile.doc), id => Change(() => CampusInfosHideList.Hide(_section, id), "MenuWidgetCampusInfos_Hidden"));
    }

    private void OfferHidden()
    {
        var popup = Shell.current!.popups.OpenPopup<PopupRestoreCampusDocs>();
        popup.Init(FindHidden());
        popup.onRestoreOne += id => Change(() => CampusInfosHideList.Unhide(_section, id), "MenuWidgetCampusInfos_Restored");
        popup.onRestoreAll += () => Change(() => CampusInfosHideList.UnhideAll(_section), "MenuWidgetCampusInfos_Restored");
    }

    private void Change(Action changeList, string spokenId)
    {
        changeList();
        Rebuild();
        AccessibilityManager.Announce(L.Get(spokenId), nameof(CampusInfoSection));
    }
}
