/*
 * Plays a conversation from both ends: the app on one side, and on the other a ChatPartner signed
 * in at the same server without a window. A test opens the chat with OpenChatAsync and, where live
 * delivery matters, lets the partner enter and waits for the online mark before it goes on. Server
 * then refuses, holds or loses answers, and Pass and PassAsync move the time that retries and
 * drafts wait for. Comparing whole runs of messages in order shows a lost one as well as a doubled
 * one.
 */
using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.App;
using Tovin.Backend;
using Tovin.Gallery;
using Tovin.Social;

namespace Tovin.Tests.Journeys;

/// <summary>Two people talk, and no word is lost or doubled, whatever the connection does.</summary>
public class ChatJourneys : Journey
{
    /// <summary>
    /// FillAsync finds the input box by this placeholder. The chat of a class shows another one to
    /// a student, so SendAsync serves ordinary chats only.
    /// </summary>
    private const string Input = "MenuConversation_Placeholder_Normal";

    [AvaloniaFact]
    public async Task Messages_typing_and_presence_arrive_live_and_are_marked_as_read()
    {
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        using var hugo = await ChatPartner.SignInAsync(LocalServer.address, "hugo");
        await SeeAsync("ContactRow_Talk_Open");
        await hugo.EnterAsync(chat.conversationId);
        await SeeAsync("MenuConversation_Online");

        await hugo.SendAsync("typing_start", chat.conversationId);
        await SeeAsync("MenuConversation_Typing");
        // Tags, braces and emoji have to appear as typed, neither read as markup nor filled in as
        // a format.
        await hugo.WriteAsync(chat.conversationId, "<b>Tu viens</b> {0} 🙂");
        await SeeAsync("Hugo Bernard, <b>Tu viens</b> {0} 🙂");
        // Hugo sent no typing_stop; the arrival of his message has to end the hint.
        Assert.False(Sees("MenuConversation_Typing"));

        // Enter alone starts a new line and Control with Enter sends. The spaces at both ends are
        // trimmed: " Oui", a new line and "à midi " become "Oui\nà midi".
        foreach (var letter in " Oui")
            window.KeyTextInput($"{letter}");
        PressKey(PhysicalKey.Enter);
        window.KeyTextInput("à midi ");
        PressKey(PhysicalKey.Enter, RawInputModifiers.Control);
        await SeeAsync("Moi, Oui\nà midi");
        // One start and one stop for the whole message, not one for each letter.
        await UntilAsync(() => hugo.typing.SequenceEqual(["start", "stop"]));
        Assert.Equal(["<b>Tu viens</b> {0} 🙂", "Oui\nà midi"], chat._messages.messages.TakeLast(2).Select(message => message.Content));

        await PressAsync("MenuConversation_Mute_On");
        await SeeAsync<MenuConversationDetail>();
        // Asks the server again, so this is the count it keeps and not the one on the screen.
        Assert.True(await FindChatAsync("Hugo") is { UnreadCount: 0, Muted: true });
        hugo.Leave();
        await UntilAsync(() => !Sees("MenuConversation_Online"));
    }

    [AvaloniaFact]
    public async Task A_chat_catches_up_by_itself_after_the_server_was_gone_or_the_window_minimised()
    {
        // Port 0 lets the system choose a free port. The second host takes over the address that
        // was chosen and the same data folder, so the app meets the same server again, with its
        // accounts and messages.
        var settings = new BackendSettings { DataFolder = Path.Combine(AppPaths.data, "elsewhere"), Address = "http://127.0.0.1:0", Time = time };
        await using var first = await BackendHost.StartAsync(settings);
        Set("TOVIN_SERVER", first.address);
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        using var hugo = await ChatPartner.SignInAsync(first.address, "hugo");
        await hugo.EnterAsync(chat.conversationId);
        await SeeAsync("MenuConversation_Online");

        await first.StopAsync();
        await UntilAsync(() => !Sees("MenuConversation_Online"));
        await SendAsync("Ça ne va pas fort");
        await SeeAsync("MenuConversation_SendError");
        await PressAsync("Global_Ok");
        // A message that could not be sent stays in the input box, from where it is sent again
        // below.
        Assert.Equal("Ça ne va pas fort", chat._input.Text);

        await using var second = await BackendHost.StartAsync(settings with { Address = first.address });
        for (var number = 1; number <= 120; number++)
            await hugo.WriteAsync(chat.conversationId, $"n° {number}");
        await PassAsync(TimeSpan.FromSeconds(60));
        await SeeAsync("n° 120");
        // The double press must send the words once; the comparison at the end would show a second
        // copy.
        await PressAsync("MenuConversation_Send", times: 2);
        await SeeAsync("Moi, Ça ne va pas fort");
        await stage.SettleAsync(); // a fetch that is still on its way would bring the next message along

        // A minimised window must not count as reading: after ten seconds the message is still
        // unread on the server, and it shows once the window is back.
        window.WindowState = WindowState.Minimized;
        await hugo.WriteAsync(chat.conversationId, "Je suis là");
        await PassAsync(TimeSpan.FromSeconds(10));
        Assert.Equal(1, (await FindChatAsync("Hugo")).UnreadCount);
        window.WindowState = WindowState.Normal;
        await SeeAsync("Hugo Bernard, Je suis là");
        // Skips the page loaded on opening. What follows must be the 120 missed messages, then the
        // resent one, then the last, without a gap or a double.
        Assert.Equal(
            [.. Enumerable.Range(1, 120).Select(number => $"n° {number}"), "Ça ne va pas fort", "Je suis là"],
            chat._messages.messages.Skip(ChatHistory.PageSize).Select(message => message.Content));
        End();
        await second.StopAsync();
    }

    [AvaloniaFact]
    public async Task A_message_shows_without_being_fetched_unless_one_before_it_was_missed()
    {
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        using var hugo = await ChatPartner.SignInAsync(LocalServer.address, "hugo");
        await hugo.EnterAsync(chat.conversationId);
        await SeeAsync("MenuConversation_Online");
        // With the history refused, the message can only show from what the socket brought.
        server.Refuse("GET /api/conversations/");
        await hugo.WriteAsync(chat.conversationId, "n° 1");
        await SeeAsync("Hugo Bernard, n° 1");

        window.WindowState = WindowState.Minimized;
        await hugo.WriteAsync(chat.conversationId, "n° 2");
        window.WindowState = WindowState.Normal;
        await SeeAsync("MenuConversation_Online");
        // Lets the refused fetches finish before the server is mended. One still under way could
        // bring n° 2 by itself, and the test would no longer show that n° 3 uncovers the gap.
        await stage.SettleAsync();
        server.Mend();
        await hugo.WriteAsync(chat.conversationId, "n° 3");
        await SeeAsync("Hugo Bernard, n° 3");
        Assert.Equal(["n° 1", "n° 2", "n° 3"], chat._messages.messages.TakeLast(3).Select(message => message.Content));
    }

    [AvaloniaFact]
    public async Task A_message_that_is_read_at_once_costs_its_mark_and_one_count_wherever_that_shows()
    {
        await StartAsAsync("lea");
        // Leaves two more screens open beneath the chat, so that a count fetched once for each of
        // them would show up in the calls.
        await app.menuManager.OpenAsync<MenuSocial>();
        await app.menuManager.OpenAsync<MenuContacts>();
        var chat = await OpenChatAsync("Hugo");
        using var hugo = await ChatPartner.SignInAsync(LocalServer.address, "hugo");
        await hugo.EnterAsync(chat.conversationId);
        await SeeAsync("MenuConversation_Online");
        await stage.SettleAsync();
        // Drops the calls made by opening the screens, so that only the cost of one message is
        // left.
        server.ForgetCalls();
        await hugo.WriteAsync(chat.conversationId, "n° 1");
        await SeeAsync("Hugo Bernard, n° 1");
        await stage.SettleAsync();
        // The query is cut off before comparing, and paths that end in /messages are left out.
        // What remains must be one read mark and then one count, in this order.
        Assert.Equal(
            [$"/api/conversations/{chat.conversationId}/reads", "/api/notifications"],
            server.calls.Select(call => call.path.Split('?')[0]).Where(path => !path.EndsWith("/messages")));
    }

    [AvaloniaFact]
    public async Task A_chat_that_the_other_one_ends_closes_at_once_and_keeps_what_was_typed()
    {
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        using var hugo = await ChatPartner.SignInAsync(LocalServer.address, "hugo");
        await hugo.EnterAsync(chat.conversationId);
        await SeeAsync("MenuConversation_Online");
        await SeeAsync("ContactRow_Talk_Open");
        await FillAsync(Input, "Tu viens ?");
        await stage.SettleAsync();
        var links = await hugo.ListAsync($"/api/relationships?status=accepted");
        // Finds the link by Léa's name anywhere in its JSON. Without a match Find gives a default
        // element, on which GetProperty throws, so the test stops here.
        var link = links.Find(link => $"{link}".Contains("Léa"));
        await hugo.PostAsync($"/api/relationships/{link.GetProperty("id")}/block", new { });

        await SeeAsync("MenuConversation_Closed");
        Assert.False(Sees("MenuConversation_Online") || Sees("ContactRow_Talk_Open"));
        // The input box is hidden, but its text is kept.
        Assert.Equal(("Tu viens ?", false), (chat._input.Text, chat._input.IsEffectivelyVisible));
    }

    [AvaloniaFact]
    public async Task Unsent_words_outlast_their_screen_and_the_program_and_arrive_once()
    {
        await UseOtherServerAsync();
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        var post = $"POST /api/conversations/{chat.conversationId}/messages";
        // Together these make the doubtful case: the post is held while the screen closes, and
        // then its answer is lost. The app cannot know whether the message was stored.
        server.LoseAnswer(post);
        server.Hold(post);
        await FillAsync(Input, "J’ai besoin d’aide");
        PressKey(PhysicalKey.Enter, RawInputModifiers.Control);
        window.KeyTextInput("pour demain");
        PressKey(PhysicalKey.Escape);
        await UntilAsync(() => chat.lifetime.hasEnded);
        server.Release();
        await UntilAsync(() => Connection.current.isChecking);

        Start(); // the program ends before it knows
        server.Mend();
        await SeeAsync<MenuHome>();
        Assert.True(string.IsNullOrEmpty((await OpenChatAsync("Les copains"))._input.Text));
        chat = await OpenChatAsync("Hugo"); // onto the open screen, as a notification does it
        // The sent but unconfirmed words and those typed after them come back as one text, in the
        // order they were written.
        Assert.Equal("J’ai besoin d’aide\npour demain", chat._input.Text);
        Assert.All(chat._messages.messages, message => Assert.Equal(chat.conversationId, message.ConversationId));
        await PressAsync("MenuConversation_Send");
        await SeeAsync("Moi, pour demain");
        // The same words sent on purpose are a new message and must not be dropped as a repeat.
        await SendAsync("pour demain");
        await SeeAsync<MenuConversationDetail>();
        using var hugo = await ChatPartner.SignInAsync(WebServiceBase.URL_BASE, "hugo");
        // Reads one more than the three expected, so that a second copy of the first message would
        // be seen.
        var texts = await hugo.ReadAsync(chat.conversationId, 4);
        Assert.Equal(["J’ai besoin d’aide", "pour demain", "pour demain"], texts.SkipWhile(text => text != "J’ai besoin d’aide"));

        await FillAsync(Input, "Un secret");
        // Gives the draft time to be written. The file has to be there before the sign-out, or the
        // empty folder afterwards would prove nothing.
        await PassAsync(TimeSpan.FromSeconds(2));
        await UntilAsync(() => Directory.GetFiles(Path.Combine(AppPaths.data, "Drafts"), "*.json").Any(file => File.ReadAllText(file).Contains("Un secret")));
        await app.LeaveAccountAsync();
        Assert.Empty(Directory.GetFiles(Path.Combine(AppPaths.data, "Drafts")));
    }

    [AvaloniaFact]
    public async Task Who_is_signed_out_by_the_server_while_writing_finds_the_words_again()
    {
        await StartAsAsync("lea");
        await OpenChatAsync("Hugo");
        // The post is refused as not signed in, and the refresh as revoked, so the app cannot
        // renew the session and has to end it.
        server.Refuse("POST /api/conversations", 401);
        server.Refuse("/auth/refresh", 410, "refresh_revoked");
        await SendAsync("Tu as une minute ?");
        await SeeAsync("PopupSessionEnded_Body");
        server.Mend();
        await PressAsync("Global_Ok");
        await SignInAsync("lea");
        await SeeAsync<MenuHome>();
        Assert.Equal("Tu as une minute ?", (await OpenChatAsync("Hugo"))._input.Text);
    }

    [AvaloniaFact]
    public async Task Unsent_words_wait_during_a_visit_to_the_demo_account_and_go_with_a_sign_out_from_there()
    {
        await StartAsAsync("admin");
        // The file name is taken before the switch, because app.account stands for the demo
        // account after it.
        var (own, chat) = (app.account.storageName + ".json", 1);
        app.account.Get<Drafts>().Of(chat).SetText("À finir");
        await app.EnterDemoAsync();
        // The same chat number as above: the drafts of the two accounts must stay apart even when
        // the ids are equal.
        app.account.Get<Drafts>().Of(chat).SetText("Un essai");
        await app.LeaveDemoAsync();
        Assert.Equal("À finir", app.account.Get<Drafts>().Of(chat).text);
        Assert.Equal([own], Directory.GetFiles(Path.Combine(AppPaths.data, "Drafts")).Select(Path.GetFileName));

        await app.EnterDemoAsync();
        await app.LeaveAccountAsync();
        // Signing out from the demo also removes the draft of the account that waits behind it.
        Assert.Empty(Directory.GetFiles(Path.Combine(AppPaths.data, "Drafts")));
    }

    [AvaloniaFact]
    public async Task Who_reads_further_up_is_told_of_a_new_message_and_not_moved_until_asking_or_writing()
    {
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        using var hugo = await ChatPartner.SignInAsync(LocalServer.address, "hugo");
        await hugo.EnterAsync(chat.conversationId);
        await SeeAsync("MenuConversation_Online");
        ScrollUp();
        var watched = chat._messages.Children[1];
        var place = watched.Bounds;

        await hugo.WriteAsync(chat.conversationId, "n° 1");
        await SeeAsync("MenuConversation_Newer");
        // A bubble taken out of the panel could keep its old bounds, so its place says something
        // only while it is still a child.
        Assert.Contains(watched, chat._messages.Children);
        Assert.Equal(place.Y, watched.Bounds.Y, 0.01);
        await PressAsync("MenuConversation_Newer");
        await SeeAsync("Hugo Bernard, n° 1");
        Assert.False(Sees("MenuConversation_Newer"));

        // Writing a message of one's own leads back to the end without the button.
        ScrollUp();
        await SendAsync("n° 2");
        await SeeAsync("Moi, n° 2");

        void ScrollUp()
        {
            window.MouseWheel(new Point(200, 400), new Vector(0, 9));
            // Bounds are read right after scrolling, so the layout has to be brought up to date
            // first.
            window.UpdateLayout();
        }
    }

    [AvaloniaFact]
    public async Task The_socket_tries_again_after_growing_pauses_and_only_while_a_chat_is_open()
    {
        await StartAsAsync("lea");
        // Refused before the chat opens, so the socket never gets its ticket and keeps trying.
        server.Refuse("POST /api/ws/ticket");
        var chat = await OpenChatAsync("Hugo");
        List<double> pauses = [];
        // Time moves in steps of five seconds. When a step has brought a try, the time so far less
        // the earlier pauses is the new pause: tries at 5, 15 and 35 seconds give 5, 10 and 20.
        // After 60 steps the loop gives up, so missing tries fail the test instead of hanging it.
        for (var waited = 1; pauses.Count < 6 && waited <= 60; waited++)
        {
            server.ForgetCalls();
            Pass(TimeSpan.FromSeconds(5));
            await stage.SettleAsync();
            if (server.Calls("POST /api/ws/ticket").Count > 0)
                pauses.Add(waited * 5 - pauses.Sum());
        }
        Assert.Equal([5, 10, 20, 40, 60, 60], pauses);

        chat.Back();
        server.ForgetCalls();
        // Ninety seconds in all, longer than the longest pause of 60, so a try still planned would
        // fall into them.
        await PassAsync(TimeSpan.FromSeconds(30));
        await PassAsync(TimeSpan.FromSeconds(60));
        await stage.SettleAsync();
        Assert.Empty(server.Calls("POST /api/ws/ticket"));
    }

    [AvaloniaFact]
    public async Task History_that_fails_can_be_asked_for_again_and_pages_back_without_a_jump()
    {
        await StartAsAsync("lea");
        server.Cut("/api/ws"); // else it would ask again by itself
        var noHistory = server.Answer("GET /api/conversations/", "<html>");
        var chat = await OpenChatAsync("Hugo");
        // A history that failed to load must not pass for an empty chat.
        Assert.False(Sees("MenuConversation_Empty"));
        // Withdraws the made-up history but leaves the socket cut, so only the retry button can
        // bring the messages.
        noHistory.Dispose();
        await PressAsync("Global_Retry");
        await SeeAsync("Dis-moi quand tu peux");

        server.Refuse("GET /api/conversations/");
        chat._scrollRect.ScrollToHome();
        await SeeAsync("MenuConversation_OlderRetry");
        server.Mend();
        await PressAsync("MenuConversation_OlderRetry");
        // Goes up a stretch at a time until the offset was already 0. In each round the top bubble
        // must hold its place while a page may arrive, then move by the wheel alone: 450 for nine
        // notches, or anything from 0 up when less than 450 is left above.
        for (var isMoving = true; isMoving;)
        {
            var watched = chat._messages.Children[0];
            var y = watched.Bounds.Y;
            await SeeAsync<MenuConversationDetail>(); // a page may come meanwhile
            Assert.Equal(y, watched.Bounds.Y, 0.01);
            var above = chat._scrollRect.Offset.Y;
            isMoving = above > 0;
            window.MouseWheel(new Point(200, 400), new Vector(0, 9));
            window.UpdateLayout();
            Assert.InRange(watched.Bounds.Y - y, above >= 450 ? 449.9 : 0, 450.1); // less only at the very top
        }
        var ids = chat._messages.messages.Select(message => message.Id).ToList();
        // Ascending without repeats; the total from the server then shows that none is missing.
        Assert.Equal(ids.Distinct().Order(), ids);
        Assert.Equal((await WebServiceApiMessagesList.Before(chat.conversationId, 0, 1).ReadAsync())!.total, ids.Count);
    }

    [AvaloniaFact]
    public async Task The_keyboard_goes_through_the_messages_to_their_senders_and_to_the_report()
    {
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("Hugo");
        PressKey(PhysicalKey.Tab, RawInputModifiers.Shift);
        // Goes from the newest message upwards. The list is copied first, because moving up may
        // load older messages and change it on the way.
        foreach (var message in chat._messages.messages.Reverse().Take(30).ToList())
        {
            window.UpdateLayout();
            var focused = Assert.IsType<MessageBubble>(window.FocusManager!.GetFocusedElement());
            Assert.EndsWith(message.Content!, AutomationProperties.GetName(focused));
            // The focused bubble has to lie wholly within the panel, so the view must follow the
            // keyboard.
            Assert.True(new Rect(chat._messages.Bounds.Size).Contains(focused.Bounds));
            PressKey(PhysicalKey.ArrowUp);
        }

        PressKey(PhysicalKey.End);
        PressKey(PhysicalKey.Enter);
        await UntilAsync(() => app.popupManager.topPopup is PopupContactDetail);
        PressKey(PhysicalKey.Escape);
        PressKey(PhysicalKey.ContextMenu);
        await SeeAsync("Report_Reason_Spam");
        PressKey(PhysicalKey.Escape);
        PressKey(PhysicalKey.Tab);
        Assert.True(chat._input.IsFocused);
    }

    [AvaloniaFact]
    public async Task A_question_in_the_chat_of_a_class_goes_to_the_teacher_alone_who_answers_in_private()
    {
        await StartAsAsync("lea");
        var chat = await OpenChatAsync("L2 Psychologie");
        // A student's box in a class chat has its own placeholder, so SendAsync would not find it.
        await FillAsync("MenuConversation_Placeholder_BroadcastStudent", "Je peux rendre plus tard ?");
        await PressAsync("MenuConversation_Send");
        await SeeAsync("Moi, Je peux rendre plus tard ?");
        using var camille = await ChatPartner.SignInAsync(LocalServer.address, "camille");
        Assert.DoesNotContain("Je peux rendre plus tard ?", await camille.ReadAsync(chat.conversationId, 5));

        // The question shows in the class chat but belongs to another conversation. Its own
        // ConversationId leads to the private one, and the teacher answers there.
        await camille.WriteAsync(chat._messages.messages.Last().ConversationId, "Oui, lundi.");
        await OpenChatAsync(L.Get("MenuConversation_Kind_PrivateAdmins"));
        await SeeAsync("Camille Roux, Oui, lundi.");
        Assert.False(Sees("MenuConversation_Settings"));
    }

    /// <summary>
    /// Asks the server anew on each call, so the counts are current. The first label that starts
    /// with the title wins, and First throws if there is none.
    /// </summary>
    private static async Task<Conversation> FindChatAsync(string title) =>
        (await new WebServiceApiConversationsList(100, 0).ReadAsync())!.items.First(chat => chat.DisplayLabel().StartsWith(title));

    /// <summary>
    /// Also works when a conversation is already on the screen, which then has to show the new one.
    /// The id is looked up by title, so tests need not know it.
    /// </summary>
    private async Task<MenuConversationDetail> OpenChatAsync(string title)
    {
        var id = (await FindChatAsync(title)).Id;
        await app.menuManager.OpenAsync<MenuConversationDetail>(chat => chat.SetConversationId(id));
        return await SeeAsync<MenuConversationDetail>();
    }

    /// <summary>
    /// Returns after the press without waiting for the message to arrive; the caller has to look
    /// for the message or the error.
    /// </summary>
    private async Task SendAsync(string text)
    {
        await FillAsync(Input, text);
        await PressAsync("MenuConversation_Send");
    }
}
