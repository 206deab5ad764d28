using System.Runtime.CompilerServices;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Controls.Documents;
using Avalonia.Headless.XUnit;

namespace Tovin.Tests;

public sealed class TextLocalisationTests : IDisposable
{
    private readonly int _language = L.CurrentLanguageIdx;
    private readonly StackPanel _shown = new();

    public TextLocalisationTests()
    {
        L.LoadLocalisation("""{"TL_Yes": {"ru": "oui", "en": "yes"}, "TL_Bold": {"ru": "très <b>bien</b>", "en": "very good"}, "TL_Tip": {"ru": "astuce"}}""");
        L.SetLanguage(SystemLanguage.Russian);
    }

    public void Dispose()
    {
        _shown.Children.Clear(); // until they are collected, they would follow the next tests into a language that they have no text for
        L.SetLanguage(_language);
    }

    [AvaloniaFact]
    public void Every_kind_of_control_follows_the_language()
    {
        var label = new TextBlock();
        var button = new Button();
        var expander = new Expander();
        var entry = new MenuItem();
        var box = new TextBox();
        var iconButton = new Button { Content = new Border() };
        Show(label, button, expander, entry, box, iconButton);
        foreach (var control in new Control[] { label, button, expander, entry })
            TextLocalisation.SetId(control, "TL_Yes");
        TextLocalisation.SetPlaceholderId(box, "TL_Yes");
        TextLocalisation.SetTipId(iconButton, "TL_Yes");
        TextLocalisation.SetNameId(box, "TL_Yes");
        object?[] Shown() =>
        [
            label.Text, button.Content, expander.Header, entry.Header, box.PlaceholderText,
            ToolTip.GetTip(iconButton), AutomationProperties.GetName(iconButton), AutomationProperties.GetName(box),
        ];

        Assert.All(Shown(), text => Assert.Equal("oui", text));
        L.SetLanguage(SystemLanguage.English);
        Assert.All(Shown(), text => Assert.Equal("yes", text));
    }

    [AvaloniaFact]
    public void A_control_that_was_away_catches_up_when_it_comes_back()
    {
        var button = new Button();
        TextLocalisation.SetId(button, "TL_Yes");
        L.SetLanguage(SystemLanguage.English);

        Show(button);

        Assert.Equal("yes", button.Content);
    }

    [AvaloniaFact]
    public void A_tip_does_not_speak_over_a_visible_text()
    {
        var button = new Button();
        TextLocalisation.SetTipId(button, "TL_Tip");
        TextLocalisation.SetId(button, "TL_Yes");

        Assert.Null(AutomationProperties.GetName(button));
    }

    [AvaloniaFact]
    public void A_fallback_stays_and_a_text_follows()
    {
        var label = new TextBlock();
        Show(label);

        LocText.Apply(label, "TL_Yes", "sinon");
        L.SetLanguage(SystemLanguage.English);
        Assert.Equal("yes", label.Text);

        LocText.Apply(label, "TL_None", "sinon");
        L.SetLanguage(SystemLanguage.Russian);
        Assert.Equal("sinon", label.Text);
    }

    [AvaloniaFact]
    public void Tags_become_styles_and_go_with_the_text()
    {
        var label = new TextBlock();
        Show(label);

        TextLocalisation.SetId(label, "TL_Bold");
        Assert.Equal("très bien", label.Inlines!.Text);
        Assert.IsType<Span>(label.Inlines[1]);

        L.SetLanguage(SystemLanguage.English);
        Assert.Equal("very good", label.Text);
    }

    [AvaloniaFact]
    public void A_closed_view_is_not_kept()
    {
        var label = MakeLabel();

        GC.Collect();
        GC.WaitForPendingFinalizers();
        GC.Collect();

        Assert.False(label.TryGetTarget(out _));
    }

    private void Show(params Control[] controls)
    {
        _shown.Children.AddRange(controls);
        _ = new Window { Content = _shown };
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static WeakReference<TextBlock> MakeLabel()
    {
        var label = new TextBlock();
        TextLocalisation.SetId(label, "TL_Bold");
        return new WeakReference<TextBlock>(label);
    }
}
