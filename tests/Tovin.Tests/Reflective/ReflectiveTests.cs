/*
 * Drives the reflective screens in a headless window against the test server and reads the results
 * back, from the screen and through the web service. A test usually opens a talk or the agenda,
 * sets a fault for a method and path, presses something, then lifts the fault with Mend and tries
 * again. OpenTalkAsync has to run before a fault or a call count uses _talk, because it fills in
 * that path. SayAsync sends a message and lets the program settle, so the reply can be checked
 * next. Many buttons are pressed twice on purpose, to show that a double press has a single
 * effect.
 */
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Calendar;
using Tovin.Reflective;
using Tovin.Wellbeing;

namespace Tovin.Tests;

public class ReflectiveTests : ProgramTest
{
    private const string Talks = "/api/reflective/sessions";
    private const string Input = "MenuReflectiveChat_Placeholder";
    private const string Body = "MenuReflectiveSynthesis_Body";
    private const string Confirm = "MenuReflectiveChat_Action_Confirm";

    /// <summary>
    /// Path of the talk opened last, such as /api/reflective/sessions/ and its id. It is empty
    /// until OpenTalkAsync has run, and a fault set before that would not be tied to the talk.
    /// </summary>
    private string _talk = "";

    /// <summary>
    /// Searched anew at each use, so it shows the calendar as it is at that moment. The first
    /// letter is left out to match both "Sieste" and "sieste".
    /// </summary>
    private List<CalendarItem> naps => app.calendarManager.allItems.FindAll(item => item.title?.Contains("ieste") == true);

    [AvaloniaFact]
    public async Task The_agenda_follows_an_action_after_its_confirmation_and_once()
    {
        var chat = await OpenTalkAsync(ReflectiveStatus.Open);
        // The talk already holds a proposal, but a proposal alone must not touch the calendar.
        Assert.Empty(naps);
        server.Refuse($"POST {_talk}", 500);
        await PressAsync(Confirm);
        await SeeAsync("ReflectiveError_Generic");
        server.Mend();
        // The refused attempt is struck from the record, so that the single call counted below
        // belongs to the two presses that follow.
        server.ForgetCalls();
        await PressAsync(Confirm, 2);
        await SeeAsync("MenuReflectiveChat_Action_Confirmed");
        await stage.SettleAsync();
        Assert.Single(server.Calls($"POST {_talk}"));
        Assert.Equal(Clock.Now.Date.AddDays(1).AddHours(13.5), Assert.Single(naps).startDate);

        await SayAsync("Déplace la sieste après-demain à 15h");
        await PressAsync(Confirm);
        await stage.SettleAsync();
        // Single matters as much as the date: the nap has to be moved, not added a second time.
        Assert.Equal(Clock.Now.Date.AddDays(2).AddHours(15), Assert.Single(naps).startDate);

        await SayAsync("Supprime la sieste");
        await PressAsync("MenuReflectiveChat_Action_Cancel");
        await SeeAsync("MenuReflectiveChat_Action_Cancelled");
        Assert.Single(naps);

        // Confirmed on another computer: the server refuses, and talk and agenda catch up.
        await SayAsync("Supprime la sieste");
        var proposal = chat._bubbles.messages.Last();
        // This goes straight to the server, past the open screen, which therefore still offers the
        // button for a proposal already confirmed.
        await new WebServiceApiReflectiveMessageConfirmAction(proposal.sessionId, proposal.id).ReadAsync();
        await PressAsync(Confirm);
        await SeeAsync("déjà été confirmée");
        await stage.SettleAsync();
        Assert.Empty(naps);
        Assert.False(Sees(Confirm));

        await SayAsync("Ajoute un goûter aujourd’hui à 11h");
        await PressAsync(Confirm);
        await stage.SettleAsync();
        // With the server cut, the agenda cannot fetch the new item on the way back. It must have
        // taken it over when the action was confirmed.
        server.Cut();
        await app.menuManager.GoBackOneTimeAsync();
        await SeeAsync("Goûter"); // in the agenda that was open all the time
    }

    [AvaloniaFact]
    public async Task A_message_that_does_not_arrive_is_never_lost()
    {
        var chat = await OpenTalkAsync(ReflectiveStatus.Open);
        var count = chat._bubbles.messages.Count();
        // The two refusals end differently. After 504 the message stays in the talk as one more
        // bubble, the input is hidden and a retry is offered. After 503 the bubble is gone, and
        // the text is back in the input with the focus. The tags in the text show that it is kept
        // letter for letter.
        server.Refuse($"POST {_talk}", 504);
        await SayAsync("Une <b>longue</b> journée");
        Assert.Equal((count + 1, false), (chat._bubbles.messages.Count(), Sees(Input)));
        server.Refuse($"POST {_talk}", 503);
        await PressAsync("MenuReflectiveChat_RetryButton");
        await SeeAsync("ReflectiveError_503");
        Assert.Equal((count, "Une <b>longue</b> journée", true), (chat._bubbles.messages.Count(), chat._input.Text, chat._input.IsFocused));

        // The talk is left while the message is on its way, and ended elsewhere.
        server.Mend();
        // This copy is read while the talk is still open and is handed to the screen again further
        // down, after the talk was closed. The screen thus starts from an outdated state.
        var session = (await new WebServiceApiReflectiveSessionList(1, 0).ReadAsync())!.items[0];
        server.Hold($"POST {_talk}/messages");
        await PressAsync("MenuConversation_Send");
        // The message must have reached the server's hold before the talk is closed, or the two
        // requests could arrive in the other order.
        await UntilAsync(() => server.isHolding);
        await new WebServiceApiReflectiveSessionClose(session.id).RunAsync();
        await app.menuManager.GoBackOneTimeAsync();
        server.Release();
        await SeeAsync("ReflectiveError_NotSent");
        await PressAsync("Global_Ok");
        await app.menuManager.OpenAsync<MenuReflectiveChat>(again => again.SetSession(session, null));
        await SeeAsync<MenuReflectiveChat>();
        await PressAsync("MenuConversation_Send");
        await SeeAsync("MenuReflectiveChat_ClosedNotice");
        // A closed talk takes no more messages, so the words are shown in a box of their own from
        // which they can still be read.
        Assert.Equal("Une <b>longue</b> journée", (await FindAsync<TextBox>("MenuReflectiveChat_Unsent")).Text);
    }

    [AvaloniaFact]
    public async Task A_synthesis_survives_a_failed_save_and_a_look_at_the_others()
    {
        await OpenTalkAsync(ReflectiveStatus.Closed);
        // An answer without the expected list counts as a failed load. The editor must then show
        // no text field, since text written there would rest on an unknown state.
        server.Answer($"GET {_talk}/syntheses", "{}");
        await PressAsync("MenuReflectiveChat_WriteSynthesis");
        var editor = await SeeAsync<MenuReflectiveSynthesisEditor>();
        Assert.False(Sees(Body));
        server.Mend();
        await PressAsync("Global_Retry");
        Assert.Contains("Nadia", (await FindAsync<TextBox>(Body)).Text);
        await FillAsync(Body, "Garder la piscine.");

        await PressAsync("MenuReflectiveSynthesis_All");
        await SeeAsync<MenuReflectiveSynthesesAll>();
        await PressAsync("Ce mois-ci");
        // The list opens a second editor for somebody else's talk or period, without a save
        // button. Two steps back lead from it over the list to the first editor, whose text must
        // still be there.
        Assert.NotSame(editor, await SeeAsync<MenuReflectiveSynthesisEditor>());
        Assert.False(Sees("Global_Save"));
        await app.menuManager.GoBackOneTimeAsync();
        await app.menuManager.GoBackOneTimeAsync();

        server.Refuse($"POST {_talk}", 500);
        await PressAsync("Global_Save");
        await SeeAsync("MenuReflectiveSynthesis_SaveFailed");
        await app.menuManager.GoBackOneTimeAsync(); // without its question
        server.Mend();
        // Nothing is typed after reopening. The body found on the server below can therefore only
        // come from the text that was kept when the save failed.
        await PressAsync("MenuReflectiveChat_WriteSynthesis");
        editor = await SeeAsync<MenuReflectiveSynthesisEditor>();
        await PressAsync("Global_Save", 2);
        await SeeAsync("MenuReflectiveSynthesis_Saved");
        await stage.SettleAsync();
        var saved = (await new WebServiceApiReflectiveSynthesisListAll(1, 0).ReadAsync())!.items[0];
        Assert.Equal((3, "Garder la piscine.", true), (saved.version, saved.body, saved.topics.Count > 0));

        editor._historyList.Expand();
        await PressAsync("Version 1");
        // The older version arrives after the press, so the search waits for a box that already
        // begins with its text.
        await FindAsync<TextBox>(Body, box => box.Text!.StartsWith("Ce mois-ci"));
        await PressAsync("MenuReflectiveSynthesis_Erase");
        // Erasing leaves 0 characters, and an empty synthesis cannot be saved.
        Assert.Equal(("0 / 16000", false), (editor._countLabel.Text, editor._saveButton.IsEnabled));
    }

    [AvaloniaFact]
    public async Task Unsent_words_and_an_unsaved_synthesis_outlast_the_program_but_not_the_sign_out()
    {
        await OpenTalkAsync(ReflectiveStatus.Open);
        await SayAsync("Bien arrivé");
        // The message is held so that the program ends while it is still on its way. SayAsync is
        // not used here: the test itself has to wait for the hold.
        server.Hold($"POST {_talk}/messages");
        await FillAsync(Input, "Encore en route");
        await PressAsync("MenuConversation_Send");
        await UntilAsync(() => server.isHolding);
        // Moves the program's clock on so that the draft gets written, and then waits for the file
        // itself. Without the file the restart below would have nothing to bring back.
        await PassAsync(TimeSpan.FromSeconds(2));
        var folder = Path.Combine(AppPaths.data, "Drafts");
        await UntilAsync(() => Directory.Exists(folder) && Directory.GetFiles(folder, "*.json").Any(file => File.ReadAllText(file).Contains("en route")));
        await PressAsync("MenuReflectiveChat_WriteSynthesis");
        Assert.Contains("Bien arrivé", (await FindAsync<TextBox>(Body)).Text);
        await FillAsync(Body, "Garder la piscine.");
        // The closing $ limits the fault to the path that ends there. The answer gets lost rather
        // than the request, so the program cannot know whether the synthesis was stored.
        server.LoseAnswer($"POST {_talk}/syntheses$");
        await PressAsync("Global_Save");
        await UntilAsync(() => Connection.current.isChecking);

        server.LoseAnswer($"POST {_talk}/messages");
        // Opening the agenda signs in afresh, which stands for a new start of the program. What is
        // found after it comes from the drafts on disk or from the server.
        await OpenAgendaAsync();
        var session = (await new WebServiceApiReflectiveSessionList(1, 0, ReflectiveStatus.Open).ReadAsync())!.items[0];
        await app.menuManager.OpenAsync<MenuReflectiveChat>(chat => chat.SetSession(session, null));
        Assert.Equal("Encore en route", (await SeeAsync<MenuReflectiveChat>())._input.Text);
        server.Mend();
        await PressAsync("MenuConversation_Send");
        await stage.SettleAsync();
        var stored = (await new WebServiceApiReflectiveMessageList(session.id, 0, 200).ReadAsync())!.items;
        // The same words were sent before and after the restart, yet the server may hold them only
        // once. The same is asked of the synthesis below.
        Assert.Single(stored, message => message.content == "Encore en route");
        await PressAsync("MenuReflectiveChat_WriteSynthesis");
        await SeeAsync("MenuReflectiveSynthesis_Unsaved");
        Assert.Equal("Garder la piscine.", (await FindAsync<TextBox>(Body)).Text);
        await PressAsync("Global_Save");
        await SeeAsync("MenuReflectiveSynthesis_Saved");
        Assert.Single((await new WebServiceApiReflectiveSynthesisListForSession(session.id).ReadAsync())!.items);

        await app.LeaveAccountAsync();
        // Drafts belong to the account, so leaving it has to empty the folder.
        Assert.Empty(Directory.GetFiles(folder));
    }

    [AvaloniaFact]
    public async Task Settings_are_not_guessed_and_choose_the_period_of_the_next_talk()
    {
        await OpenAgendaAsync();
        // An empty answer must not be shown as settings. Without this rule, saving would overwrite
        // the real ones with mere defaults.
        server.Answer("GET /api/reflective/prefs", "{}");
        await app.menuManager.OpenAsync<MenuReflectivePrefs>();
        await SeeAsync("Global_Retry");
        Assert.False(Sees("Global_Save"));
        server.Mend();
        await PressAsync("Global_Retry");
        foreach (var choice in new[] { "MenuReflectivePrefs_Vous", "ReflectivePeriod_Year", "MenuReflectivePrefs_Share" })
            await PressAsync(choice);
        // The first save fails and its message is closed. The second save is pressed without
        // choosing again, so the choices must have stayed on the screen.
        server.Refuse("PATCH", 500);
        await PressAsync("Global_Save");
        await PressAsync("Global_Ok");
        server.Mend();
        await PressAsync("Global_Save");
        await SeeAsync("MenuReflectivePrefs_Saved");
        var stored = await new WebServiceApiReflectivePrefsGet().ReadAsync();
        // Warmth and encouragement were not touched and must come through the save unchanged.
        Assert.True(stored is { enabled: true, addressForm: ReflectiveAddressForm.Vous, warmth: 60, encouragement: 50, sendIndicatorSummary: false });

        await app.menuManager.OpenAsync<MenuWidgetReflexiveTime>();
        await SeeAsync<MenuWidgetReflexiveTime>();
        // The saved period is now the year, so one step back means the whole year before. In 2025,
        // for example, the new talk must carry 2024-12-31 as its last day.
        await PressAsync("MenuWidgetActivityReport_Previous");
        await PressAsync("MenuReflectiveSessions_Start", 2);
        await SeeAsync<MenuReflectiveChat>();
        Assert.Contains($"{Clock.Now.Year - 1}-12-31", Assert.Single(server.Calls($"POST {Talks}")).body);
        await PressAsync("MenuReflectiveChat_Close");
        await PressAsync("Global_Finish");
        await SeeAsync("MenuReflectiveChat_ClosedNotice");
    }

    [AvaloniaFact]
    public async Task The_report_opens_the_talk_of_its_period_or_starts_one_or_leads_to_the_tool()
    {
        const string Start = "MenuWidgetReflectiveCompanion_StartCta";
        await OpenAgendaAsync();
        await app.menuManager.OpenAsync<MenuWidgetActivityReport>();
        await SeeAsync<MenuWidgetActivityReport>();
        await PressAsync(Start);
        await SeeAsync(Confirm);
        // A talk for this period exists already, so it is opened with its waiting proposal and no
        // new one is created.
        Assert.Empty(server.Calls($"POST {Talks}"));
        await SeeAsync<MenuReflectiveChat>();
        await app.menuManager.GoBackOneTimeAsync();

        await PressAsync("ReflectivePeriod_Day");
        await SeeAsync<MenuWidgetActivityReport>();
        // The day has no talk yet. Two presses must create one, which starts with a single
        // message.
        await PressAsync(Start, 2);
        Assert.Single((await SeeAsync<MenuReflectiveChat>())._bubbles.messages);
        Assert.Single(server.Calls($"POST {Talks}"));
        await app.menuManager.GoBackOneTimeAsync();

        // Switched off on the server behind the program's back. The start is then refused, and the
        // user lands in the tool with the year still chosen and the reason shown.
        await new WebServiceApiReflectivePrefsPatch(new() { ["enabled"] = false }).ReadAsync();
        await PressAsync("ReflectivePeriod_Year");
        await SeeAsync<MenuWidgetActivityReport>();
        await PressAsync(Start);
        Assert.Equal($"{Clock.Now.Year}", (await SeeAsync<MenuWidgetReflexiveTime>())._picker._anchorLabelButton.Content);
        await SeeAsync("ReflectiveError_503");
    }

    [AvaloniaFact]
    public async Task Long_lists_come_in_pages_and_each_page_once()
    {
        // Builds a page of equal items with a total of its own choosing. With two dollar signs,
        // only doubled braces insert a value, and the single ones stay part of the JSON.
        static string Page(int count, int total) => $$"""{"total":{{total}},"items":[{{string.Join(',', Enumerable.Repeat("""{"id":1}""", count))}}]}""";
        await OpenAgendaAsync();
        server.Answer($"GET {Talks}", Page(100, 600));
        await app.menuManager.OpenAsync<MenuWidgetReflexiveTime>();
        // The server claims 600 and gives 100 for each request, but the list stops at 500, which
        // is five pages.
        Assert.Equal(500, (await SeeAsync<MenuWidgetReflexiveTime>())._sessionsListParent.count);

        server.Answer("GET /api/reflective/syntheses", Page(20, 40));
        await PressAsync("MenuReflectiveSyntheses_Title");
        var all = await SeeAsync<MenuReflectiveSynthesesAll>();
        // 20 of 40 are shown at first. If both presses loaded a page there would be 60; with 40
        // the total is reached and the button goes.
        await PressAsync("MenuReflectiveSyntheses_LoadMore", 2);
        await stage.SettleAsync();
        Assert.Equal((40, false), (all._cardParent.count, all._loadMoreButton.IsVisible));
    }

    private async Task OpenAgendaAsync()
    {
        await OpenAsAsync();
        await app.menuManager.StartOverAsync(MenuId.MenuAgenda);
    }

    [AvaloniaFact]
    public async Task The_servers_name_of_a_period_is_shown_in_the_programs_language()
    {
        await OpenAsAsync();
        // The language changes after signing in, while the server goes on naming the periods in
        // its own way. 1 August 2024 is a Thursday, so its week begins in July and the label has
        // to name two months.
        L.SetLanguage("en");
        (ReflectivePeriod Period, string Label)[] cases =
        [
            (ReflectivePeriod.Day, "August 1, 2024"), (ReflectivePeriod.Week, "July 29, 2024 – August 4, 2024"),
            (ReflectivePeriod.Month, "August 2024"), (ReflectivePeriod.Year, "2024"),
        ];
        foreach (var (period, label) in cases)
        {
            var talk = await new WebServiceApiReflectiveSessionCreate(period.PeriodRange(new DateTime(2024, 8, 1))).ReadAsync();
            Assert.Equal(label, ReflectivePeriodLabel.Localize(talk!.session!.periodLabel));
        }
    }

    /// <summary>
    /// Takes the first talk of the wanted status from the server, so the test data must hold one,
    /// or the index fails. It also sets _talk for the faults that follow.
    /// </summary>
    private async Task<MenuReflectiveChat> OpenTalkAsync(ReflectiveStatus status)
    {
        await OpenAgendaAsync();
        var session = (await new WebServiceApiReflectiveSessionList(1, 0, status).ReadAsync())!.items[0];
        _talk = $"{Talks}/{session.id}";
        await app.menuManager.OpenAsync<MenuReflectiveChat>(chat => chat.SetSession(session, null));
        return await SeeAsync<MenuReflectiveChat>();
    }

    private async Task SayAsync(string text)
    {
        await FillAsync(Input, text);
        PressKey(PhysicalKey.Enter, RawInputModifiers.Control);
        await stage.SettleAsync();
    }
}
