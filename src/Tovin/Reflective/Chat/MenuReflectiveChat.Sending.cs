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
        _drafts.MarkSent(_session.id, text);
        _input.SetValue("");
        _pendingUserMessage = new ReflectiveMessage { sessionId = _session.id, content = text, createdAt = Clock.UtcNow };
        ShowMessages();
        _app.Run(() => SendMessageAsync(text));
    }

    private async Task SendMessageAsync(string content)
    {
        _sending = true;
        ApplyState();
        var call = new WebServiceApiReflectiveMessagePost(_session!.id, content);
        var pair = await call.ReadAsync();
        _sending = false;
        if (pair != null)
            _drafts.MarkArrived(_session.id, content);
        if (_account.hasEnded)
            return;
        if (pair == null)
            OnSendFailed(content, call.errorCode);
        else if (lifetime.hasEnded)
            _drafts.onLateAnswer.Raise(_session.id);
        else
            ShowAnswer(pair);
    }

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

    private void OnSendFailed(string content, int status)
    {
        if (status == 409)
            _session!.status = ReflectiveStatus.Closed;
        var textId = lifetime.hasEnded ? "ReflectiveError_NotSent" : status is 409 or 429 or 502 or 503 or 504 ? $"ReflectiveError_{status}" : GenericError;
        if (status == 504 && !lifetime.hasEnded)
        {
            ShowError(() => L.Get(textId), () => _app.Run(() => SendMessageAsync(content)));
            ApplyState();
            return;
        }
        RestoreUnsentText();
        ShowError(() => L.Get(textId));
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
        var text = _pendingUserMessage!.content!;
        _pendingUserMessage = null;
        ShowMessages();
        _drafts.GiveBack(_session!.id, text);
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
        var reply = await _app.RunQuietlyAsync(() => call.ReadAsync(), lifetime);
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

    private void OnResolveFailed(WebServiceBase call)
    {
        var reason = call.errorCode == 409 ? new[] { call.apiMessage, call.errorExplicit }.FirstOrDefault(text => !string.IsNullOrEmpty(text)) : null;
        ShowError(() => reason ?? L.Get(GenericError));
        if (call.errorCode == 409 && !lifetime.hasEnded)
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
