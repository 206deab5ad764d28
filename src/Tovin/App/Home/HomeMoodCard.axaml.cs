using Avalonia;
using Avalonia.Controls;
using Tovin.Wellbeing;
using static Tovin.Ui.SpriteLabelAssets;

namespace Tovin.App;

/// <summary>How the user is: emotions, energy, whether he or she is open to talk, and the button that calls somebody.</summary>
public partial class HomeMoodCard : Border
{
    private readonly AppManager _app = AppManager.instance!;

    public HomeMoodCard()
    {
        InitializeComponent();
        _emotions.Click += (_, _) => _app.popupManager.OpenPopup<PopupEmotion>();
        _talk.Click += (_, _) => _app.popupManager.OpenPopup<PopupTalk>();
        AccessibleElement.Ensure(_talk).labelKey = "MenuHome_Talk";
        GuideAnchors.RegisterAs(this, "MenuHome", "Mood", _emotions, _heading); // without its heading, a mood that was never told is an empty place
        _energy.PropertyChanged += (_, e) =>
        {
            if (e.Property == IsVisibleProperty)
                Adapt();
        };
        this.WhileAttached(lifetime =>
        {
            _app.userManager.onProfileUpdated.Listen(lifetime, ShowProfile);
            ShowProfile();
            Adapt();
        });
    }

    protected override Type StyleKeyOverride => typeof(Border);

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == Layout.HasLargeTextProperty)
            Adapt();
    }

    private void ShowProfile()
    {
        var profile = _app.userManager.profile;
        _emotions.Init(profile.EmotionAsArray);
        var talk = availabilities.GetSpriteLabelFromName(profile.CanTalk) ?? availabilities.GetSpriteLabelFromName(NONE)!;
        TextLocalisation.SetId(_talk, talk.label);
        Look.SetIcon(_talk, talk.sprite);
        (_talk.Foreground, _talk.Background) = (UISkinManager.GetBrush(talk.color), UISkinManager.GetBrush(talk.ground));
        AccessibleElement.Ensure(_talk).valueGetter = () => L.Get(talk.label);
    }

    /// <summary>Large texts put below what else stands at the right. Without the energy, the availability has its line to itself.</summary>
    private void Adapt()
    {
        var isLarge = UITextStyleManager.isLarge;
        _alert.IsRound = !isLarge;
        Put(_alert, isLarge);
        Put(_talk, isLarge || !_energy.IsVisible);
    }

    private static void Put(Control part, bool below)
    {
        Grid.SetRow(part, below ? 1 : 0);
        Grid.SetColumn(part, below ? 0 : 1);
        Grid.SetColumnSpan(part, below ? 2 : 1);
    }
}
