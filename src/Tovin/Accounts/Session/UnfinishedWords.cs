/*
 * Keeps text handed to Keep in a draft file of the account and offers it again in a popup. The
 * constructor reads the file, and OfferBack runs once the account has loaded. An empty string
 * stands for nothing kept: it yields no record to save and suppresses the offer.
 */
namespace Tovin.Accounts;

/// <summary>What stood in the open forms when the server ended the session. The same person finds it again after the next sign-in.</summary>
public sealed class UnfinishedWords : IAccountData
{
    private const string WordsKey = "words";

    private readonly Account _account;
    private readonly DraftFile _file;
    private string _words = "";

    public UnfinishedWords(Account account, AuthManager auth)
    {
        _account = account;
        _file = new DraftFile(account, auth, ".forms.json", WordsKey, () => _words == "" ? [] : [new() { [WordsKey] = _words }]);
        _file.Read(record => _words = record.NeedText(WordsKey));
        account.onLoaded.Listen(account.lifetime, OfferBack);
    }

    public Task LoadAsync() => Task.CompletedTask;

    public void Forget() => _file.Forget();

    public void Keep(string words)
    {
        _words = words;
        _file.SaveAtOnce();
    }

    private void OfferBack()
    {
        if (_words == "" || Shell.current is not { } shell)
            return;
        // The popup waits until no other popup is open and the home screen stands still, so it
        // interrupts neither.
        shell.WhenAtRest(_account.lifetime, () => shell.popups.topPopup == null && shell.menus is { isInTransition: false, currentMenu.m_menuId: MenuId.MenuHome }, () =>
        {
            var popup = shell.popups.Interrupt<PopupUnfinished>();
            popup.Init(_words);
            popup.onForget += () => Keep("");
        });
    }
}
