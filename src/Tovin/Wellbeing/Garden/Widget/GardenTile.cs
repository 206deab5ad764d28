using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Threading;
using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>The picture of the garden's tile: pond and bench as they were last seen, standing still.</summary>
public sealed class GardenTile : Decorator
{
    private readonly GardenView _view = new() { focus = -515 };

    public GardenTile()
    {
        Child = _view;
        this.WhileAttached(lifetime =>
        {
            var app = AppManager.instance!;
            var (last, kept) = (app.lastGarden, app.account.Get<Kept>());
            last.onChanged.Listen(lifetime, Show);
            Show();

            void Show() => lifetime.Run(() => ShowAsync(last, kept, lifetime));
        });
    }

    public GardenStage? stage { get; private set; }

    /// <summary>A garden that has not been built yet lets the screen come first.</summary>
    private async Task ShowAsync(LastGarden last, Kept kept, Lifetime lifetime)
    {
        var isLate = !kept.Has(last.look);
        if (isLate)
            await Dispatcher.UIThread.InvokeAsync(() => { }, DispatcherPriority.Background);
        if (lifetime.hasEnded)
            return;
        stage = kept.Get(last.look);
        _view.world = stage.root.world;
        if (isLate)
            await Tween.RunAsync(_view, Tween.FadeSeconds, new LinearEasing(), t => _view.Opacity = t);
    }

    /// <summary>The scene of the tile, kept from one home screen to the next: reading its drawing takes several frames.</summary>
    public sealed class Kept : IAccountData
    {
        private (GardenLook look, GardenStage stage)? _built;

        public Task LoadAsync() => Task.CompletedTask;

        public bool Has(GardenLook look) => _built?.look.HasSamePicture(look) == true;

        public GardenStage Get(GardenLook look)
        {
            if (!Has(look))
                _built = (look, Build(look));
            return _built!.Value.stage;
        }

        private static GardenStage Build(GardenLook look)
        {
            var world = new SceneWorld(new Random(0)); // the same garden gives the same picture
            var built = new GardenStage(world, GardenStage.OfScore(look.scorePercent));
            built.Show(true);
            built.SetAnimals(look.animals);
            built.fountain.SetFlow(look.fountainFlow);
            return built;
        }
    }
}
