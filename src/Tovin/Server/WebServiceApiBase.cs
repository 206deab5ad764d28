namespace Tovin.Server;

/// <summary>A request to the part of the server that is for signed-in users. Without a token it goes to what is open to everybody there.</summary>
public abstract class WebServiceApiBase(
    string? token, WebServiceBase.RequestType type, FormattableString path, Dictionary<string, object?>? body = null)
    : WebServiceBase(type, path, body, token)
{
    protected override string prefix => "/api";
}
