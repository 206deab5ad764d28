using Avalonia.Automation;
using Tovin.Accounts;
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>The second step of an alert: who gets it. It leaves after a countdown, during which the same button takes it back.</summary>
public partial class PopupAlertRecipients : Popup
{
    public const int OOPS_SECONDS = 5;

    /// <summary>The text that neither says that the alert has gone out nor that it has not.</summary>
    private const string Unsure = "PopupAlert_Unsure";

    /// <summary>Longer than the pause of a double click, and than that before a held key repeats.</summary>
    private static readonly TimeSpan SamePress = TimeSpan.FromSeconds(0.7);

    /// <summary>Whoever needs help must not be left waiting for the server longer than this without a word.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    /// <summary>Who is ticked in advance is a convenience: nobody waits for it.</summary>
    private static readonly TimeSpan DefaultsPatience = TimeSpan.FromSeconds(1);

    /// <summary>No busy computer needs so long for a second of the countdown: it has slept.</summary>
    private static readonly TimeSpan Sleep = TimeSpan.FromSeconds(5);

    private readonly AppManager _app = AppManager.instance!;
    private readonly UntoldAlert _untold = AppManager.instance!.account.Get<UntoldAlert>();
    private AlertType _type = AlertTypes.ALL[0];
    private Lifetime? _countdown;
    private State _state;
    private long? _pressedAt;

    public PopupAlertRecipients()
    {
        InitializeComponent();
        _sendButton.Content = L.Get("PopupAlert_Send");
        _sendButton.Click += (_, _) => OnSendClicked();
        Run(LoadAsync);
    }

    private enum State
    {
        AtRest,
        Counting,
        Sending,

        /// <summary>There is no answer yet. The user may go on meanwhile.</summary>
        Checking,
    }

    /// <summary>The alert has gone out, or will without the user. Raised just before the popup goes.</summary>
    public event Action? onSent;

    public override LeaveQuestion? leaveQuestion => _state switch
    {
        State.AtRest => null,
        State.Counting => new("PopupAlert_Leave")
        {
            leaveId = "PopupAlert_Leave_Close",
            stayId = "PopupAlert_Leave_Send",
            stay = OnCountdownOver,
            discard = _untold.Settle,
        },
        _ => new("PopupAlert_LeaveSending") { discard = _untold.Settle },
    };

    private bool isBeingAsked => _app.popupManager.openPopups.Any(popup => popup is PopupConfirm);

    public void SetAlertType(AlertType type)
    {
        _type = type;
        SetSubtitle(string.Format(L.Get("PopupAlertRecipients_Info"), type.DisplayName(), OOPS_SECONDS));
    }

    protected override void OnCloseClicked() => Leave(base.OnCloseClicked);

    protected override void OnBackgroundClicked() => Leave(base.OnBackgroundClicked);

    /// <summary>What is on its way goes on without the user, who is told how it ends.</summary>
    private void Leave(Action close)
    {
        if (_state != State.Checking)
        {
            close();
            return;
        }
        onSent?.Invoke();
        _app.popupManager.SetAside(this);
    }

    /// <summary>
    /// It comes by itself: a key or click that was meant for something else must not close it unread. Whoever has put the window away
    /// meanwhile still waits for it.
    /// </summary>
    internal static void TellOutcome(string text)
    {
        var app = AppManager.instance!;
        var message = app.popupManager.TellUnasked(L.Get("PopupAlert_Title"), text);
        message.mustBeRead = true;
        app.shell.front.Raise(message.lifetime);
    }

    private async Task LoadAsync()
    {
        _sendButton.IsEnabled = false;
        var wait = SayWhenSlow("PopupAlert_State_LoadingSlowly");
        var patience = Task.Delay(DefaultsPatience, Clock.provider, closing);
        var asked = new WebServiceApiAlertRecipientsList().ReadAsync(closing);
        var contacts = await new WebServiceApiReferentsList().ReadAsync(closing);
        await Task.WhenAny(asked, patience);
        wait.End();
        TextLocalisation.SetId(_stateLabel, "PopupAlert_State_Ready");
        if (contacts is [_, ..])
        {
            var defaults = asked.IsCompletedSuccessfully ? await asked : null;
            _recipients.SetData(contacts, new AlertDefaultSelection(_app.account, _type.Key).PreChecked(contacts, defaults));
            _sendButton.IsEnabled = true;
            if (_app.popupManager.topPopup == this)
                TakeFocus();
            return;
        }
        ClosePopup();
        if (contacts == null)
            Tell(L.Get("PopupAlert_LoadError"));
        else
            ReferentInviteFlow.OfferToAdd();
    }

    private Lifetime SayWhenSlow(string textId) => lifetime.Once(Patience, () => TextLocalisation.SetId(_stateLabel, textId));

    /// <summary>A double click, a shaking hand or a held key is one press: it must neither take the alert back nor start it again.</summary>
    private void OnSendClicked()
    {
        var isRepeat = _pressedAt is { } before && Clock.provider.GetElapsedTime(before) < SamePress;
        _pressedAt = Clock.provider.GetTimestamp();
        if (isRepeat)
            return;
        switch (_state)
        {
            case State.AtRest when _recipients.SelectedIds() is []:
                _app.popupManager.Tell(L.Get("PopupAlert_Title"), L.Get("PopupAlert_NoRecipientSelected"));
                break;
            case State.AtRest:
                StartCountdown();
                break;
            case State.Counting:
                CancelSend("PopupAlert_State_Cancelled");
                break;
            case State.Checking:
                OnCloseClicked();
                break;
        }
    }

    private void StartCountdown()
    {
        var countdown = _countdown = lifetime.CreateChild();
        _app.shell.onMinimizedChanged.Listen(countdown, CancelWhenHidden);
        _app.notificationsManager.notices.Withdraw(nameof(PopupAlertRecipients)); // that an earlier one was cancelled
        Show(State.Counting, "PopupAlert_State_Counting");
        Count(OOPS_SECONDS);

        void Count(int remaining)
        {
            _sendButton.Content = string.Format(L.Get("PopupAlert_CancelIn"), remaining);
            var since = Clock.UtcNow;
            countdown.Once(TimeSpan.FromSeconds(1), () =>
            {
                if (Clock.UtcNow - since > Sleep)
                    CancelSend("PopupAlert_CancelledBySleep");
                else if (isBeingAsked)
                    Count(OOPS_SECONDS);
                else if (remaining > 1)
                    Count(remaining - 1);
                else
                    OnCountdownOver();
            });
        }
    }

    /// <summary>Nothing leaves unseen. Whoever has put the window away must not believe that it did.</summary>
    private void CancelWhenHidden()
    {
        if (!_app.shell.isMinimized)
            return;
        CancelSend("PopupAlert_State_Cancelled");
        _app.notificationsManager.notices.Show(nameof(PopupAlertRecipients), L.Get("PopupAlert_State_Cancelled"), L.Get("PopupAlert_CancelledByHiding"));
    }

    private void CancelSend(string textId)
    {
        _countdown?.End();
        Show(State.AtRest, textId);
    }

    /// <summary>The ticks count as they are now.</summary>
    private void OnCountdownOver()
    {
        _countdown?.End();
        if (_recipients.SelectedIds() is [_, ..] ids)
        {
            Run(() => SendAsync(new WebServiceApiAlertCreate(_type.Key, ids)));
            return;
        }
        CancelSend("PopupAlert_State_Cancelled");
        Tell(L.Get("PopupAlert_NoRecipientSelected"));
    }

    /// <summary>It is not said to have gone out, nor that it has not, before the server has said so.</summary>
    private async Task SendAsync(WebServiceApiAlertCreate call)
    {
        var sender = _app.account;
        Show(State.Sending, "PopupAlert_State_Sending");
        _recipients.IsEnabled = false; // no busy lock: it would cover what is said
        var wait = lifetime.Once(Patience, () => Show(State.Checking, "PopupAlert_State_SendingSlowly"));
        var isTaken = await call.RunAsync();
        wait.End();
        if (!IsHere(sender))
            return;
        if (isTaken && call.deliveredCount != 0)
        {
            onSent?.Invoke();
            ClosePopup();
            Tell(DescribeReach(call));
            return;
        }
        var failureId = isTaken ? null : FailureOf(call);
        if (isOpen)
            OfferAgain(failureId switch { null => "PopupAlert_State_Nobody", Unsure => Unsure, _ => "PopupAlert_State_Failed" });
        if (call.errorCode == 409 && isOpen)
            Run(LoadAsync); // those who were ticked are no emergency contacts any more
        Tell(failureId == null ? DescribeReach(call) : L.Get(failureId));
    }

    private void OfferAgain(string textId)
    {
        _recipients.IsEnabled = true;
        Show(State.AtRest, textId);
        _app.popupManager.BringBack(this);
    }

    /// <summary>Whoever was signed out meanwhile must still learn what became of the alert, and nobody else.</summary>
    private bool IsHere(Account sender) =>
        !sender.hasEnded || (_app.account != sender && (_app.authManager.isRevoked || _app.account.userId == sender.userId));

    private string FailureOf(WebServiceApiAlertCreate call) => call.errorCode switch
    {
        0 when call.wasUnanswered || (call.statusCode != 0 && _app.authManager.isRevoked) => Unsure, // answered, but too late to be read
        401 when call.wasUnanswered => Unsure,
        409 => "PopupAlert_RecipientsGone",
        410 => "PopupAlert_TooLate",
        429 => "PopupAlert_RateLimited",
        _ => "PopupAlert_Error",
    };

    private string DescribeReach(WebServiceApiAlertCreate sent)
    {
        var reach = sent.deliveredCount switch
        {
            null => L.Get("PopupAlert_SentNoCount"),
            0 => L.Get("PopupAlert_NobodyReached"),
            1 => string.Format(L.Get("PopupAlert_Sent_One"), 1),
            var count => string.Format(L.Get("PopupAlert_Sent"), count),
        };
        List<string?> unreached = [.. sent.unreached, .. _recipients.NamesOf(sent.missingIds)];
        return unreached.Count == 0 ? reach : $"{reach} {string.Format(L.Get("PopupAlert_Unreached"), string.Join(", ", unreached))}";
    }

    /// <summary>The panel keeps its size although the close button goes, so that the second press finds the button where the first did.</summary>
    private void Show(State state, string textId)
    {
        _state = state;
        if (state == State.AtRest)
        {
            _untold.Settle();
            panel!.Height = double.NaN;
        }
        else
        {
            _untold.Keep(state == State.Counting ? "PopupAlert_Interrupted" : "PopupAlert_InterruptedSending");
            KeepHeight();
        }
        TextLocalisation.SetId(_stateLabel, textId);
        SetClosable(state is State.AtRest or State.Checking);
        _sendButton.Classes.Set("primary", state == State.AtRest);
        _sendButton.Content = L.Get(state == State.Checking ? "PopupLock_GoOn" : "PopupAlert_Send");
        AutomationProperties.SetName(_sendButton, state == State.Counting ? L.Get("Global_Cancel") : null); // a screen reader must not count along
        if (state == State.Checking)
            _pressedAt = Clock.provider.GetTimestamp(); // who presses in this moment has meant the former button
        _app.popupManager.Focus(_sendButton); // never away from a question that lies over it
    }

    private void Tell(string text)
    {
        _untold.Settle();
        TellOutcome(text);
    }
}
