namespace Tovin.Voice;

/// <summary>A few calm sounds that come with the program, of which one plays at a time.</summary>
public partial class MenuWidgetMySounds : MenuWidgetBase, ITextLocalizer
{
    internal static readonly string[] PredefinedSounds = ["Rain", "Waves", "Wind", "Bowl", "Chimes", "Chord"];

    private readonly List<SoundView> _views = [.. PredefinedSounds.Select(_ => new SoundView())];

    public MenuWidgetMySounds()
    {
        InitializeComponent();
        _viewsParent.Children.InsertRange(0, _views);
        foreach (var (place, view) in _views.Index())
        {
            view.onSoundViewEvents += OnSoundViewEvents;
            Run(() => LoadAsync(view, place));
        }
        OnLanguageChanged();
    }

    internal static Clip Load(string name) => new(PackagedFiles.Read($"Sounds/calm-{name.ToLowerInvariant()}.mp3"));

    public void OnLanguageChanged()
    {
        foreach (var (view, name) in _views.Zip(PredefinedSounds))
            view.SetText(L.Get("MenuWidgetMySounds_" + name));
    }

    private async Task LoadAsync(SoundView view, int place)
    {
        var name = PredefinedSounds[place];
        var clip = await Task.Run(() => Load(name)).WaitAsync(closing);
        view.SetAudioClip(name, view.text, clip, SoundView.DelayAt(place));
    }

    private void OnSoundViewEvents(SoundView view, SoundView.SoundViewEvent viewEvent)
    {
        if (viewEvent == SoundView.SoundViewEvent.PLAY)
            view.StopOthers(_views);
    }
}
