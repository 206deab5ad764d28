using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Reflective;

/// <summary>Leads to the companion's settings. With the class "icon" it fits into a top bar.</summary>
public class OpenReflectivePrefsButton : Button
{
    public OpenReflectivePrefsButton()
    {
        Look.SetIcon(this, Symbol.Settings);
        TextLocalisation.SetTipId(this, "MenuReflectivePrefs_Title");
        GuideAnchors.RegisterAs(this, nameof(MenuWidgetReflexiveTime), "Prefs", this);
        Click += (_, _) => Shell.current?.menus.Open<MenuReflectivePrefs>();
    }

    protected override Type StyleKeyOverride => typeof(Button);
}
