using Tovin.Accounts;

namespace Tovin.Voice;

/// <summary>Gets the voices ready once the user's data and first screen are there. Whoever speaks sooner starts the service themselves.</summary>
internal sealed class SpeechStarter(Account account, AppManager app) : IAccountData
{
    private static readonly TimeSpan Delay = TimeSpan.FromSeconds(2);

    public Task LoadAsync()
    {
        account.onLoaded.Listen(account.lifetime, () => account.lifetime.Once(Delay, () => app.Run(app.ttsService.StartAsync)));
        return Task.CompletedTask;
    }

    public void Forget()
    {
        if (DeletedAccounts.Holds(account))
            app.Run(app.ttsService.ForgetWhatWasSaidAsync);
    }
}
