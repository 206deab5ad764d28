using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Wellbeing;

/// <summary>Leads to what the user allows to be counted. With the class "icon" it fits into a top bar.</summary>
public class OpenWellnessConsentButton : Button
{
    public OpenWellnessConsentButton()
    {
        Look.SetIcon(this, Symbol.ShieldCheckmark);
        TextLocalisation.SetTipId(this, "MenuWellnessConsent_Title");
        Click += (_, _) => Shell.current?.menus.Open<MenuWellnessConsent>();
    }

    protected override Type StyleKeyOverride => typeof(Button);
}
