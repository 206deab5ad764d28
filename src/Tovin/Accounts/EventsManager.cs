using System.Globalization;

namespace Tovin.Accounts;

/// <summary>Tells the server what the user did; the activity report is made from it.</summary>
public sealed class EventsManager
{
    /// <summary>The names are the server's.</summary>
    public enum EventType
    {
        EMOTION = 0,
        TALK = 1,
        WIDGET_OPENED = 2,
        WIDGET_CLOSED = 3,
    }

    /// <summary>Outlives the caller; nobody waits for the answer.</summary>
    public void SendEvent(EventType type, Dictionary<string, object?> data)
    {
        var call = new WebServiceApiEventsSend(type, data, Clock.UtcNow);
        AppManager.instance!.Run(() => call.RunAsync());
    }
}

/// <summary>Sends one thing that the user did.</summary>
public sealed class WebServiceApiEventsSend(EventsManager.EventType type, Dictionary<string, object?> data, DateTime time)
    : WebServiceApiBase(RequestType.POST, $"/events", new()
    {
        ["event_type"] = type,
        ["data"] = data,
        ["occured_at"] = time.ToString("o", CultureInfo.InvariantCulture), // spelt as the server has it
    })
{
    protected override bool isSave => false;
}
