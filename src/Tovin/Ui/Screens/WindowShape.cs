using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>What the window's size means for the screens in it; inherited by every control below the root panel.</summary>
public enum WindowShape
{
    /// <summary>Higher than wide: one column, the navigation bar at the bottom.</summary>
    Portrait,

    /// <summary>Wider than high: the navigation bar at the left, else the same order.</summary>
    Wide,

    /// <summary>Wide, with room for a context column beside the content.</summary>
    Roomy,
}

/// <summary>Hands the window's shape down the tree.</summary>
public sealed class Layout : AvaloniaObject
{
    public const double RoomyWidth = 1000;

    public static readonly AttachedProperty<WindowShape> ShapeProperty =
        AvaloniaProperty.RegisterAttached<Layout, Visual, WindowShape>("Shape", inherits: true);

    /// <summary>The height that the navigation bar covers at the foot of a screen.</summary>
    public static readonly AttachedProperty<double> CoveredProperty =
        AvaloniaProperty.RegisterAttached<Layout, Visual, double>("Covered", inherits: true);

    /// <summary>The same as <see cref="UITextStyleManager.isLarge"/>, for who must follow it.</summary>
    public static readonly AttachedProperty<bool> HasLargeTextProperty =
        AvaloniaProperty.RegisterAttached<Layout, Visual, bool>("HasLargeText", inherits: true);

    public static WindowShape GetShape(Visual visual) => visual.GetValue(ShapeProperty);

    public static void SetShape(Visual visual, WindowShape shape) => visual.SetValue(ShapeProperty, shape);

    public static double GetCovered(Visual visual) => visual.GetValue(CoveredProperty);

    public static void SetCovered(Visual visual, double height) => visual.SetValue(CoveredProperty, height);

    /// <summary>Puts tiles to choose from side by side, and one below the other where texts are large.</summary>
    public static void SetColumns(Panel tiles, StyledProperty<int> columns, int usual) =>
        tiles.Bind(columns, tiles.GetObservable(HasLargeTextProperty, isLarge => isLarge ? 1 : usual));

    public static WindowShape ShapeOf(Size size) =>
        size.Width <= size.Height ? WindowShape.Portrait : size.Width < RoomyWidth ? WindowShape.Wide : WindowShape.Roomy;
}
