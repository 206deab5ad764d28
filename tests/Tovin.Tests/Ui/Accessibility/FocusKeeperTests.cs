using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Threading;
using Tovin.Accounts;

namespace Tovin.Tests.Ui;

/// <summary>Where the keyboard is after the program has changed what is around it.</summary>
public sealed class FocusKeeperTests : ProgramTest
{
    private readonly StackPanel _rows = new();
    private readonly Popup _popup;

    public FocusKeeperTests()
    {
        Open();
        _popup = app.popupManager.OpenPopup<Popup>();
        _popup.Content = _rows;
        Show("a", "b", "c");
        _popup.Focus();
        PressKey(PhysicalKey.Tab);
        PressKey(PhysicalKey.Tab);
    }

    private string? ringed => window.FocusManager!.GetFocusedElement() is Control control && control.Classes.Contains(":focus-visible")
        ? AutomationProperties.GetName(control)
        : null;

    [AvaloniaTheory]
    [InlineData("b a c", "b")]
    [InlineData("a c d", "c")]
    [InlineData("a", "a")]
    public void A_list_that_is_made_anew_keeps_the_keyboard(string rows, string expected)
    {
        Show(rows.Split(' '));
        Assert.Equal(expected, ringed);
    }

    [AvaloniaFact]
    public void Tab_goes_on_beside_a_control_that_was_switched_off()
    {
        _rows.Children[0].IsEnabled = _rows.Children[1].IsEnabled = false;
        PressKey(PhysicalKey.Tab);
        Assert.Equal("c", ringed);
    }

    [AvaloniaFact]
    public void The_ring_comes_back_with_the_focus_when_a_popup_closes()
    {
        app.popupManager.Tell("Titre", "Texte");
        PressKey(PhysicalKey.Escape);
        Assert.Equal("b", ringed);
    }

    [AvaloniaFact]
    public async Task The_keyboard_goes_on_beside_a_control_of_the_screen_that_went_while_a_popup_was_open()
    {
        _popup.Content = null;
        _popup.ClosePopup();
        await app.menuManager.OpenAsync<MenuLogin>();
        app.menuManager.currentMenu!.Content = _rows;
        window.UpdateLayout();
        _rows.Children[1].Focus();
        app.popupManager.Tell("Titre", "Texte");
        Show("a", "c");
        PressKey(PhysicalKey.Escape);
        Assert.Equal("c", ringed);
    }

    private void Show(params string[] names)
    {
        _rows.Children.Clear();
        _rows.Children.AddRange(names.Select(name => new Button { [AutomationProperties.NameProperty] = name }));
        window.UpdateLayout();
        Dispatcher.UIThread.RunJobs();
    }
}
