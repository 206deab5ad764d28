using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;
using FluentIcons.Common;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Social;

/// <summary>The alert button.</summary>
public sealed class ContactsOnBottom : Decorator
{
    public ContactsOnBottom() => IsRound = false;

    /// <summary>The choice of an alert is about to open.</summary>
    public event Action? onPressed;

    /// <summary>A circle over one word, where it shares its line; else a bar.</summary>
    public bool IsRound
    {
        set
        {
            if (Child?.Classes.Contains("row") == value)
                return;
            var button = value ? MakeCircle() : MakeBar();
            AccessibleElement.Ensure(button).labelKey = "Alert_Button";
            button.Click += (_, _) => OnAlertClicked();
            Child = button;
            GuideAnchors.Register(this, "Button", button);
        }
    }

    private void OnAlertClicked()
    {
        onPressed?.Invoke();
        AppManager.instance!.popupManager.OpenPopup<PopupAlert>();
    }

    private static Button MakeBar()
    {
        var button = new Button { Classes = { "alert" }, HorizontalAlignment = HorizontalAlignment.Stretch };
        Look.SetIcon(button, Symbol.PersonAlert);
        TextLocalisation.SetId(button, UITextStyleManager.isLarge ? "Alert_Button_Short" : "Alert_Button");
        return button;
    }

    private static Button MakeCircle()
    {
        var ink = UISkinManager.GetBrush(SkinColorDefinitions.Alert);
        var circle = new ContentControl
        {
            Classes = { "plate", "round" },
            HorizontalAlignment = HorizontalAlignment.Center,
            Background = null,
            Foreground = ink,
            BorderBrush = ink,
            BorderThickness = new Thickness(1.5),
        };
        Look.SetIcon(circle, Symbol.PersonAlert);
        var word = new TextBlock { Classes = { "Label", "alert" }, HorizontalAlignment = HorizontalAlignment.Center };
        TextLocalisation.SetId(word, "Alert_Button_Short");
        var content = new StackPanel { Spacing = 4, MinWidth = 66, Children = { circle, word } };
        return new Button { Classes = { "row" }, Padding = new Thickness(6), VerticalAlignment = VerticalAlignment.Top, Content = content };
    }
}
