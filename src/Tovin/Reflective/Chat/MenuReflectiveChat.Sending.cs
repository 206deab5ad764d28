using Tovin.Calendar;

namespace Tovin.Reflective;

/// <summary>What the user says: messages, and yes or no to a proposal. Both run to their end without the screen too.</summary>
public partial class MenuReflectiveChat
{
    private const int MaxLength = 8000;

    /// <summary>The proposals whose answer is on its way.</summary>
    private readonly HashSet<int> _resolving = [];

    /// <summary>Shown before the server has it: while it is sent, and after a time-out until it is tried again.</summary>
    private ReflectiveMessage? _pendingUserMessage;
    private Unsent? _pending;
    private bool _sending;

    public override void Desactivation()
    {
        base.Desactivation();
        GiveUpRetry();
    }

    private void WireInput()
    {
        _input.OnUserChange(text => _drafts.SetTyped(_session!.id, text ?? ""));
        _input.onSend += OnSendClicked;
        _sendButton.Click += (_, _) => OnSendClicked();
        _drafts.onReturned.Listen(lifetime, id =>
        {
            if (id == _session?.id)
                ShowDraft();
        });
    }

    private void ShowDraft()
    {
        var text = _drafts.GetTyped(_session!.id);
        _input.SetValue(text);
        _input.CaretIndex = text.Length;
        ApplyState();
    }

    private void OnSendClicked()
    {
        if (_pendingUserMessage != null || _session is not { isOpen: true } || _input.Text is not { } text || string.IsNullOrWhiteSpace(text))
            return;
        if (text.Length > MaxLength)
        {
            ShowError(() => L.Get("ReflectiveError_TooLong"));
            return;
        }
        HideError();
        _pending = _drafts.MarkSent(_session.id);
        _input.SetValue("");
        _pendingUserMessage = new ReflectiveMessage { sessionId = _session.id, content = text, createdAt = Clock.UtcNow };
        ShowMessages();
        _app.Run(() => SendMessageAsync(_pending));
    }

    private async Task SendMessageAsync(Unsent message)
    {
        _sending = true;
        ApplyState();
        var (call, pair) = (new WebServiceApiReflectiveMessagePost(_session!.id, message), default(ReflectiveMessagePair));
        var sign = MakeSign([409, 429, 502, 503, 504]) with { lateTextId = "ReflectiveError_NotSent" };
        if (!await _app.SaveInBackgroundAsync(SendAsync(), sign, call))
            OnNotSent(call.errorCode);
        else if (lifetime.hasEnded)
            _drafts.onLateAnswer.Raise(_session.id);
        else
            ShowAnswer(pair!);

        async Task<bool> SendAsync()
        {
            pair = await call.ReadAsync();
            _sending = false;
            if (pair != null)
                _drafts.MarkArrived(_session!.id, message); // also while the program ends
            return pair != null;
        }
    }

    /// <param name="named">The refusals that have a sentence of their own.</param>
    private FailureSign MakeSign(params int[] named) => new(lifetime, _errorBanner)
    {
        title = L.Get("MenuReflectiveChat_Title"),
        textId = GenericError,
        refusals = [.. named.Select(status => (status, $"ReflectiveError_{status}"))],
    };

    private void ShowAnswer(ReflectiveMessagePair pair)
    {
        Add(IsUserFacing(pair.userMessage) ? pair.userMessage! : _pendingUserMessage!);
        _pendingUserMessage = null;
        if (IsUserFacing(pair.assistantMessage))
            Add(pair.assistantMessage!);
        ShowMessages();
        ApplyState();
        if (_hasLoadFailed) // the server is back
            Hydrate();
    }

    private void OnNotSent(int status)
    {
        if (_account.hasEnded)
            return;
        if (status == 409)
            _session!.status = ReflectiveStatus.Closed;
        if (status != 504 || lifetime.hasEnded)
        {
            RestoreUnsentText();
            return;
        }
        OfferRetry(() => _app.Run(() => SendMessageAsync(_pending!)));
        ApplyState();
    }

    /// <summary>The user does something else than try again: the message that waits for it goes back into the input.</summary>
    private void GiveUpRetry()
    {
        HideError();
        if (!_sending && _pendingUserMessage != null)
            RestoreUnsentText();
    }

    private void RestoreUnsentText()
    {
        _pendingUserMessage = null;
        ShowMessages();
        _drafts.GiveBack(_session!.id, _pending!);
    }

    private void OnActionConfirm(ReflectiveMessage message) => _app.Run(() => ResolveActionAsync(message, true));

    private void OnActionCancel(ReflectiveMessage message) => _app.Run(() => ResolveActionAsync(message, false));

    private async Task ResolveActionAsync(ReflectiveMessage message, bool confirm)
    {
        if (!_resolving.Add(message.id))
            return;
        GiveUpRetry();
        Focus();
        WebServiceApiBase<ReflectiveMessage> call = confirm
            ? new WebServiceApiReflectiveMessageConfirmAction(_session!.id, message.id)
            : new WebServiceApiReflectiveMessageCancelAction(_session!.id, message.id);
        var reply = await _app.SaveAsync(call, MakeSign() with { refusals = [(409, null)] });
        _resolving.Remove(message.id);
        if (_account.hasEnded)
            return;
        if (reply == null)
            OnResolveFailed(call);
        else if (lifetime.hasEnded)
            _drafts.onLateAnswer.Raise(_session.id);
        else
            ShowResolved(message, confirm, reply);
        ShowMessages();
        FocusInput();
        if (confirm) // also after a failure: it may be the answer alone that was lost
            await RefreshAgendaAsync(message);
    }

    private void ShowResolved(ReflectiveMessage message, bool confirmed, ReflectiveMessage reply)
    {
        _messages.Find(shown => shown.id == message.id)?.MarkResolvedLocally(confirmed);
        AccessibilityManager.Announce(L.Get(ReflectiveMessageBubble.ResultIdOf(confirmed)));
        if (reply.id > 0)
            Add(reply);
    }

    /// <summary>It was answered on another computer: the server says how.</summary>
    private void OnResolveFailed(WebServiceBase call)
    {
        if (call.errorCode != 409)
            return;
        var reason = new[] { call.apiMessage, call.errorExplicit }.FirstOrDefault(text => !string.IsNullOrEmpty(text));
        ShowError(() => reason ?? L.Get(GenericError));
        if (!lifetime.hasEnded)
            Hydrate();
    }

    /// <summary>Asks anew for the day where the event is now and the day where it was.</summary>
    private async Task RefreshAgendaAsync(ReflectiveMessage proposal)
    {
        var calendar = _app.calendarManager;
        DateTime?[] days = [proposal.proposedStart?.Date, calendar.GetItemFromId($"{proposal.eventId}")?.startDateWithOverride.Date];
        await Task.WhenAll(days.OfType<DateTime>().Distinct().Select(day => calendar.FetchEventsAsync(day, day)));
    }
}
