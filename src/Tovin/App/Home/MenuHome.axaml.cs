/*
 * Shows the home screen and keeps it current through signals. The constructor subscribes to day,
 * profile, avatar, favourites and guide events, then fills in the texts, the avatar and the tiles
 * once itself. `BuildTiles` decides which tools are on the panel, while `Adapt` decides where the
 * controls stand. `Adapt` moves the same controls between a side page and a single column, so they
 * keep their state when the window changes shape. It runs after layout properties change and after
 * each new greeting, because the greeting's length decides whether the mascot fits.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using Tovin.Accounts;
using Tovin.Documents;
using Tovin.Guides;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>The first screen: the day, a greeting, and the tools that the user keeps at hand.</summary>
public partial class MenuHome : Menu, ITextLocalizer
{
    private const double ColumnWidth = 560;
    private const double TilesWidth = 960;

    /// <summary>The height of sky and hills beside the tiles; below it the hills go on.</summary>
    private const double SidePictureHeight = 338;

    /// <summary>The letters of a greeting that leaves room for the mascot.</summary>
    private const int LongestBesideMascot = 30;

    private readonly AppManager _app = AppManager.instance!;
    private readonly HomeLayout _layout;
    private readonly HideWhileNoUsefulApps _infoApps;

    public MenuHome()
    {
        InitializeComponent();
        _layout = new HomeLayout(_app.account);
        // Must be set before the first `BuildTiles`, which asks it whether the useful-apps tile
        // may show.
        _infoApps = new HideWhileNoUsefulApps(MenuWidgetUsefullAppsInfos.WidgetKey, lifetime, BuildTiles);
        _ = new DailyMoodQuestion(this);
        Clock.onDayChanged.Listen(lifetime, ShowDate);
        // Only the height beyond 338 becomes ground: a side 900 high gives 562, and one of 300
        // gives 0 rather than a negative height.
        _side.SizeChanged += (_, e) => _picture.Ground = Math.Max(0, e.NewSize.Height - SidePictureHeight);
        // The new order is read back from the panel, so it names only the tools that have a tile
        // just now.
        new Carrying(_tiles).onReordered += (_, _) => _layout.SetOrder([.. _tiles.Children.OfType<MenuHomeView>().Select(tile => tile.viewType)]);
        _settings.Click += (_, _) => _app.popupManager.OpenPopup<PopupParameters>();
        _profile.Click += (_, _) => _app.popupManager.OpenPopup<PopupProfile>();
        _empty.onActionClicked += ChooseTools;
        _app.userManager.onProfileUpdated.Listen(lifetime, ShowGreeting);
        _app.userManager.onAvatarUpdated.Listen(lifetime, ShowAvatar);
        _app.favoritesManager.onFavoritesChanged.Listen(lifetime, BuildTiles);
        _app.guideRunner.onRunningChanged.Listen(lifetime, () => _mascot.Opacity = _app.guideRunner.isRunning ? 0 : 1); // it has gone to the bubble
        OnLanguageChanged();
        ShowAvatar();
        BuildTiles();
    }

    public override bool isRoot => true;

    public override bool showsNavBar => true;

    public void OnLanguageChanged()
    {
        ShowGreeting();
        ShowDate();
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        // Large text changes the wording of the date as well as the layout, so both conditions
        // apply to it.
        if (change.Property == Layout.HasLargeTextProperty)
            ShowDate();
        if (change.Property == Layout.HasLargeTextProperty || change.Property == Layout.ShapeProperty || change.Property == Layout.CoveredProperty)
            Adapt();
    }

    private void ShowGreeting()
    {
        var name = _app.userManager.profile.addressedAs;
        _name.Text = string.IsNullOrWhiteSpace(name) ? L.Get("MenuHome_GreetingNoName") : string.Format(L.Get("MenuHome_Greeting"), name);
        // A new name or language can push the greeting past the mascot's limit, so the layout is
        // worked out again.
        Adapt();
    }

    /// <summary>The window may stay open past midnight.</summary>
    private void ShowDate() => _date.Text =
        UITextStyleManager.isLarge ? AccessibilityLabels.BriefDay(Clock.Now) : AccessibilityLabels.Capitalize(AccessibilityLabels.SpokenDay(Clock.Now));

    private void ShowAvatar() => Run(() => _avatar.ShowAsync(_app.userManager.avatar.AvatarUrl, _app.userManager.avatar.UpdatedAt));

    private void BuildTiles()
    {
        // A tool needs to be a visible favourite; the useful-apps tool must also pass `_infoApps`.
        var shown = tools.Where(_app.favoritesManager.IsVisible).Where(tool => tool != EViewType.UsefullAppsInfos || _infoApps.MayShow()).ToHashSet();
        // Keyed by type, so the panel may hold one tile per tool at most: a duplicate would throw
        // here.
        var present = _tiles.Children.OfType<MenuHomeView>().ToDictionary(tile => tile.viewType);
        // The order comes from the layout. A tile already on the panel is used again, and only a
        // tool that has just appeared gets a new one.
        _tiles.SetChildren([.. _layout.tiles.Where(tile => shown.Contains(tile.type))
            .Select(tile => present.GetValueOrDefault(tile.type) ?? new MenuHomeView(tile.type, tile.size))]);
        _tiles.IsVisible = shown.Count > 0;
        _empty.IsVisible = shown.Count == 0;
    }

    private void ChooseTools() => _app.menuManager.Open<MenuWidgets>(screen => screen.SetChoosing(true));

    /// <summary>In a roomy window picture, greeting and cards stand beside the tiles, else above them.</summary>
    private void Adapt()
    {
        var shape = Layout.GetShape(this);
        var isRoomy = shape == WindowShape.Roomy;
        // The picture is placed before the greeting, because index 1 of `_sidePage` counts on the
        // picture standing at 0.
        Put(_picture, isRoomy ? _sidePage : _page, 0);
        Put(_intro, isRoomy ? _sidePage : _column, isRoomy ? 1 : 0);
        Put(_buttons, isRoomy ? _column : _dateLine, isRoomy ? 0 : 1);
        _side.IsVisible = isRoomy;
        _buttons.Margin = new Thickness(0, 0, 0, isRoomy ? 16 : 0);
        _picture.HasLastHill = !isRoomy;
        // A roomy window keeps the ground that the `SizeChanged` handler has worked out; the
        // picture above the tiles has none.
        _picture.Ground = isRoomy ? _picture.Ground : 0;
        _picture.VerticalAlignment = isRoomy ? VerticalAlignment.Stretch : VerticalAlignment.Top;
        _intro.Margin = isRoomy ? new Thickness(28, 20, 28, 28) : default;
        _hello.MinHeight = isRoomy ? 208 : 112;
        _mascot.Width = isRoomy ? 204 : 150;
        // Counts the whole greeting, not just the name: 30 characters keep the mascot and 31 hide
        // it. The sun comes and goes with it.
        _mascot.IsVisible = _picture.HasSun = !UITextStyleManager.isLarge && _name.Text is not { Length: > LongestBesideMascot };
        // The 120 on the right keeps the text clear of the mascot, and is given back when the
        // mascot is hidden.
        _name.Margin = new Thickness(0, 2, _mascot.IsVisible && !isRoomy ? 120 : 0, 16);

        var edge = shape == WindowShape.Portrait ? 20 : 32;
        _column.MaxWidth = isRoomy ? TilesWidth : ColumnWidth;
        _column.Margin = new Thickness(edge, isRoomy ? 24 : 20, edge, 0);
        // Lets the last tiles scroll clear of what covers the bottom: 80 covered in portrait gives
        // 100.
        _page.Margin = new Thickness(0, 0, 0, Layout.GetCovered(this) + edge);
        _tiles.Columns = isRoomy ? 3 : 2;
        _tiles.Gap = isRoomy ? 16 : 12;
    }

    private static void Put(Control part, Panel place, int index)
    {
        // A control already in the right panel stays untouched, whatever its index, so repeated
        // calls to `Adapt` detach nothing.
        if (part.Parent == place)
            return;
        (part.Parent as Panel)?.Children.Remove(part);
        // A control can have only one parent, so it has to leave the old panel before this.
        place.Children.Insert(index, part);
    }
}
