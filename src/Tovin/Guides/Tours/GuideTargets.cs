using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Presenters;
using Avalonia.Controls.Primitives;
using Avalonia.Interactivity;
using Avalonia.VisualTree;
using Toggle = Avalonia.Controls.Primitives.ToggleButton;

namespace Tovin.Guides;

/// <summary>What a guide must know of the controls that it points at.</summary>
internal static class GuideTargets
{
    /// <summary>These controls and all that can be seen in them.</summary>
    public static IEnumerable<Control> PartsOf(IEnumerable<Control> targets) =>
        targets.SelectMany(target => target.GetSelfAndVisualDescendants()).OfType<Control>().Where(part => part.IsEffectivelyVisible);

    /// <summary>Whether they hold a value that the user can change. Tabs lead elsewhere, so they count as buttons.</summary>
    public static bool Editable(Control[] targets) =>
        PartsOf(targets).Any(part => part.IsEffectivelyEnabled && part is TextBox or Slider or ComboBox or (Toggle and not RadioButton));

    /// <summary>Tells when the targets are used, and for a text whether it says anything. False when they hold no such control.</summary>
    public static bool Hook(Control[] targets, Lifetime lifetime, Action<bool> onActed)
    {
        var parts = PartsOf(targets).ToList();
        var hasText = parts.Any(part => part is TextBox);
        var hooks = parts.Select(part => part switch
        {
            TextBox box => box.AddDisposableHandler(TextBox.TextChangedEvent, (_, _) => onActed(!string.IsNullOrWhiteSpace(box.Text))),
            Toggle and not RadioButton => On(part, Toggle.IsCheckedChangedEvent),
            Button when !hasText => On(part, Button.ClickEvent),
            Slider => On(part, RangeBase.ValueChangedEvent),
            ComboBox => On(part, SelectingItemsControl.SelectionChangedEvent),
            _ => null,
        }).OfType<IDisposable>().ToList();
        hooks.ForEach(lifetime.Keep);
        return hooks.Count > 0;

        IDisposable On<T>(Control part, RoutedEvent<T> used) where T : RoutedEventArgs =>
            part.AddDisposableHandler(used, (_, _) => onActed(true), handledEventsToo: true);
    }

    /// <summary>Scrolls a target out from under the edges and the navigation bar.</summary>
    /// <param name="roomBelow">So much more is brought into view under it, as far as that goes.</param>
    public static void ScrollIntoView(Control target, double roomBelow) =>
        target.BringIntoView(new Rect(target.Bounds.Size).Inflate(new Thickness(0, 0, 0, Math.Max(roomBelow, Layout.GetCovered(target)))));

    /// <summary>Where the targets can be seen in the overlay; empty when they are scrolled away.</summary>
    public static Rect BoundsIn(Visual overlay, Control[] targets)
    {
        var all = default(Rect);
        foreach (var target in targets)
        {
            var seen = target.IsEffectivelyVisible ? Project(target) : default;
            for (var around = target.GetVisualParent(); around != null; around = around.GetVisualParent())
            {
                if (around is ScrollContentPresenter)
                    seen = seen.Intersect(Project(around));
            }
            all = all.Union(seen);
        }
        return all;

        Rect Project(Visual part) => part.TransformToVisual(overlay) is { } matrix ? new Rect(part.Bounds.Size).TransformToAABB(matrix) : default;
    }
}
