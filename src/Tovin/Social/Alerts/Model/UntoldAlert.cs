using System.Globalization;
using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>
/// An alert of which the user does not know yet whether it has gone out. It outlasts a program that is killed or told to end:
/// whoever counts on it learns at the next sign-in that nobody may have got it.
/// </summary>
public sealed class UntoldAlert : IAccountData
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account;
    private readonly string _key;

    /// <summary>Of an earlier run: when it was, and the text that tells it.</summary>
    private readonly string[] _former;

    public UntoldAlert(Account account)
    {
        (_account, _key) = (account, $"{account.KeyOf("alert_untold")}_{ProgramCopy.number}"); // a second window may be sending one right now
        _former = PlayerPrefs.GetString(_key).Split(' ');
    }

    public Task LoadAsync()
    {
        if (_former is [var time, var textId] && DateTimeOffset.TryParse(time, CultureInfo.InvariantCulture, out var at))
            _app.shell.When(_account.lifetime, IsFree, () => Tell(at, textId));
        return Task.CompletedTask;

        bool IsFree() => _app.menuManager is { isInTransition: false, currentMenu.m_menuId: MenuId.MenuHome }
            && _app.popupManager.topPopup is not { isClosable: false }; // the next alert may be about to leave
    }

    /// <param name="textId">What the next start says when this one does not come to tell how it ends.</param>
    public void Keep(string textId)
    {
        PlayerPrefs.SetString(_key, $"{Clock.UtcNow:s}Z {textId}");
        PlayerPrefsExt.SetDirty();
    }

    public void Settle()
    {
        PlayerPrefs.DeleteKey(_key);
        PlayerPrefsExt.SetDirty();
    }

    private void Tell(DateTimeOffset at, string textId)
    {
        Settle();
        PopupAlertRecipients.TellOutcome(string.Format(L.Get(textId), UtilsDateFormat.GetShortDayAndTime(Clock.At(at))));
    }
}
