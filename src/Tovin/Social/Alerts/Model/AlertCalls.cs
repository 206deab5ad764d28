namespace Tovin.Social;

public sealed class WebServiceApiAlertTypesList()
    : WebServiceApiBase<List<AlertType>>(RequestType.GET, $"/me/alert-types", Answer.Object(list => list.NeedList("items", AlertType.Read)));

/// <summary>Refused with 409 when the user has as many types as the server allows.</summary>
public sealed class WebServiceApiAlertTypeCreate(string label) : WebServiceApiBase(RequestType.POST, $"/me/alert-types", new() { ["label"] = label });

public sealed class WebServiceApiAlertTypeDelete(int id) : WebServiceApiBase(RequestType.DELETE, $"/me/alert-types/{id}");

public sealed class WebServiceApiAlertRecipientsList()
    : WebServiceApiBase<AlertRecipientDefaults>(RequestType.GET, $"/me/alert-recipients", Answer.Object(data => new AlertRecipientDefaults(data)));

public sealed class WebServiceApiAlertRecipientsSet(string key, List<string> recipientIds)
    : WebServiceApiBase(RequestType.PUT, $"/me/alert-recipients/{key}", new() { ["recipient_ids"] = recipientIds });

/// <summary>The alerts that the user has sent, the newest first.</summary>
public sealed class WebServiceApiAlertsList() : WebServiceApiBase<Paged<Alert>>(RequestType.GET, $"/me/alerts", Answer.Page(data => new Alert(data)));

/// <summary>Sends an alert.</summary>
public sealed class WebServiceApiAlertCreate(string key, List<string> recipientIds)
    : WebServiceApiBase(RequestType.POST, $"/alerts", new() { ["type"] = key, ["recipient_ids"] = recipientIds })
{
    private readonly DateTime _calledAt = Clock.UtcNow;

    /// <summary>How many people it has reached; none when the server does not say.</summary>
    public int? deliveredCount { get; private set; }

    /// <summary>The names of those who get it on no device.</summary>
    public IReadOnlyList<string> unreached { get; private set; } = [];

    /// <summary>Those who have stopped being emergency contacts since the list was read.</summary>
    public IReadOnlyList<string> missingIds { get; private set; } = [];

    /// <summary>It goes again until there is an answer, perhaps after a night's sleep. The server lets no old one pass for new.</summary>
    protected override void Prepare(HttpRequestMessage request)
    {
        base.Prepare(request);
        request.Headers.Add("Alert-Age", $"{(long)(Clock.UtcNow - _calledAt).TotalSeconds}");
    }

    /// <summary>A web page, such as the gate of a public network, is never taken for an alert that has gone out.</summary>
    protected override void Take(object? content)
    {
        if (content is not Dictionary<string, object?> answer)
        {
            base.Take(content);
            return;
        }
        if (answer.ContainsKey("delivered_count"))
            deliveredCount = DicTools.GetValueInt32(answer, "delivered_count");
        unreached = Texts("unreached");
        missingIds = Texts("missing_ids");

        List<string> Texts(string name) => [.. (DicTools.GetValueListAsStringArray(answer, name) ?? []).OfType<string>()];
    }
}
