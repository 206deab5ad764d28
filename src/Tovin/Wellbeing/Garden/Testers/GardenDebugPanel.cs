/*
 * Builds a folded list of sliders that change the garden on show. Score, fountain and animals go
 * through the garden's look, while sun, fish and cat are set directly on the stages. The bird and
 * anchor sliders only ask for FollowStage, which reads both and applies them to the stage active
 * at that moment, so it has to run again after a change of stage.
 */
using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Layout;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>Lets testers see any garden without waiting for it to grow. Nothing of it is kept or sent, and its texts are not translated.</summary>
public sealed class GardenDebugPanel : DockPanel
{
    private readonly MenuWidgetMyGarden _garden;
    private readonly StackPanel _sliders = new() { Margin = new Thickness(0, 0, 16, 0) };
    /// <summary>
    /// Filled on first need and then reused, because each new overlay adds another node to its
    /// stage.
    /// </summary>
    private readonly Dictionary<GardenStage, GardenDebugOverlay> _overlays = [];
    private readonly Slider _score;
    private readonly Slider _animals;
    private readonly Slider _bird;
    private readonly Slider _anchors;

    public GardenDebugPanel(MenuWidgetMyGarden garden)
    {
        _garden = garden;
        // Only the last stage has animals, a pond and a cat, so their sliders work on that one
        // even while another is shown.
        var (last, look) = (garden.stages[^1], AppManager.instance!.lastGarden.look);
        // The largest number on any stage. Where a stage has fewer birds, a higher choice hides
        // them all.
        var birdCount = garden.stages.Max(stage => stage.root.Find<BirdFlight>().Count());
        var cat = last.root.Find<GardenCat>().First();

        _score = Add(100, look.scorePercent, n => $"score : {n}", v => OnScoreChanged(Round(v)));
        Add(GardenState.MaxFountainFlow, look.fountainFlow, n => $"débit : {n}", v => garden.Show(garden.look with { fountainFlow = Round(v) }));
        // Without snapping the sun glides between the hours, though the label rounds to whole
        // ones.
        Add(24, Clock.Now.TimeOfDay.TotalHours, n => $"heure : {n}h", ApplySunPreviewHour).IsSnapToTickEnabled = false;
        _animals = Add(last.animals!.SlotCount, last.animals.SlotCount, n => $"animaux : {n}", v => OnAnimalsChanged(Round(v)));
        // The slider's 0 means normal and is passed on as -1; 1 stands for index 0.
        Add(last.pond!.VariantSlots, 0, n => $"poisson : {OrNormal(n)}", v => last.pond.SetDebugLoop(Round(v) - 1));
        _bird = Add(birdCount, 0, n => $"oiseau : {OrNormal(n)}", _ => garden.ChangePicture(FollowStage));
        _anchors = Add(1, 0, n => $"ancres : {(n > 0 ? "ON" : "OFF")}", _ => garden.ChangePicture(FollowStage));
        Add(GardenCat.DebugPhases.Count - 1, 0, n => $"chat : {GardenCat.DebugPhases[n]}", v => cat.SetDebugLoop(Round(v)));
        AddFold();
    }

    /// <summary>
    /// These limits are not those of GardenStage.OfScore: a score of 70 is lush here, but belongs
    /// to stage 70 / 25 + 1 = 3.
    /// </summary>
    public static string DebugStateForScore(int score) => score switch
    {
        <= 33 => GardenState.VISUAL_STATE_DRY,
        <= 66 => GardenState.VISUAL_STATE_NORMAL,
        _ => GardenState.VISUAL_STATE_LUSH,
    };

    /// <summary>Carries the chosen bird and the overlay over to the stage that is shown.</summary>
    public void FollowStage()
    {
        var (stage, chosen) = (_garden.activeStage, Round(_bird.Value));
        // With 0 chosen each bird is active and none rushes; with 2 only the second, at index 1,
        // is active, and it rushes.
        foreach (var (index, bird) in stage.root.Find<BirdFlight>().Index())
        {
            bird.node.active = chosen == 0 || chosen == index + 1;
            bird.SetDebugRush(chosen == index + 1);
        }
        // The overlay of the stage shown before would otherwise keep its marks.
        foreach (var overlay in _overlays.Values)
            overlay.Hide();
        if (Round(_anchors.Value) > 0)
            (_overlays.GetValueOrDefault(stage) ?? (_overlays[stage] = new GardenDebugOverlay(stage.root))).Show();
    }

    private static int Round(double value) => (int)Math.Round(value);

    private static string OrNormal(int choice) => choice > 0 ? $"{choice}" : "normal";

    /// <summary>
    /// True from 75 on: 75 / 25 + 1 = 4, while 74 gives 3.
    /// </summary>
    private static bool HasAnimals(int score) => GardenStage.OfScore(score) == GardenStage.Last;

    /// <summary>
    /// Below the last stage the look gets no animals, but their slider keeps its value, which
    /// counts again once the score is high enough.
    /// </summary>
    private void OnScoreChanged(int score) => _garden.Show(
        _garden.look with { scorePercent = score, visualState = DebugStateForScore(score), animals = HasAnimals(score) ? Round(_animals.Value) : 0 });

    /// <summary>
    /// On a lower stage the new count just waits in the slider until OnScoreChanged reads it.
    /// </summary>
    private void OnAnimalsChanged(int count)
    {
        if (HasAnimals(Round(_score.Value)))
            _garden.Show(_garden.look with { animals = count });
    }

    /// <summary>
    /// Set on all stages, so that the sun keeps its hour when the score brings up another one.
    /// </summary>
    private void ApplySunPreviewHour(double hour)
    {
        foreach (var stage in _garden.stages)
            stage.sun.SetPreviewHour((float)hour);
    }

    /// <summary>
    /// Sliders appear in the order of the calls. The label is written after apply has run, from the
    /// slider's own value.
    /// </summary>
    private Slider Add(int maximum, double value, Func<int, string> describe, Action<double> apply)
    {
        var label = new TextBlock { Classes = { "Caption" }, TextWrapping = TextWrapping.Wrap };
        var slider = new Slider { Maximum = maximum, Value = value, SmallChange = 1, TickFrequency = 1, IsSnapToTickEnabled = true };
        slider.OnUserChange(changed =>
        {
            apply(changed);
            Describe();
        });
        Describe();
        _sliders.Children.AddRange([label, slider]);
        return slider;

        // The same text serves as the visible label and as the slider's name for screen readers.
        void Describe() => AutomationProperties.SetName(slider, label.Text = "DEBUG — " + describe(Round(slider.Value)));
    }

    /// <summary>The sliders lie over the sky and scroll there, so that the garden stays in sight.</summary>
    private void AddFold()
    {
        var panel = new Border
        {
            Classes = { "card" },
            IsVisible = false,
            MaxHeight = 230,
            Margin = new Thickness(0, 8, 0, 0),
            VerticalAlignment = VerticalAlignment.Top,
            Child = new ScrollViewer { Content = _sliders },
        };
        var toggle = new Button { Content = "DEBUG ▲", HorizontalAlignment = HorizontalAlignment.Left, [DockProperty] = Dock.Top };
        toggle.Click += (_, _) =>
        {
            panel.IsVisible = !panel.IsVisible;
            toggle.Content = panel.IsVisible ? "DEBUG ▼" : "DEBUG ▲";
        };
        // The order matters: the button is docked at the top first, and the panel, as the last
        // child, fills what is left.
        Children.AddRange([toggle, panel]);
    }
}
