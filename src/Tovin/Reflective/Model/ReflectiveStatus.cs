namespace Tovin.Reflective;

/// <summary>Whether a talk still takes messages.</summary>
public enum ReflectiveStatus
{
    Open = 0,
    Closed = 1,
    Archived = 2,
}

/// <summary>Its names at the server; an unknown one reads as <see cref="ReflectiveStatus.Open"/>.</summary>
public static class ReflectiveStatusExtensions
{
    public const string API_OPEN = "open";
    public const string API_CLOSED = "closed";
    public const string API_ARCHIVED = "archived";

    public static string ToApiString(this ReflectiveStatus status) => status switch
    {
        ReflectiveStatus.Closed => API_CLOSED,
        ReflectiveStatus.Archived => API_ARCHIVED,
        _ => API_OPEN,
    };

    public static ReflectiveStatus FromApiString(string? text) =>
        Enum.GetValues<ReflectiveStatus>().FirstOrDefault(status => status.ToApiString() == text, ReflectiveStatus.Open);

    public static string ToLocKey(this ReflectiveStatus status) => $"ReflectiveStatus_{(Enum.IsDefined(status) ? status : ReflectiveStatus.Open)}";
}
