using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

public static class UtilsUI
{
    /// <summary>Whether the pointer is over any control in the window that the filter takes.</summary>
    public static bool IsPointerOverUIObject(Predicate<Control>? filter = null) =>
        Shell.current?.root.GetVisualDescendants().OfType<Control>().Any(control => control.IsPointerOver && filter?.Invoke(control) != false) == true;
}
