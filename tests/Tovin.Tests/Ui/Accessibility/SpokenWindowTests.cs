using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.Threading;
using Avalonia.VisualTree;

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

    [AvaloniaFact]
    public void A_button_whose_text_changes_is_told_by_its_new_name()
    {
        var button = new Button { Content = "Pause" };
        window.root.guides.Children.Add(button);
        window.UpdateLayout();
        window.root.RefreshSpoken();
        Read();
        var (spoken, told) = (_spoken.GetChildren().Single(control => control.GetName() == "Pause"), new List<string>());
        spoken.PropertyChanged += (_, e) =>
        {
            if (e.Property == AutomationElementIdentifiers.NameProperty)
                told.Add(spoken.GetName());
        };
        button.Content = "Reprendre";
        Read();
        Assert.Equal(["Reprendre"], told.Distinct());
    }

    [AvaloniaFact]
    public void What_takes_the_keyboard_under_the_busy_lock_is_told_once_that_has_gone()
    {
        var settings = app.menuManager.currentMenu!.GetVisualDescendants().OfType<Button>().First(button => button.Name == "_settings");
        app.shell.busyLock.Lock(this, true, 0);
        Read();
        settings.Focus();
        var told = 0;
        settings.GotFocus += (_, _) => told++;
        Read();
        Assert.Equal(0, told);
        app.popupManager.topPopup!.IsVisible = false;
        window.root.RefreshSpoken();
        Read();
        Assert.Equal(1, told);
    }

    [AvaloniaTheory]
    [InlineData(2, 2)]
    [InlineData(4, 1)]
    public void Back_from_another_window_a_field_is_told_anew_and_does_not_notice(int start, int end)
    {
        var box = new TextBox { Text = "12/03" };
        window.root.guides.Children.Add(box);
        window.root.RefreshSpoken();
        Read();
        box.Focus(NavigationMethod.Tab);
        (box.CaretIndex, box.SelectionStart, box.SelectionEnd) = (end, start, end);
        var (isTold, isChecked) = (false, false);
        box.GotFocus += (_, _) => isTold = true;
        box.LostFocus += (_, _) => isChecked = true;
        _spoken.GoAway();
        _spoken.ComeBack(true);
        Assert.Equal((true, false, start, end), (isTold, isChecked, box.SelectionStart, box.SelectionEnd));
    }

    [AvaloniaTheory]
    [InlineData("#000000", "noir")]
    [InlineData("#FFFFFF", "blanc")]
    [InlineData("#CCCCCC", "gris clair")]
    [InlineData("#E53945", "rouge")]
    [InlineData("#8B5A2B", "marron")]
    [InlineData("#14532D", "vert foncé")]
    [InlineData("#A8CCF0", "bleu clair")]
    public void A_colour_is_said_in_words(string code, string name) => Assert.Equal(name, SpokenColor.NameOf(Color.Parse(code)));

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
