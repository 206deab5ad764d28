using System.Globalization;

namespace Tovin.Ambiances;

/// <summary>What ambiances and their files have in common. A record stays the same object when the server sends it anew.</summary>
public abstract class AmbianceRecord<T>(string id, string? title) where T : AmbianceRecord<T>
{
    public const string KEY_ID = "id";
    public const string KEY_TITLE = "title";
    public const string KEY_UPDATED_AT = "updated_at";

    protected AmbianceRecord(Dictionary<string, object?> dic) : this(dic.NeedText(KEY_ID), DicTools.GetValueString(dic, KEY_TITLE))
    {
        if (DateTimeOffset.TryParse(DicTools.GetValueString(dic, KEY_UPDATED_AT), CultureInfo.InvariantCulture, out var moment))
            updatedAt = moment.UtcDateTime;
    }

    public Signal<T> onDataUpdatedAction { get; } = new();

    /// <summary>A number at the server; what is built in has a name.</summary>
    public string id { get; } = id;

    public string? title { get; private set; } = title;

    /// <summary>In UTC. The earliest time means that there is no version.</summary>
    public DateTime updatedAt { get; private set; }

    public void UpdateData(T fresh)
    {
        (title, updatedAt) = (fresh.title, fresh.updatedAt);
        Take(fresh);
        onDataUpdatedAction.Raise((T)this);
    }

    protected abstract void Take(T fresh);
}
