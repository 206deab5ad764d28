using Avalonia.Controls;

namespace Tovin.Gallery;

/// <summary>The list of scenes beside the program's window, with the skins.</summary>
public class SceneList : Window
{
    public SceneList(Stage stage)
    {
        (Title, Width, Height) = ("Tovin: scenes", 320, 900);
        var skins = new ComboBox { ItemsSource = SkinListAssets.packaged.skins.Select(entry => entry.id).ToList(), SelectedIndex = 0, Margin = new(12) };
        var scenes = new ListBox { ItemsSource = Scenes.all };
        DockPanel.SetDock(skins, Dock.Top);
        Content = new DockPanel { Children = { skins, scenes } };
        skins.SelectionChanged += (_, _) => UISkinManager.currentModel = SkinListAssets.packaged.GetEntryById((string)skins.SelectedItem!)!.model;
        scenes.SelectionChanged += (_, _) => stage.app.Run(() => stage.ShowAsync((Scene)scenes.SelectedItem!));
        Opened += (_, _) => stage.app.Run(() => stage.SignInAsync());
        Closed += (_, _) => stage.window.Close();
    }
}
