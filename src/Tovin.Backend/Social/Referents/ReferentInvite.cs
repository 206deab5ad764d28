using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Somebody without an account who was asked to be an emergency contact, and is one once they have accepted.</summary>
[Index(nameof(TokenHash), IsUnique = true)]
sealed class ReferentInvite : IOwned
{
    public const string Sent = "sent";
    public const string Accepted = "accepted";
    public const string Revoked = "revoked";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Name { get; set; } = "";

    public string Email { get; set; } = "";

    public string ReferentType { get; set; } = Referent.Other;

    public string Status { get; set; } = Sent;

    public string TokenHash { get; set; } = "";

    public DateTime EndsAt { get; set; }

    /// <summary>Proved once the invitation is accepted; until then the number to which the last code went.</summary>
    public string? Phone { get; set; }

    public string? CodeHash { get; set; }

    public int CodeTries { get; set; }

    public DateTime? CodeEndsAt { get; set; }
}

partial class Database
{
    public DbSet<ReferentInvite> ReferentInvites => Set<ReferentInvite>();
}
