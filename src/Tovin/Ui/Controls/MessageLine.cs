using Avalonia.Automation;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>The line of a form that says what went wrong or well. Without a text it takes no room.</summary>
public class MessageLine : ContentControl, ITextLocalizer
{
    private static readonly string[] Looks = ["alert", "success", "info"];

    private Func<string>? _text;

    public MessageLine()
    {
        Classes.AddRange(["message", "inset"]);
        IsVisible = false;
        AutomationProperties.SetLiveSetting(this, AutomationLiveSetting.Assertive);
        L.AddTextLocalizerListener(this);
    }

    protected override Type StyleKeyOverride => typeof(ContentControl);

    public void Show(string textId, string look = "alert") => Show(() => L.Get(textId), look);

    /// <summary>Shows a text that is put together, and does so again when the language changes.</summary>
    public void Show(Func<string> text, string look = "alert")
    {
        if (IsVisible && Equals(Content, text()))
            AccessibilityManager.Announce(text()); // nothing changes, but it has happened again
        _text = text;
        foreach (var known in Looks)
            Classes.Set(known, known == look);
        IsVisible = true;
        OnLanguageChanged();
    }

    /// <summary>For a line that may lie outside what is visible of its page.</summary>
    public void ShowInView(string textId, string look = "alert") => ShowInView(() => L.Get(textId), look);

    /// <inheritdoc cref="ShowInView(string, string)"/>
    public void ShowInView(Func<string> text, string look = "alert")
    {
        Show(text, look);
        UpdateLayout();
        this.BringIntoView();
    }

    public void Hide()
    {
        _text = null;
        IsVisible = false;
        OnLanguageChanged();
    }

    public void OnLanguageChanged() => Content = _text?.Invoke();
}
