using Avalonia.Automation;
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>The second step of an alert: who gets it. It leaves after a countdown, during which the same button takes it back.</summary>
public partial class PopupAlertRecipients : Popup
{
    public const int OOPS_SECONDS = 5;

    /// <summary>Longer than the pause of a double click, and than that before a held key repeats.</summary>
    private static readonly TimeSpan SamePress = TimeSpan.FromSeconds(0.7);

    /// <summary>Whoever needs help must not be left waiting for the server longer than this without a word.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(4);

    private readonly AppManager _app = AppManager.instance!;
    private AlertType _type = AlertTypes.ALL[0];
    private Lifetime? _countdown;
    private bool _sending;
    private long? _pressedAt;

    public PopupAlertRecipients()
    {
        InitializeComponent();
        _sendButton.Content = L.Get("PopupAlert_Send");
        _sendButton.Click += (_, _) => OnSendClicked();
        if (UITextStyleManager.isLarge) // the explanation would fill the window, and hide who is about to be alerted
            _body.Children.Move(0, 1);
        Run(LoadAsync);
    }

    /// <summary>The alert has gone out. Raised just before the popup closes.</summary>
    public event Action? onSent;

    public void SetAlertType(AlertType type)
    {
        _type = type;
        _infoLabel.Text = string.Format(L.Get("PopupAlertRecipients_Info"), type.DisplayName(), OOPS_SECONDS);
    }

    private async Task LoadAsync()
    {
        var wait = SayWhenSlow("PopupAlert_State_LoadingSlowly");
        var asked = new WebServiceApiAlertRecipientsList().ReadAsync(closing);
        var contacts = await new WebServiceApiReferentsList().ReadAsync(closing);
        var defaults = await asked;
        wait.End();
        TextLocalisation.SetId(_stateLabel, "PopupAlert_State_Ready");
        if (contacts is [_, ..])
        {
            _recipients.SetData(contacts, new AlertDefaultSelection(_app.account, _type.Key).PreChecked(contacts, defaults));
            _sendButton.IsEnabled = true;
            if (_app.popupManager.topPopup == this)
                TakeFocus();
            return;
        }
        ClosePopup();
        if (contacts == null)
            ShowInfo("PopupAlert_LoadError");
        else
            ReferentInviteFlow.OfferToAdd();
    }

    private Lifetime SayWhenSlow(string textId) => lifetime.Once(Patience, () => TextLocalisation.SetId(_stateLabel, textId));

    /// <summary>A double click, a shaking hand or a held key is one press: it must neither take the alert back nor start it again.</summary>
    private void OnSendClicked()
    {
        var isRepeat = _pressedAt is { } before && Clock.provider.GetElapsedTime(before) < SamePress;
        _pressedAt = Clock.provider.GetTimestamp();
        if (_sending || isRepeat)
            return;
        if (_countdown is { hasEnded: false })
            CancelSend();
        else if (_recipients.SelectedIds() is [])
            ShowInfo("PopupAlert_NoRecipientSelected");
        else
            StartCountdown();
    }

    private void StartCountdown()
    {
        var countdown = _countdown = lifetime.CreateChild();
        _app.shell.onMinimizedChanged.Listen(countdown, CancelWhenHidden);
        _app.notificationsManager.notices.Withdraw(nameof(PopupAlertRecipients)); // that an earlier one was cancelled
        ShowState("PopupAlert_State_Counting", isAtRest: false);
        Count(OOPS_SECONDS);

        void Count(int remaining)
        {
            _sendButton.Content = string.Format(L.Get("PopupAlert_CancelIn"), remaining);
            countdown.Once(TimeSpan.FromSeconds(1), remaining > 1 ? () => Count(remaining - 1) : OnCountdownOver);
        }
    }

    /// <summary>Nothing leaves unseen. Whoever has put the window away must not believe that it did.</summary>
    private void CancelWhenHidden()
    {
        if (!_app.shell.isMinimized)
            return;
        CancelSend();
        _app.notificationsManager.notices.Show(nameof(PopupAlertRecipients), L.Get("PopupAlert_State_Cancelled"), L.Get("PopupAlert_CancelledByHiding"));
    }

    private void CancelSend()
    {
        _countdown?.End();
        ShowState("PopupAlert_State_Cancelled", isAtRest: true);
    }

    /// <summary>The ticks count as they are now.</summary>
    private void OnCountdownOver()
    {
        _countdown?.End();
        if (_recipients.SelectedIds() is [_, ..] ids)
        {
            Run(() => SendAsync(ids));
            return;
        }
        CancelSend();
        ShowInfo("PopupAlert_NoRecipientSelected");
    }

    private async Task SendAsync(List<string> ids)
    {
        _sending = true;
        ShowState("PopupAlert_State_Sending", isAtRest: false);
        var call = new WebServiceApiAlertCreate(_type.Key, ids);
        var wait = SayWhenSlow("PopupAlert_State_SendingSlowly");
        _recipients.IsEnabled = false; // no busy lock: it would cover what is said
        await call.RunAsync();
        wait.End();
        _recipients.IsEnabled = true;
        _sending = false;
        if (lifetime.hasEnded)
            return;
        if (call.hasFailed || call.deliveredCount <= 0)
        {
            ShowState("PopupAlert_State_Failed", isAtRest: true);
            TellFailure(call.errorCode);
            return;
        }
        onSent?.Invoke();
        ClosePopup();
        _app.popupManager.Tell(L.Get("PopupAlert_Title"), DescribeSuccess(call.deliveredCount, ids.Count));
    }

    private static string DescribeSuccess(int? reached, int chosen)
    {
        if (reached == null)
            return L.Get("PopupAlert_SentNoCount");
        var sent = string.Format(L.Get(reached == 1 ? "PopupAlert_Sent_One" : "PopupAlert_Sent"), reached);
        return reached < chosen ? $"{sent} {string.Format(L.Get("PopupAlert_Sent_NotAll"), chosen)}" : sent;
    }

    private void TellFailure(int status)
    {
        if (status == 409)
            _app.popupManager.Tell(L.Get("PopupAlert_NoReferent_Title"), L.Get("PopupAlert_NoReferent_Body"));
        else
            ShowInfo(status == 429 ? "PopupAlert_RateLimited" : "PopupAlert_Error");
    }

    /// <summary>The panel keeps its size although the close button goes, so that the second press finds the button where the first did.</summary>
    private void ShowState(string textId, bool isAtRest)
    {
        panel!.MinHeight = isAtRest ? 0 : panel.Bounds.Height;
        TextLocalisation.SetId(_stateLabel, textId);
        SetClosable(isAtRest);
        _sendButton.Classes.Set("primary", isAtRest);
        var nameId = _countdown is { hasEnded: false } ? "Global_Cancel" : "PopupAlert_Send"; // a screen reader must not count along
        AutomationProperties.SetName(_sendButton, L.Get(nameId));
        _sendButton.Content = L.Get("PopupAlert_Send");
        _sendButton.Focus();
    }

    private void ShowInfo(string bodyId) => _app.popupManager.Tell(L.Get("PopupAlert_Title"), L.Get(bodyId));
}
