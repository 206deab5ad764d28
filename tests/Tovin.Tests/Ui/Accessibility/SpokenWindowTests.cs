using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Threading;

namespace Tovin.Tests.Ui;

/// <summary>What a screen reader on Linux finds and hears.</summary>
public sealed class SpokenWindowTests : ProgramTest
{
    private readonly SpokenWindow _spoken;

    public SpokenWindowTests()
    {
        Open();
        _spoken = new SpokenWindow(window);
        app.menuManager.Open(MenuId.MenuHome);
    }

    [AvaloniaFact]
    public void A_popup_is_all_that_there_is_to_read_and_has_no_parts_without_a_name()
    {
        Assert.Contains("Button Réglages", Read());
        var popup = Ask();
        Assert.Equal(
            ["Text Supprimer la liste ?", "Button Fermer", "Text Ses tâches seront effacées.", "Button Annuler", "Button Supprimer la liste ?, Ses tâches seront effacées., OK"],
            Read());
        popup.ClosePopup();
        Assert.Contains("Button Réglages", Read());
    }

    [AvaloniaFact]
    public void A_message_that_comes_by_itself_is_said_once()
    {
        Read();
        var said = new List<object?>();
        foreach (var control in _spoken.GetChildren())
        {
            control.PropertyChanged += (_, e) =>
            {
                if (e.Property == AutomationElementIdentifiers.HelpTextProperty)
                    said.Add(e.NewValue);
            };
        }
        window.root.announcer.Text = "C’est enregistré.";
        Read();
        Read();
        Assert.Equal(["C’est enregistré."], said);
    }

    [AvaloniaFact]
    public void A_button_that_is_no_longer_greyed_is_handed_over_anew()
    {
        var button = new Button { Content = "Suivant", IsEnabled = false };
        window.root.guides.Children.Add(button);
        window.root.RefreshSpoken();
        Read();
        var greyed = _spoken.GetChildren().Single(control => control.GetName() == "Suivant");
        button.IsEnabled = true;
        Read();
        Assert.NotSame(greyed, _spoken.GetChildren().Single(control => control.GetName() == "Suivant"));
    }

    private PopupConfirm Ask()
    {
        var popup = app.popupManager.OpenPopup<PopupConfirm>();
        popup.SetTitle("Supprimer la liste ?");
        popup.SetBody("Ses tâches seront effacées.");
        return popup;
    }

    private List<string> Read()
    {
        Dispatcher.UIThread.RunJobs();
        Assert.All(_spoken.GetChildren(), control => Assert.Empty(control.GetChildren()));
        return [.. _spoken.GetChildren().Select(control => $"{control.GetAutomationControlType()} {control.GetName()}")];
    }
}
