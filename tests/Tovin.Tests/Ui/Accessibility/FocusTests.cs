using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.App;

namespace Tovin.Tests.Ui;

/// <summary>The program used by keyboard alone.</summary>
public sealed class FocusTests : ProgramTest
{
    private readonly MenuHome _home;

    public FocusTests()
    {
        Open();
        app.menuManager.Open<MenuHome>();
        _home = (MenuHome)app.menuManager.currentMenu!;
    }

    private Control Focused => (Control)window.FocusManager!.GetFocusedElement()!;

    [AvaloniaTheory]
    [InlineData(nameof(PopupParameters))]
    [InlineData(nameof(PopupVolumes))]
    [InlineData(nameof(PopupSkins))]
    public void Tab_goes_round_in_the_top_popup_in_reading_order(string name)
    {
        var popups = app.popupManager;
        popups.OpenPopup<PopupParameters>();
        Popup popup = name switch
        {
            nameof(PopupVolumes) => popups.OpenPopup<PopupVolumes>(),
            nameof(PopupSkins) => popups.OpenPopup<PopupSkins>(),
            _ => popups.OpenPopup<PopupParameters>(),
        };
        var walked = new List<Control>();
        for (; !walked.Contains(Focused); Press(Key.Tab))
            walked.Add(Focused);

        Assert.All(walked, control => Assert.True(popup.IsVisualAncestorOf(control)));
        Assert.True(walked.Count > 3);
        var close = walked.FindIndex(control => control.Name == "PART_Close"); // beside the title, so the first to be read
        Assert.Equal(walked.OrderBy(Row).ThenBy(Column), walked.Skip(close).Concat(walked.Take(close)));
    }

    [AvaloniaFact]
    public void Escape_leads_back_the_way_one_came()
    {
        _home._settings.Focus();
        Press(Key.Enter);
        var settings = (PopupParameters)app.popupManager.topPopup!;
        settings._volumes.Focus();
        Press(Key.Enter);
        Assert.IsType<Slider>(Focused);

        Press(Key.Escape);
        Assert.Equal(settings._volumes, Focused);
        Press(Key.Escape);
        Assert.Equal(_home._settings, Focused);
    }

    [AvaloniaFact]
    public void Arrow_keys_lead_from_row_to_row_and_move_a_slider()
    {
        var settings = app.popupManager.OpenPopup<PopupParameters>();
        settings._language.Focus();
        Press(Key.Down);
        Assert.Equal(settings._volumes, Focused);

        Press(Key.Enter);
        var slider = (Slider)Focused;
        slider.Value = 50;
        Press(Key.Left);
        Assert.Equal(48, slider.Value);
    }

    private double Row(Control control) => Math.Round(control.TranslatePoint(new Point(0, control.Bounds.Height / 2), window)!.Value.Y);

    private double Column(Control control) => control.TranslatePoint(default, window)!.Value.X;

    private void Press(Key key)
    {
        window.KeyPress(key, RawInputModifiers.None, PhysicalKey.None, null);
        window.KeyRelease(key, RawInputModifiers.None, PhysicalKey.None, null);
    }
}
