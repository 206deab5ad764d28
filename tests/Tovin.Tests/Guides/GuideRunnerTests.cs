/*
 * Tests when a guide starts, waits, gives up or ends, and that popups, the alert button and the
 * keyboard stay within reach meanwhile. Most tests call PlayAsync, which has the server answer
 * with one guide named "test" made of the given steps and waits until it runs on the home screen.
 * They then let time pass with LiveAsync and compare the bubble's words, the runner's state and
 * the seen mark. A guide that is given up stays unseen; one that is skipped or finished is marked
 * seen.
 */
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.App;
using Tovin.Guides;
using Tovin.Notifications;
using Tovin.Social;

namespace Tovin.Tests.Guides;

/// <summary>When guides start, and that nothing traps their user.</summary>
public class GuideRunnerTests : GuideTest
{
    private const string Call = "GET /api/app-guides";

    [AvaloniaFact]
    public async Task A_guide_waits_for_quiet_shields_the_screen_and_is_skipped_until_the_list_switches_it_on()
    {
        await OpenAsAsync();
        AllowGuides();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        // An open popup holds the guide back for as long as it stays; the guide comes within a
        // second of its closing.
        var popup = app.popupManager.Tell(null, "Un instant");
        await LiveAsync(2);
        Assert.Null(said);
        popup.ClosePopup();
        await LiveAsync(1);
        Assert.True(Sees("Bienvenue dans Tovin"));

        var home = (MenuHome)app.menuManager.currentMenu!;
        // The overlay takes the click. The button is then focused directly, to show that Enter
        // does not get through either.
        Assert.False(Click(home._settings));
        home._settings.Focus();
        PressKey(PhysicalKey.Enter);
        Assert.Null(app.popupManager.topPopup);
        // Escape skips the guide, and skipping counts as seen.
        PressKey(PhysicalKey.Escape);
        await LiveAsync(2);
        Assert.True(AppGuideService.IsSeen("first_launch") && said == null);

        await PressAsync("MenuHome_Settings");
        await PressAsync("PopupParameters_Guides");
        await PressAsync("GuideGroup_FirstSteps"); // on, for two of its three guides are unseen
        // The first press switches the group off and marks its guides seen, "widgets" among them
        // though it never ran. The second marks them unseen again, so the welcome returns once the
        // popups are closed.
        Assert.True(AppGuideService.IsSeen("widgets"));
        await PressAsync("GuideGroup_FirstSteps");
        await PressAsync("Global_Ok");
        PressKey(PhysicalKey.Escape);
        await SeeAsync("Bienvenue dans Tovin");
        // One fetch has served both showings and the list of guides.
        Assert.Single(server.Calls(Call));

        // Leaving the account in the middle of a guide ends it and takes the overlay away without
        // marking it seen.
        await app.LeaveAccountAsync();
        await LiveAsync(1);
        Assert.False(app.guideRunner.isRunning || overlay.IsVisible || AppGuideService.IsSeen("first_launch"));
    }

    /// <summary>
    /// The last number is the time limit in seconds, tested from both sides. For "next" the guide
    /// still runs after 1 second and is gone after 2.5; for "tap" the times are 5 and 6.5, and for
    /// a pending target 7 and 8.5.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("next", false, 2)]
    [InlineData("tap", false, 6)]
    [InlineData("next", true, 8)]
    public async Task A_target_that_does_not_come_is_given_up_and_the_guide_stays_unseen(string advance, bool isPending, double seconds)
    {
        GuideAnchors.SetPending("Not/Yet", isPending); // an id of this test's own: the mark outlives the window
        await PlayAsync($$"""{"anchor": "Not/Yet", "advance": "{{advance}}"}""");
        await LiveAsync(seconds - 1);
        // The guide runs but shows nothing: without a target there is no shield over the screen.
        Assert.True(app.guideRunner.isRunning && !overlay.IsVisible);
        await LiveAsync(1.5);
        Assert.False(app.guideRunner.isRunning || AppGuideService.IsSeen("test"));
    }

    [AvaloniaFact]
    [Stays("zoom=1", "the target must leave the view when it is scrolled")]
    public async Task A_step_makes_way_for_a_popup_and_follows_what_becomes_of_its_target()
    {
        await PlayAsync("""{"text": "Un"}, {"anchor": "MenuWidgets/FirstWidget", "advance": "tap", "text": "Deux"}, {"text": "Trois"}""");
        await app.menuManager.StartOverAsync(MenuId.MenuWidgets);
        // LiveAsync moves in steps of half a second, so 0.4 gives just one. The first step has no
        // anchor and outlives the change of screen.
        await LiveAsync(0.4);
        Assert.Equal("Un", said);
        PressKey(PhysicalKey.Enter);
        await SeeAsync("Deux");

        app.popupManager.Tell(null, "Une alerte");
        // Ten seconds are more than the six after which a missing "tap" target is given up, so
        // time spent under a popup does not count.
        await LiveAsync(10);
        Assert.Null(said);
        await PressAsync("Global_Ok");
        await SeeAsync("Deux");

        GuideAnchors.TryFind("MenuWidgets/FirstWidget", out var tiles);
        tiles[0].FindAncestorOfType<ScrollViewer>()!.ScrollToEnd();
        await LiveAsync(0.6);
        // The hole has the tile's full height only if the tile has been scrolled back into view.
        Assert.True(overlay.hole.Height >= tiles[0].Bounds.Height);

        // A "tap" target that was there and then goes away counts as used, and the guide moves on.
        // One that never came would end it.
        tiles[0].IsVisible = false;
        await SeeAsync("Trois");
        await PressAsync("Guide_Next");
        await UntilAsync(() => AppGuideService.IsSeen("test")); // it has no closing words
    }

    [AvaloniaTheory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task The_alert_button_is_reached_through_a_guide_which_then_stays_away(bool byKeyboard)
    {
        await PlayAsync("""{"anchor": "NavBar/Agenda", "text": "Un"}""");
        await SeeAsync("Un");
        GuideAnchors.TryFind(GuideAnchors.ALERT, out var alert);
        if (byKeyboard)
        {
            TabTo(alert[0]);
            // The focus rests on the alert button for a second, so Enter also shows that the guide
            // does not take the keyboard back.
            await LiveAsync(1);
            PressKey(PhysicalKey.Enter);
        }
        else
        {
            Click(alert[0]);
        }
        await SeeAsync<PopupAlert>();
        PressKey(PhysicalKey.Escape);
        await LiveAsync(3);
        // Using the alert button ends the guide for good, yet leaves it unseen, as the user has
        // not been through it.
        Assert.False(app.guideRunner.isRunning || AppGuideService.IsSeen("test"));
    }

    [AvaloniaTheory]
    [InlineData(640)]
    [InlineData(700)]
    [InlineData(900)]
    [Stays("zoom=1 text=1", "the sizes are in the table")]
    public async Task The_bubble_leaves_the_alert_button_free(int height)
    {
        const string Words = "Voici ce qu’il te reste. Certains événements t’en prennent, d’autres t’en redonnent, et l’agenda suit.";
        // Long words make a tall bubble. Two steps point at parts of the home screen and the third
        // has no target, so the bubble is placed in each way.
        await PlayAsync($$"""{"anchor": "MenuHome/Mood", "text": "{{Words}}"}, {"anchor": "MenuHome/Energy", "text": "{{Words}}"}, {"text": "{{Words}}"}""");
        (window.Width, window.Height) = (360, height);
        GuideAnchors.TryFind(GuideAnchors.ALERT, out var alert);
        for (var step = 1; step <= 3; step++)
        {
            await LiveAsync(1);
            var (button, bubble) = (GuideTargets.BoundsIn(window, alert), GuideTargets.BoundsIn(window, [overlay.bubble]));
            // The height is checked first, since an empty rectangle would intersect nothing and
            // pass.
            Assert.True(button.Height > 40 && !bubble.Intersects(button), $"Step {step}: {bubble} covers {button}");
            PressKey(PhysicalKey.Enter);
        }
    }

    /// <summary>
    /// An optional step without a target is passed over at once, so "Trois" follows "Un". A "tap"
    /// target that is missing ends the guide within 7 seconds, and so does leaving for another
    /// screen, where null stands for no words and no running guide.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("""{"anchor": "No/Where", "optional": true}""", false, 0, "Trois")]
    [InlineData("""{"anchor": "No/Where", "advance": "tap"}""", false, 7, null)]
    [InlineData("""{"anchor": "NavBar/Social"}""", true, 1, null)]
    public async Task An_optional_step_makes_no_gap_and_a_guide_that_has_lost_its_way_does_not_come_back(
        string second, bool leaves, double seconds, string? then)
    {
        await PlayAsync($$"""{"anchor": "NavBar/Agenda", "text": "Un"}, {{second}}, {"text": "Trois"}""");
        await SeeAsync("Un");
        if (leaves)
        {
            NoticeCard.Show(app.shell, new("Hugo", "Coucou", true, () => app.menuManager.Open(MenuId.MenuContacts)), app.account.lifetime);
            await stage.SettleAsync();
            // With the focus on the notice, the Enter below opens the contacts; otherwise it
            // presses the bubble's button.
            TabTo(window.root.notices.GetVisualDescendants().OfType<Button>().First());
        }
        PressKey(PhysicalKey.Enter);
        await LiveAsync(seconds);
        await UntilAsync(() => said == then && app.guideRunner.isRunning == (then != null));
        // In the first case the guide is still at its last step, in the others it was given up, so
        // none is marked seen.
        Assert.False(AppGuideService.IsSeen("test"));
    }

    [AvaloniaFact]
    public async Task Next_needs_words_in_the_field_and_Enter_goes_on_without_sending_the_form()
    {
        await PlayAsync("""
            {"anchor": "MenuHome/Greeting", "advance": "tap", "text": "Un"}, {"anchor": "NavBar/Agenda", "advance": "tap", "text": "Deux"},
            {"anchor": "MenuAgenda/Add", "advance": "tap", "text": "Trois"}, {"anchor": "PopupAgendaEvent/Title", "advance": "do", "text": "Quatre"},
            {"anchor": "PopupAgendaEvent/Close", "text": "Cinq"}
            """);
        var home = (MenuHome)app.menuManager.currentMenu!;
        GuideAnchors.Register(home, "Greeting", home._name); // no control: the hole itself is pressed
        foreach (var text in new[] { "Un", "Deux", "Trois" })
        {
            await LiveAsync(1, () => said == text);
            PressKey(PhysicalKey.Enter);
        }
        await LiveAsync(1, () => said == "Quatre");
        // Each round replaces the whole text. A lone space counts as empty and switches the button
        // off again, so the state follows each change and not just the first.
        foreach (var (typed, mayGoOn) in new[] { ("Cours", true), (" ", false), ("Sport", true) })
        {
            ((TextBox)focused!).SelectAll();
            window.KeyTextInput(typed);
            await stage.SettleAsync();
            Assert.Equal(mayGoOn, overlay.bubble._nextButton.IsEnabled);
        }
        // Enter in the field goes to the next step; the open popup shows that the form was not
        // sent.
        PressKey(PhysicalKey.Enter);
        await LiveAsync(1, () => said == "Cinq");
        Assert.True(said == "Cinq" && app.popupManager.topPopup != null);
    }

    [AvaloniaFact]
    public async Task While_the_words_are_being_typed_next_only_brings_the_rest()
    {
        var words = string.Join(' ', Enumerable.Repeat("Doucement.", 400));
        await PlayAsync($$"""{"text": "Un"}, {"text": "{{words}}"}, {"text": "Trois"}""");
        // Tweens are instant in these tests. Only with this off do the words appear bit by bit,
        // and 400 repeats leave time to press Enter on the way.
        Tween.isInstant = false;
        PressKey(PhysicalKey.Enter);
        await UntilAsync(() => said == words);
        // The body holds the full text from the start and a clip hides the rest, so said alone
        // cannot tell whether the typing is over.
        Assert.NotNull(overlay.bubble._body.Clip);
        PressKey(PhysicalKey.Enter);
        await stage.SettleAsync();
        // The first Enter only removes the clip; the step stays, and the next Enter leaves it.
        Assert.True(said == words && overlay.bubble._body.Clip == null);
        Tween.isInstant = true;
        PressKey(PhysicalKey.Enter);
        await UntilAsync(() => said == "Trois");
    }

    [AvaloniaFact]
    public async Task The_list_says_when_no_guide_has_come_and_English_has_none()
    {
        await OpenAsAsync();
        // Cut before the popup opens, so that its list has nothing to show and offers a retry.
        server.Cut(Call);
        app.popupManager.OpenPopup<PopupGuides>();
        await SeeAsync("PopupGuides_Unavailable");
        server.Mend();
        await PressAsync("Global_Retry");
        await SeeAsync("GuideGroup_Care");
        await PressAsync("Global_Ok");

        AllowGuides();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        app.popupManager.OpenPopup<PopupParameters>();
        // The popup holds the guide back while the language changes. In English the row for guides
        // goes away, and closing the popup starts none.
        L.SetLanguage("en");
        Assert.False(Sees("PopupParameters_Guides"));
        PressKey(PhysicalKey.Escape);
        await LiveAsync(2);
        Assert.False(app.guideRunner.isRunning);
    }

    /// <summary>Starts a guide with these steps on the home screen. What stands before it in the answer is no guide.</summary>
    private async Task PlayAsync(string steps)
    {
        await OpenAsAsync();
        server.Answer(Call, $$"""
            {"items": [3, {"triggers": ["MenuHome"], "steps": [{}]}, {"id": "empty", "triggers": ["MenuHome"], "steps": [1]},
             {"id": "test", "triggers": [12, null, "MenuHome"], "steps": [{{steps}}]}]}
            """);
        AllowGuides();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await LiveAsync(2, () => app.guideRunner.isRunning);
        // The number, the entry without an id and the one whose only step is a number are dropped.
        // "test" stays, though two of its three triggers are unusable.
        Assert.Equal("test", Assert.Single(app.guideService.guides!).id);
    }
}
