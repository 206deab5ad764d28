using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Threading;
using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>The picture of the garden's tile: pond and bench as they were last seen, standing still. None before the garden is known.</summary>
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

    /// <summary>A garden that has not been built yet lets the screen come first, and the user's input between its steps.</summary>
    private async Task ShowAsync(LastGarden last, Kept kept, Lifetime lifetime)
    {
        if (!last.isKnown)
            return;
        var look = last.look;
        var isLate = !kept.Has(look);
        if (isLate)
        {
            await WaitForScreenAsync(lifetime);
            await kept.BuildAsync(look, lifetime);
        }
        if (look != last.look) // another one is on its way
            return;
        stage = kept.stage!;
        _view.world = stage.root.world;
        if (isLate)
            await Tween.RunAsync(_view, Tween.FadeSeconds, new LinearEasing(), t => _view.Opacity = t);
    }

    private static async Task WaitForScreenAsync(Lifetime lifetime)
    {
        var (shell, opened) = (Shell.current!, new TaskCompletionSource());
        await LetOthersFirstAsync(lifetime);
        shell.When(lifetime, () => !shell.menus.isInTransition, opened.SetResult);
        await opened.Task.WaitAsync(lifetime.closing);
    }

    private static async Task LetOthersFirstAsync(Lifetime lifetime)
    {
        await Dispatcher.Yield(DispatcherPriority.Background);
        lifetime.closing.ThrowIfCancellationRequested();
    }

    /// <summary>The scene of the tile, kept from one home screen to the next: reading its drawing takes several frames.</summary>
    public sealed class Kept : IAccountData
    {
        private GardenLook? _look;

        public GardenStage? stage { get; private set; }

        public Task LoadAsync() => Task.CompletedTask;

        public bool Has(GardenLook look) => _look?.HasSamePicture(look) == true;

        public async Task BuildAsync(GardenLook look, Lifetime lifetime)
        {
            var world = new SceneWorld(new Random(0)); // the same garden gives the same picture
            var built = new GardenStage(world, GardenStage.OfScore(look.scorePercent));
            await LetOthersFirstAsync(lifetime);
            built.Show(true);
            built.SetAnimals(look.animals);
            built.fountain.SetFlow(look.fountainFlow);
            await LetOthersFirstAsync(lifetime);
            (_look, stage) = (look, built);
        }
    }
}
