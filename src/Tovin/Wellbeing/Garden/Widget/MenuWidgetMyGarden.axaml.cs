using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>The user's garden: at once as it was last seen, then as the server has it now.</summary>
public partial class MenuWidgetMyGarden : MenuWidgetBase, ITextLocalizer
{
    private const string Loading = "Global_Loading";
    private const string Failed = "Social_Error_Generic";
    private const double FadeInSeconds = 0.25;

    /// <summary>The part of the height that is nothing but sky.</summary>
    private const double SkyShare = 0.28;

    private readonly AppManager _app = AppManager.instance!;
    private readonly LastGarden _last;
    private readonly Latest _fetch;
    private GardenDebugPanel? _debugPanel;

    /// <summary>The text that stands in the place of state and score while the garden is not known: 0 % would be a verdict.</summary>
    private string? _noticeId;

    public MenuWidgetMyGarden()
    {
        InitializeComponent();
        (_last, _fetch, ambience) = (_app.lastGarden, new Latest(lifetime), new GardenAmbience(lifetime));
        GuideAnchors.Register(this, "Info", _infoButton);
        GuideAnchors.Register(this, "Settings", _settingsButton);
        _infoButton.Click += (_, _) => OnInfoClicked();
        _settingsButton.Click += (_, _) => _app.menuManager.Open<MenuGardenSettings>();
        _retryButton.Click += (_, _) => _fetch.Run(FetchAsync);

        var world = new SceneWorld(Random.Shared);
        stages = [.. Enumerable.Range(1, GardenStage.Last).Select(number => new GardenStage(world, number))];
        (look, _noticeId) = (_last.look, _last.isKnown ? null : Loading);
        Apply();
        _view.world = world;
        SetupDebugPanel();

        _app.menuManager.onCurrentChanged.Listen(lifetime, FollowVisibility);
        _app.popupManager.onTopChanged.Listen(lifetime, FollowVisibility);
        _app.shell.onMinimizedChanged.Listen(lifetime, FollowVisibility);
        lifetime.OnEnd(FollowVisibility);
    }

    public override bool fadesUnderNavBar => false;

    public IReadOnlyList<GardenStage> stages { get; }

    public GardenStage activeStage => stages[GardenStage.OfScore(look.scorePercent) - 1];

    public GardenLook look { get; private set; }

    public GardenAmbience ambience { get; }

    public static string LocKeyForState(string? visualState) => visualState switch
    {
        GardenState.VISUAL_STATE_DRY => "MenuGarden_State_Dry",
        GardenState.VISUAL_STATE_LUSH => "MenuGarden_State_Lush",
        _ => "MenuGarden_State_Normal",
    };

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        Run(() => Tween.RunAsync(_view, FadeInSeconds, new LinearEasing(), t => _view.Opacity = t));
    }

    /// <summary>Also on the way back from the settings, which may have changed the score.</summary>
    public override void OnMenuReady()
    {
        base.OnMenuReady();
        _fetch.Run(FetchAsync);
        SetupDebugPanel();
    }

    /// <summary>Shows a state, and keeps it for the next time.</summary>
    public void ApplyState(GardenState? state)
    {
        Show(GardenLook.Of(state));
        if (state != null)
            _last.look = look;
    }

    /// <summary>Shows a garden without keeping it.</summary>
    public void Show(GardenLook next)
    {
        var changesPicture = !next.HasSamePicture(look);
        (look, _noticeId) = (next, null);
        if (changesPicture)
            ChangePicture(Apply);
        else
            OnLanguageChanged();
    }

    /// <summary>The picture of before dissolves into that of after.</summary>
    public void ChangePicture(Action change) => Run(() => _view.ChangeAsync(change));

    public void OnLanguageChanged()
    {
        _stateLabel.Text = L.Get(LocKeyForState(look.visualState));
        _stateLabel.IsVisible = _noticeId == null;
        _scoreLabel.Text = _noticeId != null ? L.Get(_noticeId) : string.Format(L.Get("MenuGarden_Score"), look.scorePercent);
        _retryButton.ShowOnlyIf(_noticeId == Failed, this);
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == Layout.ShapeProperty)
            _panel.Classes.Set("framed", Layout.GetShape(this) != WindowShape.Portrait);
    }

    /// <summary>Large letters in a small window reach the trees, and need a ground of their own.</summary>
    protected override Size ArrangeOverride(Size finalSize)
    {
        var size = base.ArrangeOverride(finalSize);
        _words.Classes.Set("overTrees", _words.Bounds.Bottom > SkyShare * size.Height);
        return size;
    }

    private void Apply()
    {
        foreach (var stage in stages)
        {
            stage.Show(stage == activeStage);
            stage.SetAnimals(look.animals);
            stage.fountain.SetFlow(look.fountainFlow);
        }
        ambience.Follow(activeStage.number, (float)look.animals / stages[^1].animals!.SlotCount, look.fountainFlow);
        _debugPanel?.FollowStage();
        OnLanguageChanged();
    }

    /// <summary>Without an answer the garden stays as it was last seen.</summary>
    private async Task FetchAsync(CancellationToken cancellation)
    {
        ShowWhileUnknown(Loading);
        var state = await _app.LoadQuietlyAsync(() => new WebServiceApiGardenState().ReadAsync(cancellation), lifetime);
        cancellation.ThrowIfCancellationRequested();
        if (state != null)
            ApplyState(state);
        else
            ShowWhileUnknown(Failed);
        if (_app.menuManager.currentMenu == this) // these words are all that a screen reader has of the picture
            AccessibilityManager.Announce(_noticeId == null ? $"{_stateLabel.Text}. {_scoreLabel.Text}" : _scoreLabel.Text, nameof(MenuWidgetMyGarden));
    }

    private void ShowWhileUnknown(string noticeId)
    {
        if (_noticeId == null)
            return;
        _noticeId = noticeId;
        OnLanguageChanged();
    }

    /// <summary>What nobody sees stands still. The sounds go on under a popup and under the settings, where their volume is set.</summary>
    private void FollowVisibility()
    {
        var current = lifetime.hasEnded || _app.shell.isMinimized ? null : _app.menuManager.currentMenu;
        _view.isRunning = current == this && _app.popupManager.topPopup == null;
        ambience.isHeard = current == this || current is MenuGardenSettings;
    }

    private void OnInfoClicked() =>
        _app.popupManager.Tell(L.Get("MenuGarden_ImproveTitle"), L.Get("MenuGarden_ImproveBody")).SetBodyAlignment(TextAlignment.Left);

    private void SetupDebugPanel()
    {
        _testers.IsVisible = _app.userManager.CanUseTestTools;
        if (_testers.IsVisible)
            _testers.Child = _debugPanel ??= new GardenDebugPanel(this);
    }
}
