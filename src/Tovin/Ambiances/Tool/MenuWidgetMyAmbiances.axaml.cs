/*
 * Shows the ambiances and the asset library as tiles, and opens popups to play, compose or delete.
 * Three paths lead to a rebuild: a change in one of the two lists, a new language, and a finished
 * Fetch. The constructor builds from what is already known; OnMenuReady then lets the library
 * tiles in and asks the server. Rebuilding keeps matching tiles and can be repeated at any time.
 */
using Avalonia.Controls;
using Tovin.Accounts;
using Tovin.Voice;

namespace Tovin.Ambiances;

/// <summary>The ambiances, built in and composed, and the library of sounds and pictures that they are made of.</summary>
public partial class MenuWidgetMyAmbiances : MenuWidgetBase, ITextLocalizer
{
    private readonly AmbianceCatalog _catalog = AmbianceCatalog.packaged;
    private readonly Account _account = AppManager.instance!.account;
    private readonly PopupManager _popups = AppManager.instance!.popupManager;
    private readonly Ambiances _ambiances = AppManager.instance!.userManager.ambiances;
    private readonly AmbianceAssets _assets = AppManager.instance!.userManager.ambianceAssets;
    private readonly Latest _fetch;

    /// <summary>The library stands below the ambiances, and its dozens of tiles and pictures wait until the screen has slid in.</summary>
    private bool _hasArrived;

    public MenuWidgetMyAmbiances()
    {
        InitializeComponent();
        _fetch = new Latest(lifetime);
        GuideAnchors.RegisterList(this, "List", _viewsParent);
        GuideAnchors.Register(this, "Compose", _composeButton);
        _composeButton.Click += (_, _) => OnComposeClicked();
        _addSoundAssetButton.Click += (_, _) => Run(() => AddAssetAsync(AmbianceAsset.Kind.Sound));
        _addImagePhotoButton.Click += (_, _) => Run(() => AddAssetAsync(AmbianceAsset.Kind.ImageStatic));
        _addImageGifButton.Click += (_, _) => Run(() => AddAssetAsync(AmbianceAsset.Kind.ImageAnimated));
        _soundsTilesParent.onClicked += OnAssetTileClicked;
        _imagesTilesParent.onClicked += OnAssetTileClicked;
        _ambiances.onListChangedAction.Listen(lifetime, RebuildCompositions);
        _assets.onListChangedAction.Listen(lifetime, RebuildAssets);
        RebuildAll();
    }

    private IEnumerable<AmbianceView> views => _viewsParent.Children.Cast<AmbianceView>();

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        // Set before RebuildAssets, which otherwise stops after the headers.
        _hasArrived = true;
        RebuildAssets();
        Fetch();
    }

    /// <summary>
    /// Headers hold finished text, so they have to be written again in the new language.
    /// </summary>
    public void OnLanguageChanged() => RebuildAll();

    private static void SetSectionHeader(TextBlock label, string locKey, int count) => label.Text = $"{L.Get(locKey)} ({count})";

    private void Fetch() => _fetch.Run(async cancellation =>
    {
        // A run that is already cancelled must not put up the loading notice.
        cancellation.ThrowIfCancellationRequested();
        _notice.ShowLoading(lifetime);
        // Both lists are fetched side by side, and one failure is enough for the notice with its
        // retry. The tiles already shown stay.
        if (await Task.WhenAll(_assets.FetchAmbianceAssetsAsync(cancellation), _ambiances.FetchAmbiancesAsync(cancellation)) is not [true, true])
        {
            _notice.ShowFailure(Fetch);
            return;
        }
        _notice.Hide();
        RebuildAll(); // for titles that have changed, and files that did not come while the server was away
    });

    private void RebuildAll()
    {
        RebuildAssets();
        RebuildCompositions();
    }

    private void RebuildAssets()
    {
        BuiltinAmbiances.BuildLibrary(_catalog, _account, out var sounds, out var images);
        SetSectionHeader(_soundsHeaderLabel, "MenuWidgetMyAmbiances_SoundsSection", sounds.Count);
        SetSectionHeader(_imagesHeaderLabel, "MenuWidgetMyAmbiances_ImagesSection", images.Count);
        (_soundsEmptyLabel.IsVisible, _imagesEmptyLabel.IsVisible) = (sounds.Count == 0, images.Count == 0);
        // Until the screen has arrived only the counts and empty labels are set. OnMenuReady comes
        // back for the tiles.
        if (!_hasArrived)
            return;
        if (sounds.Exists(sound => sound.mime is "audio/mp4" or "audio/aac"))
            Vlc.WarmUp();
        _soundsTilesParent.Show(sounds, lifetime);
        _imagesTilesParent.Show(images, lifetime);
    }

    /// <summary>
    /// Built-in compositions first, then the user's own. RebuildCompositions takes the places of
    /// the tiles from this order.
    /// </summary>
    private List<Ambiance> GetAll() => [.. _catalog.compositions.Select(BuiltinAmbiances.GetComposition), .. _ambiances.ambianceList];

    /// <summary>Tiles that stay are kept, so that nothing blinks and the keyboard keeps its place.</summary>
    private void RebuildCompositions()
    {
        var all = GetAll();
        // A tile is filled only once, so one whose title has changed goes too and is made anew
        // below.
        var gone = views.Where(view => !all.Exists(ambiance => ambiance.id == view.id && ambiance.title == view.title)).ToList();
        // Before the removal, since the keyboard focus would be lost with the tile that holds it.
        if (gone.Exists(view => view.IsKeyboardFocusWithin))
            _composeButton.Focus();
        _viewsParent.Children.RemoveAll(gone);
        var made = 0;
        foreach (var (place, ambiance) in all.Index())
        {
            // The id is enough here, because tiles with an outdated title have just been removed.
            if (views.FirstOrDefault(view => view.id == ambiance.id) is { } known)
            {
                known.LoadMissing();
                continue;
            }
            var (view, isPredefined) = (new AmbianceView(), BuiltinAmbiances.IsBuiltin(ambiance.id));
            view.onAmbianceViewEvents += OnAmbianceViewEvent;
            // Only new tiles of the user's own count up. With two built-in and three own ones, the
            // delays are those for 0, 0, 0, 1 and 2.
            view.InitFromAmbiance(ambiance, isPredefined, SoundView.DelayAt(isPredefined ? 0 : made++));
            _viewsParent.Children.Insert(place, view);
        }
        SetSectionHeader(_compositionsHeaderLabel, "MenuWidgetMyAmbiances_AmbiancesSection", all.Count);
    }

    private void OnAssetTileClicked(AmbianceAssetTile tile) => _popups.OpenPopup<PopupPlayAmbiance>().InitFromAsset(tile.asset);

    private void OnAmbianceViewEvent(AmbianceView view, AmbianceView.AmbianceViewEvent viewEvent)
    {
        // Looked up again by id, as the lists can have changed since the tile was made. If the
        // ambiance is gone, the press does nothing.
        if (GetAll().Find(ambiance => ambiance.id == view.id) is not { } ambiance)
            return;
        if (viewEvent == AmbianceView.AmbianceViewEvent.PLAY)
            _popups.OpenPopup<PopupPlayAmbiance>().Init(ambiance);
        else if (!view.isPredefined)
            ConfirmDeleteAmbiance(view, ambiance);
    }

    private void ConfirmDeleteAmbiance(AmbianceView view, Ambiance ambiance)
    {
        var question = _popups.Ask("PopupConfirm_DeleteAmbiance_Title", "PopupConfirm_DeleteAmbiance_Body", "AmbianceView_Delete");
        question.SetDestructive();
        // Nothing is deleted until the user confirms.
        question.onValidPopup += () => Run(() => DeleteAmbianceAsync(view, ambiance));
    }

    private async Task DeleteAmbianceAsync(AmbianceView view, Ambiance ambiance)
    {
        // Pale while the server works; the tile stays in place, because the deletion can still
        // fail.
        view.Opacity = 0.5;
        var sign = new FailureSign { title = ambiance.title, textId = "MenuWidgetMyAmbiances_DeleteAsset_Error" };
        var isDeleted = await AppManager.instance!.SaveInBackgroundAsync(new WebServiceApiAmbianceDelete(ambiance.id).RunAsync(), sign);
        // Set back in both cases, as the tile remains after a failure.
        view.Opacity = 1;
        if (!isDeleted)
            return;
        Form.TellDone(isDeleted: true);
        // Only after the server has agreed, so that the local list does not lose an ambiance that
        // still exists there. Fetch then compares both lists with the server.
        _ambiances.RemoveAmbiance(ambiance);
        Fetch();
    }

    private void OnComposeClicked()
    {
        var popup = _popups.OpenPopup<PopupComposeAmbiance>();
        popup.Init(_catalog);
        // The new ambiance reaches this screen through a fetch, not through the popup's event.
        popup.onAmbianceComposed += Fetch;
    }
}
