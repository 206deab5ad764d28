namespace Tovin.Accounts;

/// <summary>Makes an account, which has still to be confirmed by mail.</summary>
public sealed class WebServiceRegister(string pseudo, string email, string password)
    : WebServiceBase(RequestType.POST, $"/register", new() { ["pseudo"] = pseudo, ["email"] = email, ["password"] = password });

/// <summary>Asks who is invited by a code.</summary>
public sealed class WebServiceApiActivateGet : WebServiceApiBase
{
    public WebServiceApiActivateGet(string invitation) : base(null, RequestType.GET, $"/activate") => AddQuery("token", invitation);
}
