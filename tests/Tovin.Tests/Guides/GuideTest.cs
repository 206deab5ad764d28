using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Guides;
using Tovin.Tests.Journeys;

namespace Tovin.Tests.Guides;

/// <summary>A user who is led by guides, and reaches only what mouse and keyboard reach through the overlay.</summary>
public abstract class GuideTest : Journey
{
    private int _clicks;

    private protected GuideOverlay overlay => app.guideRunner.overlay;

    /// <summary>What the bubble says; none while it is away.</summary>
    protected string? said => overlay.isShown ? overlay.bubble._body.Text : null;

    protected Control? focused => window.FocusManager?.GetFocusedElement() as Control;

    /// <summary>Guides start by themselves from now on; the question of the day has been asked.</summary>
    protected void AllowGuides()
    {
        PlayerPrefs.SetString(app.account.KeyOf("mood_question_day"), $"{Clock.Now:yyyy-MM-dd}");
        app.shell.mayInterrupt = true;
    }

    /// <summary>Lets time pass in small steps, so that a guide sees each of them.</summary>
    protected async Task LiveAsync(double seconds, Func<bool>? until = null)
    {
        await stage.SettleAsync();
        for (var passed = 0.0; passed < seconds && until?.Invoke() != true; passed += 0.5)
        {
            Pass(TimeSpan.FromSeconds(0.5));
            await stage.SettleAsync();
        }
    }

    /// <summary>Clicks where the control is, without scrolling. Says whether the click has reached it.</summary>
    protected bool Click(Control control)
    {
        window.UpdateLayout();
        AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // a click goes by the last picture
        var seen = GuideTargets.BoundsIn(window, [control]);
        var place = seen.Center + new Point(_clicks++ % 3 * 8 - 8, 0); // two on one spot would be a double click
        var isReached = window.InputHitTest(place) is Visual hit && (hit == control || control.IsVisualAncestorOf(hit));
        window.MouseDown(place, MouseButton.Left);
        window.MouseUp(place, MouseButton.Left);
        return isReached;
    }

    protected void TabTo(Control control)
    {
        for (var presses = 0; presses < 20 && focused != control; presses++)
            PressKey(PhysicalKey.Tab);
        Assert.Same(control, focused);
    }
}
