using Tovin.Accounts;

namespace Tovin.Notifications;

/// <summary>Shows the user's notices on the desktop, or as cards in the window where the desktop cannot, and follows their clicks.</summary>
public sealed class NoticeBoard(Account account)
{
    /// <summary>Whose notices may stand on the desktop.</summary>
    private const string OwnerKey = "Notif_Owner";

    private readonly Shell _shell = Shell.current!;
    private readonly Dictionary<string, Lifetime> _shown = [];
    private Lifetime? _waitingClick;

    /// <summary>Signing in and the first questions are not left for a notice.</summary>
    internal bool isReady => account.isLoaded && !_shell.menus.isInTransition
        && _shell.menus.currentMenu?.m_menuId is not (null or MenuId.MenuIntro or MenuId.MenuLogin or MenuId.MenuActivation or MenuId.MenuQuestions);

    /// <param name="topic">A notice takes the place of an earlier one of its topic.</param>
    /// <param name="open">What a click opens, after it has brought the window to the front.</param>
    /// <param name="hasPopup">The window says it in a popup too, beside which a card would only repeat it.</param>
    public void Show(string topic, string title, string body, Action? open = null, bool isUrgent = false, bool hasPopup = false)
    {
        Withdraw(topic);
        var shown = _shown[topic] = new Lifetime(); // not the account's: closing the program leaves an unread notice on the desktop
        shown.OnEnd(() => _shown.Remove(topic));
        var notice = new Notice(title, body, isUrgent, () =>
        {
            shown.End();
            Follow(open);
        });
        shown.Run(async () =>
        {
            if (await IDesktopNotices.current.ShowAsync(notice, shown) || hasPopup || shown.hasEnded || account.hasEnded)
                return;
            NoticeCard.Show(_shell, notice, shown);
            if (isUrgent)
                _shell.front.Raise(shown); // nobody sees a card in a hidden window
        });
    }

    public void Withdraw(string topic) => _shown.GetValueOrDefault(topic)?.End();

    /// <summary>Withdraws all notices, also those that an earlier run has left.</summary>
    public void Clear()
    {
        _shown.Keys.ToList().ForEach(Withdraw);
        AppManager.instance?.Run(IDesktopNotices.current.WithdrawAllAsync);
    }

    /// <summary>The former user may never have signed out: a session can end while the program is closed.</summary>
    internal void TakeOverDesktop()
    {
        if (PlayerPrefs.GetString(OwnerKey) == account.storageName)
            return;
        Clear();
        PlayerPrefs.SetString(OwnerKey, account.storageName);
        PlayerPrefsExt.SetDirty();
    }

    /// <summary>Popups make way as they do for Escape. One that asks first may stay, and what was clicked opens after it.</summary>
    private void Follow(Action? open)
    {
        if (account.hasEnded)
            return;
        _shell.front.Activate();
        if (open == null)
            return;
        for (Popup? asked = null; _shell.popups.topPopup is { } top && asked is not { isOpen: true }; asked = top)
            top.OnNativeBack();
        _waitingClick?.End();
        _waitingClick = _shell.When(account.lifetime, () => isReady && _shell.popups.topPopup == null, open, account.onLoaded);
    }
}
