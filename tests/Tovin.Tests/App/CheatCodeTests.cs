/*
 * Types codes into the window as text and checks when they take effect. The first test uses the
 * program's own codes; the second makes its own CheatCodes and registers the test class as the
 * listener, whose answer decides whether the typed text is used up.
 */
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Tovin.App;

namespace Tovin.Tests;

public class CheatCodeTests : ProgramTest, CheatCodes.ISpecialCheatCode
{
    private readonly List<string> _heard = [];

    [AvaloniaFact]
    public async Task Codes_count_when_typed_in_one_go_outside_a_field()
    {
        await OpenAsAsync();
        app.menuManager.Open<MenuHome>();
        // The leading x spoils the code, and the language stays as it was until a pause of over a
        // second clears what was typed.
        window.KeyTextInput("xtoven");
        Assert.Equal("ru", L.CurrentLanguage.m_sLanguageISO6391);
        Pass(TimeSpan.FromSeconds(1.1));
        window.KeyTextInput("TOVENtovsizetovlog");
        Assert.Equal("en", L.CurrentLanguage.m_sLanguageISO6391);
        Assert.Contains(window.root.Children.OfType<OverlayLabel>(), label => label.text == $"{window.Width}x{window.Height} - DPI 96");
        Assert.Contains("[Server]", window.root.Children.OfType<LogConsole>().Single().text);
        // The same code a second time takes its label away again.
        window.KeyTextInput("tovsizetovlog");
        Assert.Empty(window.root.Children.OfType<OverlayLabel>());

        var box = new TextBox();
        stage.ShowAlone(box);
        window.UpdateLayout();
        box.Focus();
        window.KeyTextInput("tovfr");
        Assert.Equal(("tovfr", "en"), (box.Text, L.CurrentLanguage.m_sLanguageISO6391));
    }

    [AvaloniaFact]
    public void A_code_with_a_free_part_stays_typed_unless_it_is_taken()
    {
        Open();
        app.menuManager.Open<MenuHome>();
        var codes = new CheatCodes(window, app.lifetime) { m_dictSpecialCodes = { ["day"] = 5 } };
        codes.AddSpecialCheatCodeCbk(this);
        window.KeyTextInput("day12day99");
        Assert.Equal(["day 12", "day 99"], _heard);
        // The listener took "day12", which cleared it, but not "day99", whose five characters are
        // still held.
        Assert.Equal(5, codes.GetKeysLength());
    }

    public bool OnSpecialCheatCode(string sLeftCode, string sRightCode)
    {
        _heard.Add($"{sLeftCode} {sRightCode}");
        return sRightCode == "12";
    }
}
