using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>The user's consent as the server has last told or taken it.</summary>
public sealed class UserWellnessConsent : IAccountData
{
    public WellnessConsent? consent { get; private set; }

    public Signal<WellnessConsent> onChanged { get; } = new();

    public Task LoadAsync() => FetchWellnessConsentAsync();

    /// <summary>Without a good answer it stays as it is, and so it does when a newer one has come meanwhile.</summary>
    public async Task FetchWellnessConsentAsync()
    {
        var former = consent;
        if (await new WebServiceApiWellnessConsentGet().ReadAsync() is { } read && consent == former)
            Update(read);
    }

    public void Update(WellnessConsent fresh)
    {
        consent = fresh;
        onChanged.Raise(fresh);
    }
}
