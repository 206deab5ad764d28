/*
 * Plays the mood and availability popups through the running app, with a test server and a clock
 * that the tests move. Each test signs in, sets the conditions under which the app may ask its
 * daily question, then lets time pass or raises onWindowActivated and looks at topPopup. The
 * question needs mayInterrupt and the first_launch guide marked as seen, so the tests set both
 * before they expect it. Absence is checked only after AWhile has passed, since a popup that comes
 * late would otherwise go unnoticed.
 */
using Avalonia;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.App;
using Tovin.Guides;
using Tovin.Notifications;
using Tovin.Social;
using Tovin.Tests.Journeys;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

public class MoodTests : Journey
{
    /// <summary>
    /// Long enough for the daily question to appear if it is going to, and for Escape to be
    /// accepted by it.
    /// </summary>
    private static readonly TimeSpan AWhile = TimeSpan.FromSeconds(3);

    [AvaloniaFact]
    public async Task One_emotion_of_each_group_or_none_is_saved_and_a_failure_keeps_the_choice()
    {
        await StartAsAsync("lea"); // happy and tired
        (string[] Presses, string Saved)[] cases =
        [
            (["Stressed", "Sad"], "Sad;Tired;Stressed"),
            (["None", "None"], "None"),
            (["Fit"], "Fit"),
            (["Fit"], "None"),
            ([], "None"),
        ];
        foreach (var (presses, saved) in cases)
        {
            await PressAsync("MenuHome_Mood");
            foreach (var emotion in presses)
                await PressAsync($"Emotion_{emotion}");
            await PressAsync("Global_Validate");
            await UntilAsync(() => app.popupManager.topPopup == null);
            Assert.Equal(saved, app.userManager.profile.Emotions);
        }
        // Five validations but four requests: the last case changes nothing and so sends nothing.
        Assert.Equal(4, server.Calls("POST /api/profile").Count);

        server.Refuse("POST /api/profile");
        await PressAsync("MenuHome_Talk");
        await PressAsync("Talk_WrittenOnly");
        await PressAsync("Global_Validate");
        await PressAsync("Global_Ok");
        // The refused save leaves the profile as it was, while the popup keeps the choice: after
        // Mend, Validate alone is enough to save it.
        Assert.Equal("Open", app.userManager.profile.CanTalk);
        server.Mend();
        await PressAsync("Global_Validate");
        await SeeAsync("Ma disponibilité, Par écrit");
        await stage.SettleAsync();
        // Five equals the four changed moods and the one availability that was accepted.
        Assert.Equal(5, server.Calls("POST /api/events").Count);
    }

    [AvaloniaFact]
    public async Task The_daily_question_comes_once_a_day_and_lies_over_nothing()
    {
        Start();
        app.shell.mayInterrupt = true;
        AppGuideService.MarkSeen("first_launch");
        await SignInAsync("nouveau");
        await SeeAsync<MenuQuestions>();
        await PassAsync(AWhile);
        Assert.Null(app.popupManager.topPopup);

        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        // This popup is opened before the question is due, so the question has to wait and shows
        // only once the other is closed.
        var other = app.popupManager.Tell(null, "Un instant");
        await PassAsync(AWhile);
        Assert.Same(other, app.popupManager.topPopup);
        other.ClosePopup();
        await SeeAsync("Noé, choisis");
        Assert.False(((PopupEmotion)app.popupManager.topPopup!)._validButton.IsEnabled);
        PressKey(PhysicalKey.Escape);
        Assert.NotNull(app.popupManager.topPopup); // that was meant for something else
        await PassAsync(AWhile);
        PressKey(PhysicalKey.Escape);

        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await PassAsync(AWhile);
        // A new day alone does not bring the question; it takes the window being activated as
        // well. Had it been asked twice on the first day, that popup would still be open here.
        await PassAsync(TimeSpan.FromDays(1));
        Assert.Null(app.popupManager.topPopup);
        app.shell.onWindowActivated.Raise();
        await SeeAsync<PopupEmotion>();
    }

    /// <summary>In Paris it is half past midnight already, in Guadeloupe the evening before.</summary>
    [AvaloniaFact]
    public async Task The_daily_question_comes_once_on_each_day_also_over_midnight_and_on_a_journey()
    {
        // This is 23:59:50 in Paris, so the question appears before midnight and the 15 seconds
        // below carry the answer over into 13 March.
        time.AdjustTime(new DateTimeOffset(2025, 3, 12, 22, 59, 50, TimeSpan.Zero));
        await OpenAsAsync("lea");
        // A pause suggestion could become topPopup and spoil what IsAskedAsync looks at.
        await app.notificationsManager.preferences.SetEnabledAsync(NotificationsManager.Type.PauseSuggestion, false);
        AppGuideService.MarkSeen("first_launch");
        app.shell.mayInterrupt = true;
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await PassAsync(AWhile);
        await SeeAsync<PopupEmotion>();
        Pass(TimeSpan.FromSeconds(15));
        await PressAsync("Emotion_Sad");
        await PressAsync("Global_Validate");
        await IsAskedAsync(false);

        // Guadeloupe is four hours behind UTC, so the answer given just after 23:00 UTC falls on
        // 12 March there and that day is done. Twelve hours later it is the morning of the 13th
        // there, and the question is due although the answer was given on the 13th by Paris time.
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById("America/Guadeloupe"));
        await IsAskedAsync(false);
        await PassAsync(TimeSpan.FromHours(12));
        await IsAskedAsync(true);
        // Closing the question without an answer also counts as having been asked that day.
        await IsAskedAsync(false);

        async Task IsAskedAsync(bool isExpected)
        {
            app.shell.onWindowActivated.Raise();
            await PassAsync(AWhile);
            Assert.Equal(isExpected, app.popupManager.topPopup is PopupEmotion);
            // Whatever is open is closed, so that the next call does not find the popup of this
            // one.
            app.popupManager.topPopup?.ClosePopup();
        }
    }

    [AvaloniaFact]
    public async Task The_daily_question_keeps_nobody_from_an_alert()
    {
        await OpenAsAsync("lea");
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        var home = await SeeAsync<MenuHome>();
        AppGuideService.MarkSeen("first_launch");
        app.shell.mayInterrupt = true;
        var button = home.FindDescendantOfType<ContactsOnBottom>()!;
        // With the pointer over the contacts the question is held back, as it would cover the way
        // to the alert.
        window.MouseMove(button.TranslatePoint(new Point(30, 30), window)!.Value);
        await PassAsync(AWhile);
        Assert.Null(app.popupManager.topPopup);
        await PressAsync("Alert_Button");
        (await SeeAsync<PopupAlert>()).ClosePopup();
        // Moving focus and pointer away does not bring the held-back question by itself.
        home.Focus();
        window.MouseMove(new Point(5, 5));
        await PassAsync(AWhile);
        Assert.Null(app.popupManager.topPopup);

        await PassAsync(TimeSpan.FromDays(1));
        app.shell.onWindowActivated.Raise();
        var question = await SeeAsync<PopupEmotion>();
        // The alert button works even while the question is open, and the alert closes the
        // question instead of lying over it.
        await PressAsync("Alert_Button");
        await SeeAsync<PopupAlert>();
        Assert.False(question.isOpen);
    }
}
