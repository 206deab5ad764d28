/*
 * Exercises the main window with the home screen open: keys and mouse buttons go in as raw input,
 * and the tests read back the zoom, size, state, announcements or hit targets. Those that depend
 * on layout or timers call Pass, which first runs the queued work and then moves the simulated
 * clock. A few tests use the window only as a host for popups, guides and the registration of
 * screens.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.Ambiances;
using Tovin.App;

namespace Tovin.Tests;

/// <summary>What the window does on every screen: zoom, the way back, its size, what it has a screen reader say.</summary>
public sealed class WindowTests : ProgramTest
{
    public WindowTests() => Open().app.menuManager.Open<MenuHome>();

    /// <summary>
    /// Each case starts at 1.2. The symbol decides if there is one, so "6" does nothing on the key
    /// that gives a minus on a French keyboard; without a symbol, the key itself counts. AltGr
    /// arrives as Control with Alt and must not zoom, while Control with "à" resets.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(Key.D6, RawInputModifiers.Control, "-", 1.1)] // a French keyboard
    [InlineData(Key.D6, RawInputModifiers.Control, null, 1.1)]
    [InlineData(Key.D6, RawInputModifiers.Control, "6", 1.2)]
    [InlineData(Key.D0, RawInputModifiers.Control | RawInputModifiers.Alt, "@", 1.2)]
    [InlineData(Key.D0, RawInputModifiers.Control, "à", 1)]
    public void Zoom_keys_work_on_every_keyboard(Key key, RawInputModifiers modifiers, string? symbol, double zoom)
    {
        foreach (var step in new[] { Key.D0, Key.Add, Key.Add })
            window.KeyPress(step, RawInputModifiers.Control, PhysicalKey.None, null);
        window.KeyPress(key, modifiers, PhysicalKey.None, symbol);
        var shown = (((LayoutTransformControl)window.Content!).LayoutTransform as ScaleTransform)?.ScaleX ?? 1;
        // Resets the zoom before the assertion, so that a failure leaves none behind.
        window.KeyPress(Key.D0, RawInputModifiers.Control, PhysicalKey.None, null);
        Assert.Equal(zoom, shown, 3);
    }

    [AvaloniaTheory]
    [InlineData(Key.Escape, WindowState.Normal)]
    [InlineData(Key.BrowserBack, WindowState.Minimized)]
    [InlineData(null, WindowState.Minimized)] // the mouse's back button
    public void Each_way_back_closes_a_popup_but_Escape_never_minimises(Key? key, WindowState atHome)
    {
        var popup = app.popupManager.Tell(null, "Bonjour");
        GoBack();
        // The first step back closes the popup alone; only the second, with nothing left to close,
        // may reach the window.
        Assert.Equal((false, WindowState.Normal), (popup.isOpen, window.WindowState));
        GoBack();
        Assert.Equal(atHome, window.WindowState);

        void GoBack()
        {
            if (key != null)
                window.KeyPress(key.Value, RawInputModifiers.None, PhysicalKey.None, null);
            else
                window.MouseDown(new Point(200, 450), MouseButton.XButton1);
        }
    }

    [AvaloniaFact]
    public void The_next_window_is_maximised_again_and_remembers_the_size_before_that()
    {
        WindowMemory.Attach(window);
        (window.Width, window.Height) = (700, 720);
        // A size held for a second is remembered.
        Pass(1);
        (window.Width, window.Height) = (1200, 1000); // the size may come before the state
        // Too short for the size of 1200 by 1000 to count as chosen, because the maximised state
        // follows at once. The next window therefore gets 700 by 720 for when it is restored.
        Pass(0.1);
        window.WindowState = WindowState.Maximized;
        Pass(1);
        var next = new Window { Width = 430, Height = 900 };
        WindowMemory.Attach(next);
        Assert.Equal((700, 720, WindowState.Maximized), (next.Width, next.Height, next.WindowState));
    }

    /// <summary>
    /// The height stays 40 below that of the screen: 500 gives 460 and 582 gives 542, while 1040
    /// leaves room for the full 900. The least height of 640 shrinks along when less is shown.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(1920, 1040, 900, 640)]
    [InlineData(960, 500, 460, 460)] // the same at a scaling of 200 %
    [InlineData(1092, 582, 542, 542)] // 1366 x 768 at 125 %
    public void On_a_low_screen_the_whole_window_is_seen_with_what_is_docked_at_its_foot(double width, double height, double shown, double least)
    {
        app.menuManager.Open<MenuWidgetTimeTimer>();
        WindowMemory.Fit(window, new Size(width, height));
        Pass(1);
        Assert.Equal((430, shown, least), (window.Width, window.Height, window.MinHeight));
        // The lower edge of both the start button and the bar must lie inside the window.
        foreach (var docked in new Control[] { window.FindDescendantOfType<MenuWidgetTimeTimer>()!._startButton, window.root.navBar._bar })
            Assert.InRange(docked.TranslatePoint(new Point(0, docked.Bounds.Height), window)!.Value.Y, 200, shown);
    }

    [AvaloniaFact]
    public void The_navigation_bar_is_as_high_as_before_after_the_window_was_wide()
    {
        var before = BarHeightAt(430, 900);
        // Called only for its effect: the wide layout must leave no trace in the narrow one.
        BarHeightAt(1280, 800);
        Assert.Equal(before, BarHeightAt(430, 900));

        double BarHeightAt(double width, double height)
        {
            (window.Width, window.Height) = (width, height);
            Pass(1);
            return window.root.navBar._bar.Bounds.Height;
        }
    }

    [AvaloniaFact]
    public void Close_announcements_are_all_said_but_of_one_topic_only_the_last()
    {
        // Lets earlier announcements pass, so that they do not mix with these.
        Pass(1);
        AccessibilityManager.Announce("C’est enregistré.");
        for (var page = 1; page <= 10; page++)
        {
            // Each call comes before the waiting texts are spoken, so all are gathered. The pages
            // share a topic and replace one another, leaving "Page 10"; a full stop is added
            // between texts only where one is missing.
            Pass(0.2);
            AccessibilityManager.Announce($"Page {page}", "title");
        }
        AccessibilityManager.Announce("Nouveau message");
        Pass(0.5);
        Assert.Equal("C’est enregistré. Page 10. Nouveau message", window.root.announcer.Text);
        AccessibilityManager.Announce("Minuteur");
        Pass(0.5);
        // What was said before is replaced, not repeated.
        Assert.Equal("Minuteur", window.root.announcer.Text);
    }

    [AvaloniaFact]
    public void A_screen_that_was_forgotten_is_named()
    {
        // The message must name the screen, whether it is opened or added without having been
        // registered.
        Assert.Contains(nameof(Forgotten), Assert.Throws<InvalidOperationException>(() => app.menuManager.Open<Forgotten>()).Message);
        Assert.Contains(nameof(Forgotten), Assert.Throws<InvalidOperationException>(app.menuManager.Add<Forgotten>).Message);
    }

    [AvaloniaFact]
    public void What_a_user_typed_is_never_read_as_a_tag_or_a_mark()
    {
        var popup = app.popupManager.OpenPopup<PopupConfirm>();
        // The tags of the template take effect, but not those in the values. The "{1}" inside the
        // first value is not filled in, and "$0" is not taken for a reference to a match.
        popup.SetRichBody("<b>{0}</b> : {1}", ("{0}", "<i>{1}</b>"), ("{1}", "$0"));
        Assert.Equal("<i>{1}</b> : $0", AccessibilityLabels.TextOf(popup._body));
        popup.SetBody("<b>Inès</b>");
        Assert.Equal("<b>Inès</b>", AccessibilityLabels.TextOf(popup._body));
    }

    [AvaloniaFact]
    public void A_guide_finds_an_element_of_the_navigation_bar()
    {
        Pass(0);
        GuideAnchors.TryFind("NavBar/Agenda", out var targets);
        Assert.Equal([window.root.navBar._agenda], targets);
    }

    [AvaloniaTheory]
    [InlineData(430, 900, 1, false)]
    [InlineData(360, 640, 2, true)]
    public void Every_answer_of_the_questionnaire_can_be_reached(int width, int height, double textScale, bool needsWheel)
    {
        (window.Width, window.Height, UITextStyleManager.scale) = (width, height, textScale);
        app.menuManager.Open<MenuQuestions>();
        var screen = (MenuQuestions)app.menuManager.currentMenu!;
        for (var page = 0; page < screen.pageCount; page++)
        {
            screen._scroll.SelectedIndex = page;
            Pass(0);
            // On the small window with doubled text, the wheel brings the foot of the page into
            // view; in the other case everything must be visible without it.
            for (var turn = 0; needsWheel && turn < 30; turn++)
                window.MouseWheel(new Point(10, height / 2), new Vector(0, -1));
            Pass(0);
            // The wheel may scroll within the page but not turn it.
            Assert.Equal(page, screen.currentPage);
            // Takes the last answer, the one most likely to be out of reach, and tests a point 4
            // above its lower edge.
            var answer = ((MenuPage)screen._scroll.SelectedItem!).GetVisualDescendants()
                .OfType<InputElement>().Last(part => part is InputQuestion or ToggleButton);
            var foot = answer.TranslatePoint(new Point(answer.Bounds.Width / 2, answer.Bounds.Height - 4), window)!.Value;
            window.CaptureRenderedFrame()?.Dispose(); // only what is drawn can be hit
            // The hit may be on a part inside the answer, so its ancestors are searched too; a bar
            // lying over it would fail here.
            Assert.True(window.InputHitTest(foot) is Visual hit && hit.GetSelfAndVisualAncestors().Contains(answer), $"Page {page + 1}: nothing to press at {foot}");
        }
    }

    private void Pass(double seconds)
    {
        // Queued work runs first, so that timers it starts exist before the clock moves. With zero
        // seconds this just settles the layout.
        Dispatcher.UIThread.RunJobs();
        Pass(TimeSpan.FromSeconds(seconds));
    }

    /// <summary>
    /// Deliberately registered nowhere, for the test that expects its name in the error.
    /// </summary>
    private sealed class Forgotten : Menu;
}
