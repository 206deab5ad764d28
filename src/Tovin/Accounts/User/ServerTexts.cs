namespace Tovin.Accounts;

/// <summary>Asks for corrected texts after each sign-in.</summary>
internal sealed class ServerTexts : IAccountData
{
    public Task LoadAsync() => TextsSync.SyncAsync(since => new WebServiceTexts(since).ReadAsync());
}

/// <summary>Reads the texts that were corrected after a mark, all of them or none, as the document that <see cref="TextsSync"/> keeps.</summary>
public sealed class WebServiceTexts : WebServiceApiBase<string>
{
    public WebServiceTexts(string since) : base(RequestType.GET, $"/texts", json => json == null ? "" : JSON.Serialize(json)) => AddQuery("since", since);

    protected override TimeSpan timeOut => TimeSpan.FromSeconds(5);
}
