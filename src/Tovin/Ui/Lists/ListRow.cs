using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>A row of a list, with the frame that it has while it is carried.</summary>
public class ListRow : Border
{
    /// <summary>It must stay, even far from the window: the user is working in it or carrying it.</summary>
    public bool isHeld => IsKeyboardFocusWithin || Classes.Contains("lifted") || this.IsVisualAncestorOf(ReorderableList.Active);
}
