using System.Globalization;

namespace Tovin.Social;

/// <summary>An alert that the user has sent.</summary>
public sealed class Alert(Dictionary<string, object?> data)
{
    public int Id { get; } = DicTools.GetValueInt32(data, "id");

    /// <summary>The key of its type.</summary>
    public string? Type { get; } = DicTools.GetValueString(data, "type");

    /// <summary>By the user's clock; the earliest date when it cannot be read.</summary>
    public DateTime CreatedAt { get; } =
        DateTimeOffset.TryParse(DicTools.GetValueString(data, "created_at"), CultureInfo.InvariantCulture, out var time) ? Clock.At(time) : default;

    public List<AlertRecipientInfo> Recipients { get; } = data.Records("recipients", to => new AlertRecipientInfo(to));

    public int TotalCount => Recipients.Count;

    public int DeliveredCount => Recipients.Count(to => to.Delivered);
}

/// <summary>One of the people to whom an alert was sent.</summary>
public sealed class AlertRecipientInfo(Dictionary<string, object?> data)
{
    public string? Name { get; } = DicTools.GetValueString(data, "name");

    public string? Channel { get; } = DicTools.GetValueString(data, "channel");

    public bool Delivered { get; } = DicTools.GetValueBool(data, "delivered");
}
