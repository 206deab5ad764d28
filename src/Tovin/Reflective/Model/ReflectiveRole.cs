namespace Tovin.Reflective;

/// <summary>Who has written a message.</summary>
public enum ReflectiveRole
{
    System = 0,
    User = 1,
    Assistant = 2,
}

/// <summary>Its names at the server; an unknown one reads as <see cref="ReflectiveRole.User"/>.</summary>
public static class ReflectiveRoleExtensions
{
    public const string API_SYSTEM = "system";
    public const string API_USER = "user";
    public const string API_ASSISTANT = "assistant";

    public static string ToApiString(this ReflectiveRole role) => role switch
    {
        ReflectiveRole.System => API_SYSTEM,
        ReflectiveRole.Assistant => API_ASSISTANT,
        _ => API_USER,
    };

    public static ReflectiveRole FromApiString(string? text) =>
        Enum.GetValues<ReflectiveRole>().FirstOrDefault(role => role.ToApiString() == text, ReflectiveRole.User);
}
