/*
 * Walks through the garden, its tile on the home screen and its settings as a user would, while
 * single server calls are answered, cut, refused or held back. Much of it is about what stays true
 * when things go wrong: the last known garden remains, unsaved changes are asked about, and an
 * unknown garden gets no score. Mend takes back the altered behaviour, so it comes before a new
 * one is set. The tests start from OpenGardenAsync or, for the tile alone, from the home screen.
 */
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.App;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>The garden, its tile and its settings, with the real server.</summary>
public sealed class GardenJourneys : ProgramTest
{
    private const string State = "GET /api/wellness/garden/state";
    private const string Save = "PUT /api/wellness/garden/settings";

    [AvaloniaFact]
    public async Task TheLastKnownGardenStaysOnScreenAndTileWhenTheServerFails()
    {
        // The score is kept as a whole number, 61, and a field that the answer lacks counts as 0
        // in the look compared below.
        server.Answer(State, """{"score_note": 61.2, "visual_state": "normal", "fountain_flow": 2}""");
        var garden = await OpenGardenAsync();
        Assert.Equal(3, garden.stages.Single(one => one.root.active).number);

        // A lost connection, an object without a garden and an answer of the wrong shape must all
        // leave the known garden alone. They are kept as actions because they have to run after
        // Mend, which would undo them.
        foreach (var fail in new Action[] { () => server.Cut(State), () => server.Answer(State, "{}"), () => server.Answer(State, "[]") })
        {
            await PressAsync("Global_Back");
            Assert.Equal(3, (await SeeAsync<MenuHome>()).GetVisualDescendants().OfType<GardenTile>().Single().stage!.number);
            server.Mend();
            fail();
            await PressAsync("Widget_MyGarden");
            Assert.Equal(new GardenLook(61, "normal", 0, 2), (await SeeAsync<MenuWidgetMyGarden>()).look);
        }

        await app.LeaveAccountAsync();
        await stage.SignInAsync("hugo");
        // The remembered garden belongs to the account: after another one signs in, it must be as
        // empty as if nothing had been received.
        Assert.Equal(GardenLook.Of(null), app.lastGarden.look);
    }

    [AvaloniaFact]
    public async Task OnANewComputerTheTileShowsTheRealGardenBeforeItWasEverOpened()
    {
        await OpenAsAsync("lea");
        await app.menuManager.OpenAsync<MenuHome>();
        var tile = (await SeeAsync<MenuHome>()).GetVisualDescendants().OfType<GardenTile>().Single();
        // The garden screen is never opened here, so the tile has to fetch the state itself. Its
        // stage stays null until that is known.
        await UntilAsync(() => tile.stage != null);
        Assert.InRange(tile.stage!.number, 3, GardenStage.Last);
    }

    [AvaloniaFact]
    public async Task AGardenThatIsNotKnownGetsNoScore()
    {
        server.Cut(State);
        var garden = await OpenGardenAsync();
        await SeeAsync("Social_Error_Generic");
        Assert.False(Sees("MenuGarden_State_Normal"));
        server.Mend();
        // Zero is a real score and must be shown as one, unlike the failure above, which shows no
        // state at all.
        server.Answer(State, """{"score_note": 0}""");
        // The answer is held until the block ends, so that the loading text can be seen for
        // certain.
        using (server.Hold(State))
        {
            await PressAsync("Global_Retry");
            await SeeAsync("Global_Loading");
        }
        await SeeAsync("MenuGarden_State_Normal");
        Assert.Equal((string.Format(L.Get("MenuGarden_Score"), 0), true), (garden._scoreLabel.Text, app.lastGarden.isKnown));
        Assert.False(Sees("Global_Retry"));
    }

    [AvaloniaFact]
    public async Task TheGardenGetsTheScoreThatWasPreviewed()
    {
        var garden = await OpenGardenAsync();
        var first = garden.look.scorePercent;
        var settings = await OpenSettingsAsync();
        settings.rows.ElementAt(1)._slider.Value = 91;
        // The preview already follows the slider before anything is saved; the garden must later
        // arrive at the same number.
        var previewed = settings._gardenScoreLabel.Text;
        // The second press must not send a second request.
        await PressAsync("MenuGardenSettings_Save", times: 2);
        await SeeAsync("MenuWellnessConsent_Saved");
        Assert.Single(server.Calls(Save));
        // The confirmation goes away by itself within three seconds.
        await PassAsync(TimeSpan.FromSeconds(3));
        Assert.False(Sees("MenuWellnessConsent_Saved"));
        PressKey(PhysicalKey.Escape);
        await SeeAsync<MenuWidgetMyGarden>();
        Assert.NotEqual(first, garden.look.scorePercent);
        Assert.Equal(string.Format(L.Get("MenuGardenSettings_CurrentScore"), garden.look.scorePercent), previewed);

        settings = await OpenSettingsAsync();
        settings._windowSlider.Value = 1;
        await PressAsync("MenuGardenSettings_Recalc");
        await SeeAsync("MenuGardenSettings_Recalculated");
        // Arguments are evaluated from left to right, so the old text is compared with the new
        // one, which is then kept for the last check.
        Assert.NotEqual(previewed, previewed = settings._gardenScoreLabel.Text);
        await PressAsync("Global_Back");
        await SeeAsync<MenuWidgetMyGarden>();
        Assert.Equal(string.Format(L.Get("MenuGardenSettings_CurrentScore"), garden.look.scorePercent), previewed);
    }

    [AvaloniaFact]
    public async Task NoChangeIsLostOrTakenForSaved()
    {
        await OpenGardenAsync();
        server.Cut("GET /api/wellness/garden/settings");
        var settings = await OpenSettingsAsync();
        Assert.True(Sees("Social_Error_Generic"));
        server.Mend();
        // An empty object is a valid answer without settings. It must count as a failure and offer
        // no rows, or made-up values could be saved.
        server.Answer("GET /api/wellness/garden/settings", "{}");
        await PressAsync("Global_Retry");
        await SeeAsync("Social_Error_Generic");
        Assert.Empty(settings.rows);
        Assert.False(settings._windowRow.IsVisible);
        server.Mend();
        await PressAsync("Global_Retry");
        await UntilAsync(() => settings.rows.Any());

        var row = settings.rows.First();
        row._slider.Value = 60;
        server.Refuse(Save);
        await PressAsync("MenuGardenSettings_Save");
        await SeeAsync("Social_Error_Generic");
        server.Mend();
        using (server.Hold(Save))
        {
            await PressAsync("MenuGardenSettings_Save");
            await UntilAsync(() => server.isHolding);
            // Moved while the request is on its way: the body still carries 60, so 70 remains
            // unsaved.
            row._slider.Value = 70;
        }
        await SeeAsync("MenuWellnessConsent_Saved");
        Assert.Contains("\"energy.time_above_threshold\":60", server.Calls(Save)[^1].body);
        // Although a save has just been confirmed, leaving must ask, because of the 70.
        PressKey(PhysicalKey.Escape);
        await PressAsync("LeaveQuestion_Stay");

        // Switches each row off by pressing the toggle with its label. With none enabled, there is
        // nothing to save.
        foreach (var one in settings.rows)
            await PressAsync((string)one._enabledToggle.Content!);
        await SeeAsync("MenuGardenSettings_NoneEnabledError");
        Assert.False(settings._saveButton.IsEnabled);
        await PressAsync("Global_Back");
        await PressAsync("LeaveQuestion_Leave");
        await SeeAsync<MenuWidgetMyGarden>();
    }

    [AvaloniaFact]
    public async Task WhatNobodySeesStandsStillAndFallsSilent()
    {
        server.Answer(State, """{"score_note": 75, "fountain_flow": 2}""");
        var garden = await OpenGardenAsync();
        // Observe gives whether the picture runs, then how loud the birds and the fountain are.
        Assert.Equal((true, 0.6f, 0.5f), Observe());
        window.WindowState = WindowState.Minimized;
        Assert.Equal((false, 0, 0), Observe());
        window.WindowState = WindowState.Normal;
        await PressAsync("MenuGarden_ImproveTitle");
        // Under a dialog the picture stands still but the sounds go on; only the minimized window
        // silences both.
        Assert.Equal((false, 0.6f, 0.5f), Observe());
        await PressAsync("Global_Ok");

        var volume = (await OpenSettingsAsync())._ambientSlider;
        volume.Value = 50;
        // The slider isn't linear: at 50 the sounds have a tenth of their volume, 0.06 instead of
        // 0.6.
        Assert.Equal((false, 0.06f, 0.05f), Observe());
        volume.Value = 0;
        Assert.Equal((false, 0, 0), Observe());
        volume.Value = 100;
        await PressAsync("Global_Back");
        await SeeAsync<MenuWidgetMyGarden>();
        var now = garden.activeStage.root.world.now;
        // The garden's own time moves on again, which shows that it resumed after the settings
        // were closed.
        await UntilAsync(() => garden.activeStage.root.world.now > now);
        await PressAsync("Global_Back");
        await SeeAsync<MenuHome>();
        Assert.Equal((false, 0, 0), Observe());

        (bool, float, float) Observe() => (garden._view.isRunning, Loudness(garden.ambience.birds), Loudness(garden.ambience.fountain));

        // A source that isn't playing counts as silent, whatever volume it still has. Rounding
        // evens out the float arithmetic.
        static float Loudness(Source source) => source.isPlaying ? MathF.Round(source.volume, 3) : 0;
    }

    [AvaloniaFact]
    public async Task OnlyTestersCanPlayWithTheGardenAndNothingOfItIsKept()
    {
        await OpenGardenAsync();
        Assert.False(Sees("DEBUG"));
        var garden = await OpenGardenAsync("admin");
        // Taken before the sliders move, to show at the end that playing with them left the
        // remembered garden untouched.
        var kept = app.lastGarden.look;
        await PressAsync("DEBUG ▲");
        await SlideAsync("score", 74);
        await SlideAsync("animaux", 3);
        // 74 is the last score of stage 3, where the three animals asked for are not shown. At 75
        // stage 4 begins and they appear.
        Assert.Equal((3, "lush", 0), (garden.activeStage.number, garden.look.visualState, garden.look.animals));
        // Bird and cat are chosen while stage 3 is still showing, so the choice has to carry over
        // to stage 4.
        await SlideAsync("oiseau", 2);
        await SlideAsync("chat", 6);
        await SlideAsync("score", 75);
        Assert.Equal((4, 3), (garden.activeStage.number, garden.look.animals));
        Assert.Equal([false, true, false, false], garden.activeStage.root.Find<BirdFlight>().Select(bird => bird.node.active));
        Assert.Equal(CatAnimations.STATE_SLEEP, garden.activeStage.root.Find<GardenCat>().First().animator.state.name);
        await SlideAsync("heure", 12.5);
        await SeeAsync("DEBUG — heure : 12h");
        Assert.Equal(kept, app.lastGarden.look);

        async Task SlideAsync(string name, double value) => (await FindAsync<Slider>("DEBUG — " + name)).Value = value;
    }

    private async Task<MenuWidgetMyGarden> OpenGardenAsync(string pseudo = "lea")
    {
        await OpenAsAsync(pseudo);
        await app.menuManager.OpenAsync<MenuHome>();
        // Opens the garden from home, so that going back leads to the home screen and its tile.
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.MyGarden);
        return await SeeAsync<MenuWidgetMyGarden>();
    }

    private async Task<MenuGardenSettings> OpenSettingsAsync()
    {
        await PressAsync("MenuGardenSettings_Title");
        return await SeeAsync<MenuGardenSettings>();
    }
}
