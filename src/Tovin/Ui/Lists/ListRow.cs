using Avalonia;
using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>A row of a list, with the frame that it has while it is carried.</summary>
public class ListRow(Func<Control> make, double expectedHeight) : Border
{
    /// <summary>Where it stands in its list, also while it is not shown.</summary>
    public Rect place { get; set; }

    /// <summary>None when it was never shown.</summary>
    public double? KnownHeight => DesiredSize.Height > 0 ? DesiredSize.Height : expectedHeight > 0 ? expectedHeight : null;

    /// <summary>It must stay, even far from the window: the user is working in it or carrying it.</summary>
    public bool isHeld => IsKeyboardFocusWithin || Classes.Contains("lifted") || this.IsVisualAncestorOf(ReorderableList.Active);

    public void Build() => Child ??= make();
}
