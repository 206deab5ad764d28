namespace Tovin.Notifications;

/// <summary>Something that the server tells: pushed, or as a row of the list of notifications.</summary>
/// <param name="ids">What it is about, where the record does not say so itself.</param>
public class Push(Dictionary<string, object?> record, Dictionary<string, object?>? ids = null)
{
    /// <summary>Of its kind, at the server.</summary>
    public string name { get; } = DicTools.GetValueString(record, "kind") ?? "";

    public PushKind kind => AppManager.instance!.pushKinds.Of(name);

    public string title => kind.title(this) ?? DicTools.GetValueString(record, "title") ?? "";

    public string body => kind.body(this) ?? DicTools.GetValueString(record, "body") ?? "";

    /// <summary>It stands in the list of notifications too.</summary>
    public bool isListed => Get("notification_id") != null;

    /// <summary>One of the things that it is about.</summary>
    public string? Get(string key) => DicTools.GetValueString(ids ?? record, key);

    /// <summary>0 when it is about nothing of that sort.</summary>
    public int IdOf(string key) => ParseTools.ParseIntSafe(Get(key));
}
