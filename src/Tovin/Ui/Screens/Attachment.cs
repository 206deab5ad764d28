using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>The lifetime of a row or other part of a view.</summary>
public static class Attachment
{
    /// <summary>
    /// Calls <paramref name="start"/> each time the control comes into the window, with a lifetime that ends when it leaves.
    /// A control that is moved to another place begins anew.
    /// </summary>
    public static void WhileAttached(this Control control, Action<Lifetime> start)
    {
        Lifetime? lifetime = null;
        control.AttachedToVisualTree += (_, _) => Begin();
        control.DetachedFromVisualTree += (_, _) => lifetime?.End();
        if (control.IsAttachedToVisualTree())
            Begin();

        // A closed view is seen while it fades; its parts are at rest by then.
        void Begin()
        {
            var view = control.GetSelfAndVisualAncestors().Select(part => (part as Menu)?.lifetime ?? (part as Popup)?.lifetime).FirstOrDefault(found => found != null);
            lifetime = (view ?? Shell.current?.lifetime)?.CreateChild() ?? new Lifetime();
            if (!lifetime.hasEnded)
                start(lifetime);
        }
    }
}
