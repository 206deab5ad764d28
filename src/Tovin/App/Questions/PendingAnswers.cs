using Tovin.Accounts;

namespace Tovin.App;

/// <summary>The answers to the questionnaire on their way to the server. What does not reach it waits on the device for the next sign-in.</summary>
internal sealed class PendingAnswers(Account account) : IAccountData
{
    private readonly string _key = account.KeyOf("PendingOnboarding");
    private bool _isSending;

    public Task LoadAsync() => ResendPendingAnswersAsync();

    /// <summary>Kept before they are sent: neither a lost connection nor the end of the program loses them.</summary>
    public void Send(string body)
    {
        PlayerPrefs.SetString(_key, body);
        PlayerPrefsExt.SetDirty();
        account.lifetime.Run(ResendPendingAnswersAsync);
    }

    /// <summary>The last answers given arrive last.</summary>
    private async Task ResendPendingAnswersAsync()
    {
        if (_isSending)
            return;
        _isSending = true;
        while (!account.hasEnded && PlayerPrefs.GetString(_key) is { Length: > 0 } body)
        {
            var call = new WebServiceApiUserPutOnboarding(body);
            if (!await call.RunAsync())
            {
                AppLog.Warning("MenuQuestions: answers not saved, kept for the next login: " + call.error);
                break;
            }
            if (PlayerPrefs.GetString(_key) == body)
                PlayerPrefs.DeleteKey(_key);
            PlayerPrefsExt.SetDirty();
        }
        _isSending = false;
    }
}

/// <summary>Sends the answers of the questionnaire, or that it was skipped.</summary>
public sealed class WebServiceApiUserPutOnboarding : WebServiceApiBase
{
    public WebServiceApiUserPutOnboarding(string body) : base(RequestType.PUT, $"/me/onboarding") => requestPostData = body;
}
