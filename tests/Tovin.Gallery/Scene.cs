using Avalonia;
using Avalonia.Controls;

namespace Tovin.Gallery;

/// <summary>One thing to look at, with sample data: a control alone, a screen or a popup.</summary>
/// <param name="Name">Its folder and type, which also name its picture.</param>
/// <param name="Show">Shows it on the stage.</param>
public sealed record Scene(string Name, Func<Stage, Task> Show)
{
    /// <summary>The type in its name: "MenuAgenda" of "Calendar/MenuAgenda week" or "Calendar/MenuAgenda-empty".</summary>
    public string Subject => new([.. Name[(Name.IndexOf('/') + 1)..].TakeWhile(char.IsLetterOrDigit)]);

    /// <summary>Controls on a plain ground.</summary>
    public static Scene Of(string name, Func<Control> make) => new(name, stage =>
    {
        stage.ShowAlone(new ScrollViewer { Content = new Border { Padding = new Thickness(20), Child = make() } });
        return Task.CompletedTask;
    });

    /// <summary>A screen, opened the way the program does it. What it is opened with is set before.</summary>
    public static Scene Screen(string name, MenuId id, Action<Menu>? set = null) => new(name, stage =>
    {
        stage.app.menuManager.Open(id, set);
        return Task.CompletedTask;
    });

    /// <summary>A popup over the home screen. What the program sets after opening it is set here.</summary>
    public static Scene Popup<T>(string name, Action<T>? set = null) where T : Popup, new() => new(name, async stage =>
    {
        stage.app.menuManager.Open(MenuId.MenuHome);
        await stage.SettleAsync();
        var popup = stage.app.popupManager.OpenPopup<T>();
        set?.Invoke(popup);
    });

    public override string ToString() => Name;
}
