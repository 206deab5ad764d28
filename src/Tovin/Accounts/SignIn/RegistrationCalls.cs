namespace Tovin.Accounts;

/// <summary>Makes an account, which has still to be confirmed by mail.</summary>
public sealed class WebServiceRegister(string pseudo, string email, string password)
    : WebServiceBase(RequestType.POST, $"/register", new() { ["pseudo"] = pseudo, ["email"] = email, ["password"] = password });

/// <summary>Asks who is invited by a code.</summary>
public sealed class WebServiceApiActivateGet : WebServiceBase<Invitee>
{
    public WebServiceApiActivateGet(string invitation) : base(RequestType.GET, $"/api/activate", Answer.Object(Read)) => AddQuery("token", invitation);

    private static Invitee Read(Dictionary<string, object?> data) =>
        new(data.NeedText("email"), DicTools.GetValueString(data, "firstname"), DicTools.GetValueString(data, "lastname"));
}

public sealed record Invitee(string email, string? firstname, string? lastname);
