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
        foreach (var view in _views)
            view.onSoundViewEvents += OnSoundViewEvents;
        Run(LoadAsync);
        OnLanguageChanged();
    }

    internal static Clip Load(string name) => new(PackagedFiles.Read($"Sounds/calm-{name.ToLowerInvariant()}.mp3"));

    public void OnLanguageChanged()
    {
        foreach (var (view, name) in _views.Zip(PredefinedSounds))
            view.SetText(L.Get("MenuWidgetMySounds_" + name));
    }

    /// <summary>One after the other: all at once they would leave no processor to the screen that is sliding in.</summary>
    private async Task LoadAsync()
    {
        foreach (var (place, name) in PredefinedSounds.Index())
        {
            var clip = await Task.Run(() => Load(name)).WaitAsync(closing);
            _views[place].SetAudioClip(name, _views[place].text, clip, SoundView.DelayAt(place));
        }
    }

    private void OnSoundViewEvents(SoundView view, SoundView.SoundViewEvent viewEvent)
    {
        if (viewEvent == SoundView.SoundViewEvent.PLAY)
            view.StopOthers(_views);
    }
}
