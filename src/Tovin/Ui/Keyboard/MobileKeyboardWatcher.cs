using Avalonia.Controls;
using Avalonia.Controls.Platform;

namespace Tovin.Ui;

/// <summary>The on-screen keyboard of tablets and the like. Where the system has none, its height stays 0.</summary>
public static class MobileKeyboardWatcher
{
    public static Signal OnChanged { get; } = new();

    /// <summary>How much of the window's foot the keyboard covers.</summary>
    public static double Height { get; private set; }

    public static void Watch(TopLevel top)
    {
        if (top.InputPane is { } keyboard)
            keyboard.StateChanged += (_, e) => Publish(e.NewState == InputPaneState.Open ? Math.Max(0, top.ClientSize.Height - e.EndRect.Top) : 0);
    }

    internal static void Publish(double height)
    {
        if (height == Height)
            return;
        Height = height;
        OnChanged.Raise();
    }
}
