namespace Tovin.Server;

/// <summary>Reads the texts that were corrected after a mark, all of them or none.</summary>
public sealed class WebServiceTexts : WebServiceApiBase
{
    public WebServiceTexts(string? token, string since) : base(token, RequestType.GET, $"/texts") => AddQuery("since", since);

    protected override TimeSpan timeOut => TimeSpan.FromSeconds(5);
}
