/*
 * Holds one row per account and key: the unique index makes the database refuse a second one for
 * the same pair.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What was answered to a request with an <c>Idempotency-Key</c>.</summary>
[Index(nameof(AccountId), nameof(Key), IsUnique = true)]
sealed class KeptAnswer : IOwned
{
    /// <summary>
    /// Cleaning relies on ids that grow along with At.
    /// </summary>
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Key { get; set; } = "";

    public DateTime At { get; set; }

    public int Status { get; set; }

    public string? ContentType { get; set; }

    public byte[] Body { get; set; } = [];
}

partial class Database
{
    public DbSet<KeptAnswer> KeptAnswers => Set<KeptAnswer>();
}
