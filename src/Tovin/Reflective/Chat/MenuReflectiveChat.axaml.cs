/*
 * Shows one session's messages, keeps them in step with the server and leads to closing it or
 * writing its synthesis. SetSession stores the session and an optional greeting, then draws;
 * opening the menu runs Hydrate, which replaces _messages with the stored ones and redraws.
 * ShowMessages rebuilds the bubbles from _messages, while ApplyState derives what is visible from
 * the session's status and the message being sent. Failures go through ShowError, which keeps one
 * retry action for the button. Steps that hide or remove controls first move the keyboard focus to
 * the menu itself, from where FocusInput can hand it to the input.
 */
using Avalonia.Input;
using Tovin.Accounts;

namespace Tovin.Reflective;

/// <summary>One talk with the companion: its messages, its end, and the way to its synthesis.</summary>
public partial class MenuReflectiveChat : Menu, ITextLocalizer
{
    private const int PageSize = 200;
    private const string GenericError = "ReflectiveError_Generic";

    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account = AppManager.instance!.account;
    private readonly ReflectiveDrafts _drafts = AppManager.instance!.account.Get<ReflectiveDrafts>();
    private readonly Latest _hydration;
    /// <summary>
    /// Null until SetSession; HydrateAsync and ApplyState rely on it being set.
    /// </summary>
    private ReflectiveSession? _session;

    /// <summary>What the server has stored and the user may see.</summary>
    private List<ReflectiveMessage> _messages = [];
    private bool _hasLoadFailed;
    private Action? _retry;

    public MenuReflectiveChat()
    {
        // Must come first: the named controls wired below are null until the markup is loaded.
        InitializeComponent();
        _hydration = new Latest(lifetime);
        _bubbles.makeBubble = MakeBubble;
        _closeButton.Click += (_, _) => OnCloseSessionClicked();
        _closeRow.Click += (_, _) => OnCloseSessionClicked();
        _synthesisButton.Click += (_, _) => OnWriteSynthesisClicked();
        _synthesisRow.Click += (_, _) => OnWriteSynthesisClicked();
        _retryButton.Click += (_, _) => OnRetryClicked();
        // Before SetSession the right side is null, which equals no id, so nothing is loaded.
        _drafts.onLateAnswer.Listen(lifetime, id =>
        {
            if (id == _session?.id)
                Hydrate();
        });
        WireInput();
    }

    /// <summary>Of the server's own notes only those in plain words are for the user.</summary>
    public static bool IsUserFacing(ReflectiveMessage? message) =>
        message != null && (message.role != ReflectiveRole.System || message.content?.TrimStart() is [not ('{' or '['), ..]);

    /// <param name="seedGreeting">The first message of a talk that has just begun.</param>
    public void SetSession(ReflectiveSession session, ReflectiveMessage? seedGreeting)
    {
        _session = session;
        // A system message or none at all gives an empty list.
        _messages = seedGreeting is { role: not ReflectiveRole.System } ? [seedGreeting] : [];
        ShowDraft();
        OnLanguageChanged();
    }

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        if (_session != null)
            Hydrate();
    }

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        FocusInput();
        // Matches a list of exactly one message, so a talk that already has more is not read out.
        if (_messages is [{ role: not ReflectiveRole.User } greeting]) // it ends with the question that the field waits for an answer to
            AccessibilityManager.Announce(ReflectiveMessageBubble.Spoken(greeting));
    }

    /// <summary>
    /// SetSession uses this for the first drawing too. The bubbles have to be built anew because
    /// their summaries are finished text, formatted when the bubble was filled.
    /// </summary>
    public void OnLanguageChanged()
    {
        _periodLabel.Text = ReflectivePeriodLabel.Localize(_session?.periodLabel);
        ShowMessages();
    }

    private void Hydrate() => _hydration.Run(HydrateAsync);

    private async Task HydrateAsync(CancellationToken replaced)
    {
        var page = await _app.LoadQuietlyAsync(() => new WebServiceApiReflectiveMessageList(_session!.id, 0, PageSize).ReadAsync(replaced), lifetime);
        _hasLoadFailed = page == null;
        if (page is not { items: var loaded })
        {
            // An error already on show keeps its text and its own retry; this one gives way. The
            // messages on screen stay as they were.
            if (!_errorBanner.IsVisible)
                ShowError(() => L.Get("MenuReflectiveChat_LoadFailed"), Hydrate);
            return;
        }
        // The first system message is left out even when it is in plain words; later ones are
        // judged by IsUserFacing. With none found this is null and excludes nothing.
        var instructions = loaded.Find(message => message.role == ReflectiveRole.System);
        // Hidden messages count here too. For loaded ids 3, 5 and 8 this is 8: a local message 9
        // is kept, while a local 8 gives way to the loaded one. An empty page gives int.MaxValue,
        // so no local message is kept.
        var newest = loaded.Select(message => message.id).DefaultIfEmpty(int.MaxValue).Max();
        var answeredMeanwhile = _messages.Where(message => message.id > newest);
        // The spread reads the old list to its end before the field is replaced. Newer messages go
        // last, which keeps the order by age.
        _messages = [.. loaded.Where(message => message != instructions && IsUserFacing(message)), .. answeredMeanwhile];
        ShowMessages();
    }

    /// <summary>A load that ran at the same time may have brought it already.</summary>
    private void Add(ReflectiveMessage message)
    {
        // Messages not yet stored all share id 0, so that id cannot show a duplicate.
        if (message.id == 0 || !_messages.Exists(known => known.id == message.id))
            _messages.Add(message);
        // Spoken even if a load had already brought the message, as loading does not announce it.
        // The user's own words are not read back.
        if (message.role != ReflectiveRole.User)
            AccessibilityManager.Announce(ReflectiveMessageBubble.Spoken(message));
    }

    private void ShowMessages()
    {
        // Clearing would remove the focused bubble and lose the keyboard's place, so the menu
        // takes the focus first.
        if (_bubbles.IsKeyboardFocusWithin)
            Focus();
        _bubbles.Clear();
        // The message still being sent is drawn last without entering _messages.
        _bubbles.AddNewer(_pendingUserMessage == null ? _messages : _messages.Append(_pendingUserMessage));
    }

    private ReflectiveMessageBubble MakeBubble(ReflectiveMessage message)
    {
        // Compares references, so the list must already hold the message when its bubble is made;
        // Last throws on an empty one.
        var bubble = new ReflectiveMessageBubble { IsTabStop = message == _bubbles.messages.Last() }; // the arrows lead to the others
        bubble.SetMessage(message, OnActionConfirm, OnActionCancel);
        // A redraw while an answer is under way must not bring back live buttons.
        bubble.SetActionInteractable(!_resolving.Contains(message.id));
        return bubble;
    }

    private void ApplyState()
    {
        var isOpen = _session!.isOpen;
        // Runs before anything is hidden, since a hidden control cannot keep the focus. If the
        // footer stays visible, FocusInput at the end returns the focus to the input.
        if (_inputFooter.IsKeyboardFocusWithin || (!isOpen && (_closeButton.IsFocused || _closeRow.IsFocused)))
            Focus();
        _statusBadge.Show(_session.status.ToLocKey(), isOpen);
        _closeButton.IsVisible = isOpen;
        _inputFooter.IsVisible = isOpen && _pendingUserMessage == null;
        _typingIndicator.IsVisible = isOpen && _sending;
        _closedNotice.IsVisible = !isOpen;
        _unsent.SetInputText(_input.Text);
        _unsent.IsVisible = !string.IsNullOrWhiteSpace(_input.Text);
        FocusInput();
    }

    /// <summary>Unless the user has taken the keyboard elsewhere.</summary>
    private void FocusInput()
    {
        if (IsFocused && _inputFooter.IsVisible)
            _input.Focus(NavigationMethod.Unspecified);
    }

    private void ShowError(Func<string> text, Action? retry = null)
    {
        // With the screen gone there is no banner to show, so the text is fetched at once for a
        // popup and the retry is dropped.
        if (lifetime.hasEnded)
        {
            _app.popupManager.TellUnasked(L.Get("MenuReflectiveChat_Title"), text());
            return;
        }
        _errorBanner.Show(text);
        OfferRetry(retry);
    }

    private void OfferRetry(Action? retry) => (_retry, _retryButton.IsVisible) = (retry, retry != null);

    private void HideError()
    {
        if (_retryButton.IsFocused)
            Focus();
        _errorBanner.Hide();
        (_retry, _retryButton.IsVisible) = (null, false);
    }

    private void OnRetryClicked()
    {
        // Copied first because HideError clears the field. Hiding comes before the call, so that
        // an error raised by the retry itself stays visible.
        var retry = _retry;
        HideError();
        retry?.Invoke();
    }

    private void OnCloseSessionClicked()
    {
        // The confirmation closes over this session, so the one asked about is the one closed.
        if (_session is not { isOpen: true } session)
            return;
        _app.popupManager.Ask("MenuReflectiveChat_CloseConfirm_Title", "MenuReflectiveChat_CloseConfirm_Body", "Global_Finish").onValidPopup +=
            () => _app.Run(() => CloseAsync(session));
    }

    private async Task CloseAsync(ReflectiveSession session)
    {
        GiveUpRetry();
        // The shared session object changes only after the server has agreed; on failure
        // ApplyState shows it as still open.
        if (await _app.SaveAsync(new WebServiceApiReflectiveSessionClose(session.id), MakeSign()))
            session.status = ReflectiveStatus.Closed;
        ApplyState();
    }

    private void OnWriteSynthesisClicked()
    {
        if (_session is { } session)
            _app.menuManager.Open<MenuReflectiveSynthesisEditor>(editor => editor.SetSession(session));
    }
}
