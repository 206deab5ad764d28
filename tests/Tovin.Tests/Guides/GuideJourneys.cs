/*
 * Walks each guide that the server offers from its first step to its closing words, by mouse or by
 * keyboard, in several window sizes and in both French forms. For each guide the theory opens its
 * first trigger, then WalkAsync hears each step, uses its target where the step asks for it and
 * presses the bubble's button. _byKeyboard is set once at the start and decides how buttons are
 * pressed and which steps can come at all. A second test follows a new user through a first start
 * and a restart.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.App;
using Tovin.Calendar;
using Tovin.Documents;
using Tovin.Guides;
using Tovin.Wellbeing;
using static Tovin.Guides.AppGuide;

namespace Tovin.Tests.Guides;

/// <summary>Every guide of the server, on the real screens.</summary>
public class GuideJourneys : GuideTest
{
    /// <summary>
    /// Set before the first guide is walked, since CanCome, Press and UseAsync read it at each
    /// step.
    /// </summary>
    private bool _byKeyboard;

    [AvaloniaTheory]
    [InlineData("nouveau", 360, 640, 2, false, "fr")]
    [InlineData("nouveau", 1280, 800, 1, false, "ru")]
    [InlineData("lea", 430, 900, 1, true, "ru")]
    [InlineData("lea", 1280, 720, 1, true, "fr")]
    [Stays("zoom=1 text=1", "the sizes are in the table")]
    public async Task Every_guide_is_walked_to_its_end(string pseudo, int width, int height, double textScale, bool byKeyboard, string language)
    {
        await Open(new Size(width, height)).SignInAsync(pseudo);
        _byKeyboard = byKeyboard;
        L.SetLanguage(language);
        await app.guideService.RefreshAsync();
        var guides = app.guideService.guides!;
        // Compared in sorted order, so a guide that no group lists, a listed one that the server
        // lacks or an id given twice fails here.
        Assert.Equal(GuideGroups.all.SelectMany(group => group.guideIds).Order(), guides.Select(guide => guide.id).Order());
        Assert.All(
            guides.SelectMany(guide => guide.triggers),
            name => Assert.True(name == nameof(PopupDayMoodCheck) || Enum.IsDefined(typeof(MenuId), name), name));
        // Once all are marked seen, only the guide that the loop marks unseen can start, even
        // where several share a screen.
        guides.ToList().ForEach(guide => AppGuideService.MarkSeen(guide.id));

        foreach (var guide in guides)
        {
            // Off until OpenTriggerAsync allows guides again, so that nothing starts on the way
            // from the last guide to the next screen.
            app.shell.mayInterrupt = false;
            app.popupManager.CloseAll();
            UITextStyleManager.scale = textScale;
            AppGuideService.SetSeen(guide.id, false);
            await OpenTriggerAsync(guide.triggers[0]);
            await WalkAsync(guide);
            Assert.True(AppGuideService.IsSeen(guide.id) && !app.guideRunner.isRunning && !overlay.IsVisible, guide.id);
            Assert.True(focused is { IsEffectivelyVisible: true }, "The keyboard is lost after " + guide.id);
        }
    }

    [AvaloniaFact]
    public async Task A_newcomer_is_led_one_thing_at_a_time_and_not_twice()
    {
        Start();
        app.shell.mayInterrupt = true;
        await SignInAsync("nouveau");
        await SeeAsync<MenuQuestions>();
        await LiveAsync(2);
        // The questions are still open, and a guide must not start over them.
        Assert.False(app.guideRunner.isRunning);

        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await LiveAsync(2);
        // No popup may be open at any step; the question about the mood comes only after the guide
        // has closed.
        await WalkAsync(app.guideService.Find("MenuHome")!, () => Assert.Null(app.popupManager.topPopup));
        await SeeAsync<PopupEmotion>();
        Assert.Null(said);

        // The second start finds the guide already seen, so two seconds on the home screen must
        // pass without it.
        Start();
        app.shell.mayInterrupt = true;
        await LiveAsync(6, () => app.menuManager.currentMenu is MenuHome or MenuQuestions);
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await LiveAsync(2);
        Assert.False(app.guideRunner.isRunning);
    }

    private async Task OpenTriggerAsync(string trigger)
    {
        if (trigger == nameof(PopupDayMoodCheck))
        {
            await OpenDayReviewAsync();
            return;
        }
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        var screen = Enum.Parse<MenuId>(trigger);
        app.menuManager.Open(screen);
        await stage.SettleAsync();
        // Hiding a document gives the "Restore" target something to stand on, and
        // OnLanguageChanged makes the open screen show the change. CanCome expects that step from
        // the keyboard's user only.
        if (_byKeyboard && app.menuManager.currentMenu is MenuWidgetCampusInfos campus)
        {
            CampusInfosHideList.Hide(CampusInfosHideList.SECTION_WEBADMIN, app.userManager.establishmentDocs.docList[0].id);
            campus.OnLanguageChanged();
        }
        app.popupManager.CloseAll(); // may the microphone be used?
        AllowGuides();
        app.guideRunner.OfferCurrentMenu();
    }

    /// <summary>The review needs an event that is over.</summary>
    private async Task OpenDayReviewAsync()
    {
        var editor = app.popupManager.OpenPopup<PopupAgendaEvent>();
        editor.Init(Clock.Now.Date, 3600, 7200);
        editor._title.GetVisualDescendants().OfType<TextBox>().First().Text = "Lecture";
        await PressAsync("Global_Save");
        // The event must be saved before the review opens, and the closed editor is the sign of
        // it.
        await UntilAsync(() => !editor.isOpen);
        AllowGuides();
        app.popupManager.OpenPopup<PopupDayMoodCheck>().Init(Clock.Now.Date);
    }

    private async Task WalkAsync(AppGuide guide, Action? atEachStep = null)
    {
        // Steps left out here must be passed over by the runner too, for the next HearAsync
        // accepts only the following step's words.
        foreach (var step in guide.steps.Where(CanCome))
        {
            await HearAsync(step.text, $"{guide.id}, {step.anchor}");
            atEachStep?.Invoke();
            Assert.True(overlay.hole.Height >= 20, $"{step.anchor} is not to be seen");
            GuideAnchors.TryFind(step.anchor, out var targets);
            // A Next step needs no action, with one exception: pressing "Ade" brings the "AdeCode"
            // step in place of "Url", which is how the keyboard's run differs in CanCome.
            if (step.advance != Advance.Next || (step.anchor == "PopupAddAgendaSource/Ade" && _byKeyboard))
                await UseAsync(step, targets);
            // One arrow press changes a limit, and the "Save" target comes only after a change.
            if (step.anchor == "MenuWidgetMyEnergy/Limits" && _byKeyboard)
            {
                TabTo(GuideTargets.PartsOf(targets).OfType<Slider>().First());
                PressKey(PhysicalKey.ArrowRight);
            }
            // A Tap step goes on by the press on its target; Next and Do steps wait for the
            // bubble's button.
            if (step.advance != Advance.Tap)
                Press(overlay.bubble._nextButton, step.anchor);
        }
        await HearAsync(guide.end, guide.id);
        Assert.Equal(guide.id is "agenda" or "todo_lists", guide.tutos.Count > 0);
        var tuto = _byKeyboard ? overlay.bubble._tutos.Children.FirstOrDefault() : null;
        // Cleared so that only what the last press opens is counted below.
        opened.Clear();
        Press(tuto ?? overlay.bubble._nextButton, guide.id);
        await stage.SettleAsync();
        // A pressed tutorial opens a web page or the video popup; the plain button must open
        // neither.
        Assert.Equal(tuto != null, opened.Count > 0 || app.popupManager.topPopup is PopupHelpVideo);
    }

    /// <summary>Some targets come only when a switch is on, a document hidden or a setting changed. The keyboard's user does all that.</summary>
    private bool CanCome(Step step) => step.anchor switch
    {
        "PopupAddAgendaSource/AdeCode" or "MenuWidgetCampusInfos/Restore" or "MenuWidgetMyEnergy/Save" => _byKeyboard,
        "PopupAddAgendaSource/Url" => !_byKeyboard,
        _ => true,
    };

    private async Task HearAsync(string text, string what)
    {
        // LiveAsync stops early when the words have come but does not fail when they have not, so
        // the asserts below decide and say which step went wrong.
        await LiveAsync(4, () => said == text && window.root.announcer.Text?.Contains(text) == true);
        Assert.True(said == text, $"{what}: the bubble says \"{said}\"");
        Assert.Contains(text, window.root.announcer.Text);
        Assert.True(Sees(text), what);
        Assert.True(new Rect(overlay.Bounds.Size).Contains(overlay.bubble.Bounds), what);
    }

    private async Task UseAsync(Step step, Control[] targets)
    {
        // Before its target is used, a Do step keeps the button off; WalkAsync presses it
        // afterwards, which fails if it is still off.
        Assert.Equal(step.advance == Advance.Next, overlay.bubble._nextButton is { IsVisible: true, IsEnabled: true });
        var control = GuideTargets.PartsOf(targets).First(part => part is TextBox or Button);
        var form = app.popupManager.topPopup;
        // For the keyboard the step itself must have put the focus in the field, so there is no
        // tabbing here. If the field is not reached, nothing is typed.
        if (control is not TextBox)
            Press(control, step.anchor);
        else if (_byKeyboard ? focused == control : Click(control))
            window.KeyTextInput("Hugo");
        await stage.SettleAsync();
        // A Do step whose button opened another popup goes on below: the picker is closed with
        // Escape, and the bubble has a second to return.
        if (step.advance != Advance.Do || app.popupManager.topPopup == form)
            return;
        Assert.Null(said); // a picker has opened, and has the keyboard
        PressKey(PhysicalKey.Escape);
        await LiveAsync(1, () => said != null);
    }

    /// <summary>
    /// Fails if the button is off, if it takes more than 20 tabs to reach, or if something lies
    /// over it at the place of the click.
    /// </summary>
    private void Press(Control button, string what)
    {
        Assert.True(button.IsEffectivelyEnabled, $"{what}: the button is off");
        if (_byKeyboard)
        {
            TabTo(button);
            PressKey(PhysicalKey.Space);
        }
        else
        {
            Assert.True(Click(button), $"{what}: the mouse does not reach it");
        }
    }
}
