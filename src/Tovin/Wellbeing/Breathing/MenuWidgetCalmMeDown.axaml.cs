/*
 * Shows a breathing circle with a guiding word, and runs its animation only while this menu is the
 * current one and the window is not minimized. Changes of menu and window state both lead to
 * BreatheWhileSeen, which starts or ends a child lifetime; the animator reports each turn of the
 * breath to TellBreath.
 */
using Avalonia;

namespace Tovin.Wellbeing;

/// <summary>A circle to breathe with. It rests while nobody can see it.</summary>
public partial class MenuWidgetCalmMeDown : MenuWidgetBase
{
    private readonly Shell _shell = Shell.current!;
    private Lifetime? _breathing;

    public MenuWidgetCalmMeDown()
    {
        InitializeComponent();
        // Both share one transform object, so the edge scales with the breath but does not take
        // its opacity.
        _edge.RenderTransform = _breath.RenderTransform;
        _breath.alphas = (0.2, 0.55); // the skin's green at its full strength is too loud for so large a shape
        TextLocalisation.SetId(_guide, MotionSettings.reduceMotion ? "MenuWidgetCalmMeDown_GuideStill" : "MenuWidgetCalmMeDown_Guide");
        _breath.onTurned += TellBreath;
        _shell.menus.onCurrentChanged.Listen(lifetime, BreatheWhileSeen);
        _shell.onMinimizedChanged.Listen(lifetime, BreatheWhileSeen);
    }

    protected override Size MeasureOverride(Size available)
    {
        var edge = Layout.GetShape(this) == WindowShape.Portrait ? 20 : 32;
        _page.Margin = new Thickness(edge, 0, edge, Layout.GetCovered(this));
        return base.MeasureOverride(available);
    }

    private void TellBreath(bool isIn)
    {
        TextLocalisation.SetId(_word, isIn ? "MenuWidgetCalmMeDown_In" : "MenuWidgetCalmMeDown_Out");
        if (_shell.popups.topPopup == null)
            AccessibilityManager.Announce(_word.Text, nameof(MenuWidgetCalmMeDown));
    }

    private void BreatheWhileSeen()
    {
        // Either event may come while the breath is already running; a second Start would add
        // another frame loop and announce each turn twice.
        if (_shell.menus.currentMenu != this || _shell.isMinimized)
            _breathing?.End();
        else if (_breathing is not { hasEnded: false })
            _breath.Start(_breathing = lifetime.CreateChild());
    }
}
