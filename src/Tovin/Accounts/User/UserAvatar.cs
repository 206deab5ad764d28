/*
 * Reads the picture's address and its time of change once, at construction; UserManager puts a new
 * object in place when the picture changes.
 */
using System.Globalization;

namespace Tovin.Accounts;

/// <summary>The user's picture.</summary>
public sealed class UserAvatar(Dictionary<string, object?>? data = null)
{
    /// <summary>The minimum time without a picture.</summary>
    public DateTime UpdatedAt { get; } =
        DateTime.TryParse(DicTools.GetValueString(data, "updated_at"), CultureInfo.InvariantCulture, DateTimeStyles.None, out var time) ? time : default;

    public string? AvatarUrl { get; } = DicTools.GetValueString(data, "url");
}
