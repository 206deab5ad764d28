/*
 * Shows one chat and keeps it current in visits: each has a child lifetime that carries its
 * history, draft, listeners and fetches. Activation or a new conversation id leads to Enter, which
 * ends the old visit, clears the screen, connects the new one and starts loading. LoadAsync
 * subscribes after its fetches, and the subscription event then triggers a catch-up. Live messages
 * go through ChatHistory, which takes them directly or leaves them to a fetch, and its events fill
 * the list. Enter sets _visit, _history and _draft, so code that uses them relies on it having
 * run.
 */
using Avalonia.Input;
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>One chat: its history, what arrives while it is open, who is there and who is typing.</summary>
public partial class MenuConversationDetail : Menu
{
    /// <summary>
    /// Takes the label away by itself, in case no stop signal arrives.
    /// </summary>
    private const double TYPING_HIDE_SECONDS = 8;

    private readonly AppManager _app = AppManager.instance!;
    private readonly RealtimeManager _realtime = AppManager.instance!.realtimeManager;
    private readonly Latest _typingHide;
    private int _peerUserId;
    private string? _peerName;
    private Conversation? _conversation;
    /// <summary>
    /// Outcome of the last attempt to load older messages; it decides whether the retry button may
    /// show.
    /// </summary>
    private bool _olderFailed;

    /// <summary>The stay in one chat. A notification may bring another one onto the open screen.</summary>
    private Lifetime? _visit;
    private ChatHistory _history = null!;

    public MenuConversationDetail()
    {
        InitializeComponent();
        _typingHide = new Latest(lifetime);
        _messages.makeBubble = MakeBubble;
        _messages.onScrolled += OnScrollChanged;
        // Takes the same path as scrolling, so the checks for position, further pages and a
        // running load apply to a retry too.
        _olderRetry.Click += (_, _) => OnScrollChanged();
        _newerButton.Click += (_, _) => GoToNewest();
        // These belong to the menu's lifetime, not to a visit, since they serve whichever chat is
        // open.
        _app.shell.onWindowActivated.Listen(lifetime, WithdrawNotice);
        _app.popupManager.onTopChanged.Listen(lifetime, WithdrawNotice);
        WireActions();
    }

    public int conversationId { get; private set; }

    private bool isClosed => _closedLabel.IsVisible;

    /// <summary>
    /// A name given by the caller wins over the conversation's own label. Null while neither is
    /// known; the header then shows a general title.
    /// </summary>
    private string? title => string.IsNullOrEmpty(_peerName) ? _conversation?.DisplayLabel() : _peerName;

    /// <summary>
    /// Call this before SetPeerUserId and SetPeerName, because a new id clears both. Before the
    /// first activation it only stores the id; during a visit it enters the new chat at once.
    /// </summary>
    public void SetConversationId(int id)
    {
        if (id == conversationId)
            return;
        (conversationId, _conversation, _peerUserId, _peerName) = (id, null, 0, null);
        ApplyPeerTalk(null);
        if (_visit != null)
            Enter();
    }

    /// <summary>The other one in a chat of two, for whoever knows them before the server has said so.</summary>
    public void SetPeerUserId(int userId)
    {
        _peerUserId = userId;
        // Without a visit there is nothing to run yet; Enter fetches this itself.
        _visit?.Run(FetchPeerTalkAsync);
        RefreshPresence();
    }

    public void SetPeerName(string? name)
    {
        _peerName = name;
        ApplyHeaderAndInputHints();
    }

    /// <summary>Shows whether the other one is open to talk; nothing when they have not said.</summary>
    public void ApplyPeerTalk(string? canTalk)
    {
        var entry = canTalk == SpriteLabelAssets.NONE ? null : SpriteLabelAssets.availabilities.GetSpriteLabelFromName(canTalk);
        _talkBanner.IsVisible = entry != null;
        if (entry == null)
            return;
        Look.SetIcon(_talkBanner, entry.sprite);
        TextLocalisation.SetId(_talkBanner, $"ContactRow_Talk_{entry.name}");
        (_talkBanner.Foreground, _talkBanner.Background) = (UISkinManager.GetBrush(entry.color), UISkinManager.GetBrush(entry.ground));
    }

    public override void Activation()
    {
        base.Activation();
        // Coming back to the same chat keeps its messages and listeners and only reads the
        // conversation again.
        if (_visit == null)
            Enter();
        else
            _visit.Run(FindConversationAsync); // the group may have been renamed on its sheet
    }

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        WithdrawNotice();
        // Moves the focus on only when the menu itself holds it, so a control inside that already
        // has it keeps it.
        if (IsFocused)
            _input.Focus(NavigationMethod.Unspecified);
    }

    /// <summary>
    /// Called whenever the chat may have come into view: menu ready, window activated, top popup
    /// changed. The notice stays while another menu or a popup is in front.
    /// </summary>
    private void WithdrawNotice()
    {
        if (_app.menuManager.currentMenu == this && _app.popupManager.topPopup == null)
            _app.notificationsManager.notices.Withdraw(SocialPushes.TopicOf(conversationId));
    }

    private void Enter()
    {
        // The id is captured below because conversationId has already changed by the time an old
        // visit ends. Going from chat 5 to 9, the end of the first visit must stop typing and
        // unsubscribe for 5.
        _visit?.End();
        var (visit, id) = (_visit = lifetime.CreateChild(), conversationId);
        _history = new ChatHistory(id, _app.account.userId, visit);
        _history.onLoaded += OnLoaded;
        _history.onFailed += OnFailed;
        _history.onNewer += OnNewer;
        _history.onOlder += _messages.AddOlder;
        // The order matters: ShowNothing reads _history and may run a fetch on _visit, and Listen
        // attaches to the draft that OpenDraft sets.
        ShowNothing();
        OpenDraft(visit);
        Listen(visit);
        visit.OnEnd(() =>
        {
            _realtime.SendTypingStop(id);
            _realtime.Unsubscribe(id);
        });
        visit.Run(FetchPeerTalkAsync);
        visit.Run(LoadAsync);
    }

    private void ShowNothing()
    {
        _messages.Clear();
        _olderFailed = _newerButton.IsVisible = false;
        ShowOlderLine();
        _notice.Hide();
        ShowTyping(false);
        ShowClosed(false);
        ApplyHeaderAndInputHints();
    }

    private void Listen(Lifetime visit)
    {
        _realtime.onPresence.Listen(visit, RefreshPresence);
        // A message handed back may mean that the chat has been closed. ShowDraft listens to the
        // same event to restore the text.
        _draft.onReturned.Listen(visit, CheckWhetherClosed);
        SocialPushes.FollowContacts(visit, CheckWhetherClosed);
        _realtime.onSubscribed.Listen(visit, id =>
        {
            if (id == conversationId)
                CatchUp();
        });
        _realtime.onTyping.Listen(visit, typing =>
        {
            if (typing.conversationId == conversationId && typing.userId != _app.account.userId)
                ShowTyping(typing.isTyping);
        });
        _realtime.onMessageNew.Listen(visit, news =>
        {
            // With 40 seen last, news of 38 is dropped, 41 following 40 is appended directly, and
            // 42 following 41 causes a fetch. An id of 0 or less cannot be compared, so it passes
            // this check.
            if (news.conversationId != conversationId || (news.messageId > 0 && news.messageId <= _history.lastSeenId))
                return;
            ShowTyping(false);
            if (news.message == null || !_history.TryAppend(news.message, news.previousId))
                RequestAppend();
        });
    }

    private async Task LoadAsync()
    {
        // Kept because _visit may be another one after the await. Going on then would subscribe to
        // the new chat before its own load is done.
        var visit = _visit!;
        await _app.LoadQuietlyAsync(() => Task.WhenAll(FindConversationAsync(), _history.AppendAsync()));
        if (visit.hasEnded)
            return;
        _realtime.Subscribe(conversationId);
        _realtime.Connect();
    }

    /// <summary>The connection is there, for the first time or again.</summary>
    private void CatchUp()
    {
        // Asks for what follows the last seen message, which covers the time between the first
        // load and the subscription as well as a dropped connection.
        RequestAppend();
        if (_conversation == null)
            _visit!.Run(FindConversationAsync);
    }

    /// <summary>The other one may have ended the contact, or they have found together again.</summary>
    private void CheckWhetherClosed()
    {
        // True for an unknown conversation and for a chat of two; only one known to have more
        // people skips the lookup.
        if (_conversation is not { IsDirect: false })
            _visit!.Run(FindConversationAsync);
        RequestAppend();
    }

    /// <summary>
    /// Calls may overlap freely: one made during a running fetch makes the history fetch once more
    /// afterwards.
    /// </summary>
    private void RequestAppend() => _visit!.Run(_history.AppendAsync);

    private async Task FindConversationAsync()
    {
        // Not found and not readable look the same here, so what is on screen stays as it is.
        if (await Conversation.FindAsync(conversationId, _visit!.closing) is not { } found)
            return;
        found.Muted = _conversation?.Muted ?? found.Muted; // a change may still be on its way to the server
        _conversation = found;
        ShowClosed(found.Closed);
        // Only fills a gap: a peer set by the caller is kept.
        if (_peerUserId == 0 && found.IsDirect)
            SetPeerUserId(found.PeerUserId);
        ApplyHeaderAndInputHints();
    }

    private async Task FetchPeerTalkAsync()
    {
        // Remembered to compare after the await: an answer about a former peer, or one that comes
        // once the chat is closed, is dropped.
        var userId = _peerUserId;
        if (userId > 0 && await new WebServiceApiUserPublicProfile(userId).ReadAsync(_visit!.closing) is { } profile && userId == _peerUserId && !isClosed)
            ApplyPeerTalk(profile.CanTalk);
    }

    private void OnLoaded(List<Message> newest)
    {
        // Null clears the notice. OnNewer comes through here too, so the first message to arrive
        // removes the line about an empty chat.
        _notice.Show(newest.Count == 0 && !isClosed ? "MenuConversation_Empty" : null);
        _messages.AddNewer(newest);
    }

    private void OnNewer(List<Message> newer)
    {
        OnLoaded(newer);
        // Read after the messages were added: the button appears when the list is then not at its
        // end.
        _newerButton.IsVisible = !_messages.isAtEnd;
        if (_app.menuManager.currentMenu != this)
            return;
        // Reads out at most the last three from others: of twelve that arrive after a dropped
        // connection, nine stay silent.
        foreach (var message in newer.Where(message => message.SenderId != _app.account.userId).TakeLast(3))
            AccessibilityManager.Announce(MessageBubble.Spoken(message, _app.account.userId));
    }

    private void GoToNewest()
    {
        _input.Focus(NavigationMethod.Unspecified);
        _messages.GoToEnd();
    }

    private void OnScrollChanged()
    {
        // Can only hide the button, never show it, so scrolling up alone does not bring it out.
        _newerButton.IsVisible &= !_messages.isAtEnd;
        if (_messages.isNearTop && _history is { hasMoreOlder: true, isLoadingOlder: false })
            _visit!.Run(LoadOlderAsync);
        ShowOlderLine();
    }

    private async Task LoadOlderAsync()
    {
        _olderFailed = !await _history.LoadOlderAsync();
        ShowOlderLine();
    }

    private void ShowOlderLine()
    {
        // Loader and retry exclude each other through isLoadingOlder, and both need the list to be
        // at its top.
        _olderLoader.IsVisible = _messages.isAtTop && _history.isLoadingOlder;
        _olderRetry.IsVisible = _messages.isAtTop && !_history.isLoadingOlder && _olderFailed;
    }

    private void OnFailed(int status)
    {
        // These two statuses are taken as the chat being closed to the user. Others offer a retry
        // that repeats the whole load, including the subscription.
        if (status is 403 or 404)
            ShowClosed(true);
        else
            _notice.ShowFailure(() => _visit!.Run(LoadAsync));
    }

    /// <summary>What was typed stays in the draft. How the other one is doing is for contacts.</summary>
    private void ShowClosed(bool isClosed)
    {
        // The label itself holds the state, so it must be read before it is set. The parameter
        // hides the property of the same name, hence "this".
        var wasClosed = this.isClosed;
        _closedLabel.IsVisible = isClosed;
        if (isClosed)
        {
            _notice.Hide();
            ShowTyping(false);
            ApplyPeerTalk(null);
        }
        else if (wasClosed)
        {
            // Closing removed the talk banner, so reopening has to fetch its value again.
            _visit!.Run(FetchPeerTalkAsync);
        }
        RefreshPresence();
    }

    private void ShowTyping(bool isTyping)
    {
        _typingLabel.IsVisible = isTyping;
        if (isTyping)
            _typingHide.After(TimeSpan.FromSeconds(TYPING_HIDE_SECONDS), () => ShowTyping(false));
        else
            _typingHide.Stop();
    }

    private void RefreshPresence() => _onlineLabel.IsVisible = !isClosed && _realtime.IsUserOnline(_peerUserId);

    private void ApplyHeaderAndInputHints()
    {
        _top.SetTitle(title ?? L.Get("MenuConversation_Title"));
        _settingsButton.IsVisible = _conversation is { IsGroupChat: true, GroupId: > 0 };
        ApplyMuteState();
        // An unknown conversation gives null, which counts as false and shows the normal
        // placeholder.
        ShowPlaceholder(_conversation?.ShouldShowPrivateReplyHint(_app.userManager) == true);
    }

    private MessageBubble MakeBubble(Message message)
    {
        var bubble = new MessageBubble();
        bubble.SetData(message, _app.account.userId, OnMessageLongPressed, OnMessageTapped);
        return bubble;
    }
}
