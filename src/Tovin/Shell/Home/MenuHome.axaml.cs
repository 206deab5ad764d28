using Avalonia;
using Avalonia.Controls;
using Tovin.Foundation;
using static Tovin.MenuHomeViewAssets;

namespace Tovin;

/// <summary>The first screen: the day, a greeting, and the tools that the user keeps at hand.</summary>
public partial class MenuHome : Menu, ITextLocalizer
{
    private const double ColumnWidth = 560;
    private const double TilesWidth = 960;

    /// <summary>Beyond this text size the greeting needs the mascot's place.</summary>
    private const double LargestTextBesideMascot = 1.3;

    private readonly AppManager _app = AppManager.instance!;
    private readonly HomeLayout _layout;
    private readonly ITimer _minuteTimer;

    public MenuHome()
    {
        InitializeComponent();
        _layout = new HomeLayout(_app.userManager.userId);
        _minuteTimer = UiTimer.Every(TimeSpan.FromMinutes(1), ShowDate);
        new Carrying(_tiles).onReordered += (_, _) => _layout.SetOrder([.. _tiles.Children.OfType<MenuHomeView>().Select(tile => tile.viewType)]);
        _settings.Click += (_, _) => _app.popupManager.OpenPopup(PopupManager.PopupId.Parameters, true);
        _profile.Click += (_, _) => _app.popupManager.OpenPopup(PopupManager.PopupId.Profile, true);
        _profile.IsHitTestVisible = _profile.Focusable = PopupManager.Exists(PopupManager.PopupId.Profile);
        _empty.onActionClicked += ChooseTools;
        _app.userManager.onProfileUpdated += ShowGreeting;
        _app.userManager.onAvatarUpdated += ShowAvatar;
        _app.favoritesManager.onFavoritesChanged += BuildTiles;
        L.AddTextLocalizerListener(this);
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

    public override void Desactivation()
    {
        _minuteTimer.Dispose();
        _app.userManager.onProfileUpdated -= ShowGreeting;
        _app.userManager.onAvatarUpdated -= ShowAvatar;
        _app.favoritesManager.onFavoritesChanged -= BuildTiles;
        L.RemoveTextLocalizerListener(this);
        base.Desactivation();
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == Layout.ShapeProperty || change.Property == Layout.CoveredProperty)
            Adapt();
    }

    private void ShowGreeting()
    {
        var profile = _app.userManager.profile;
        var name = string.IsNullOrWhiteSpace(profile.FirstName) ? profile.Pseudo : profile.FirstName;
        _name.Text = string.IsNullOrWhiteSpace(name) ? L.Get("MenuHome_GreetingNoName") : string.Format(L.Get("MenuHome_Greeting"), name);
    }

    /// <summary>The window may stay open past midnight.</summary>
    private void ShowDate()
    {
        var date = Clock.Now.ToString("dddd d MMMM", AccessibilityLabels.culture);
        _date.Text = char.ToUpper(date[0], AccessibilityLabels.culture) + date[1..];
    }

    private void ShowAvatar() => Run(() => _avatar.ShowAsync(_app.userManager.avatar.AvatarUrl, _app.userManager.avatar.UpdatedAt));

    private void BuildTiles()
    {
        var shown = available.Where(_app.favoritesManager.IsVisible).ToHashSet();
        _tiles.Children.Clear();
        _tiles.Children.AddRange(_layout.tiles.Where(tile => shown.Contains(tile.type)).Select(tile => new MenuHomeView { viewType = tile.type }));
        _tiles.IsVisible = shown.Count > 0;
        _empty.IsVisible = shown.Count == 0;
    }

    private void ChooseTools()
    {
        var tools = _app.menuManager.GetMenu<MenuWidgets>(MenuId.MenuWidgets);
        tools?.SetChoosing(true);
        tools?.Open();
    }

    /// <summary>In a roomy window picture and greeting stand beside the tiles, else above them.</summary>
    private void Adapt()
    {
        var shape = Layout.GetShape(this);
        var isRoomy = shape == WindowShape.Roomy;
        Put(_picture, isRoomy ? _side : _page);
        Put(_greeting, isRoomy ? _side : _top);
        _side.IsVisible = isRoomy;
    }

    /// <summary>Moves a part behind what its new place already holds.</summary>
    private static void Put(Control part, Panel place)
    {
        if (part.Parent == place)
            return;
        (part.Parent as Panel)?.Children.Remove(part);
        place.Children.Insert(0, part);
    }
}
