using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Metadata.Builders;

namespace Tovin.Backend;

/// <summary>A link between two people. <see cref="From"/> asked for it or, when it is blocked, blocked the other.</summary>
[EntityTypeConfiguration(typeof(RelationshipTable))]
sealed class Relationship
{
    public int Id { get; set; }

    public int FromId { get; set; }

    public Account From { get; set; } = null!;

    public int ToId { get; set; }

    public Account To { get; set; } = null!;

    public string Type { get; set; } = LinkType.Friend;

    public string Status { get; set; } = LinkStatus.Pending;

    /// <summary>Made by the establishment, not by one of the two.</summary>
    public bool IsAssigned { get; set; }

    public DateTime CreatedAt { get; set; }

    public DateTime UpdatedAt { get; set; }

    public DateTime? RespondedAt { get; set; }

    /// <summary>Those of both sides.</summary>
    public List<Filing> Filings { get; set; } = [];

    /// <summary>Once accepted, <see cref="To"/> gets the alerts of <see cref="From"/>.</summary>
    public bool IsEmergency => LinkType.Emergency.Contains(Type);

    public Account Other(int accountId) => FromId == accountId ? To : From;
}

/// <summary>A link lies in a category of one of its two people.</summary>
[PrimaryKey(nameof(RelationshipId), nameof(CategoryId))]
sealed class Filing
{
    public int RelationshipId { get; set; }

    public int CategoryId { get; set; }

    public Category Category { get; set; } = null!;
}

static class LinkType
{
    public const string Friend = "ami";
    public const string Teacher = "enseignant";
    public const string Referent = "referent";
    public const string Tutor = "tuteur";
    public const string Caregiver = "aidant";

    public static readonly string[] Emergency = [Referent, Tutor, Caregiver];
}

static class LinkStatus
{
    public const string Pending = "pending";
    public const string Accepted = "accepted";
    public const string Declined = "declined";
    public const string Blocked = "blocked";
}

/// <summary>The links of a deleted account are hidden with it, and come back with it.</summary>
sealed class RelationshipTable : IEntityTypeConfiguration<Relationship>
{
    public void Configure(EntityTypeBuilder<Relationship> table) => table.HasQueryFilter(link => link.From.DeletedAt == null && link.To.DeletedAt == null);
}

partial class Database
{
    public DbSet<Relationship> Relationships => Set<Relationship>();

    /// <summary>The links that somebody may see, with both people. Nobody sees that they were blocked.</summary>
    public IQueryable<Relationship> LinksOf(int accountId) => Relationships.Include(link => link.From).Include(link => link.To)
        .Where(link => link.FromId == accountId || (link.ToId == accountId && link.Status != LinkStatus.Blocked));

    public IQueryable<Relationship> LinksBetween(int one, int other) => Relationships.Include(link => link.From).Include(link => link.To)
        .Where(link => (link.FromId == one && link.ToId == other) || (link.FromId == other && link.ToId == one));

    public Task<bool> AreContactsAsync(int one, int other) => LinksBetween(one, other).AnyAsync(link => link.Status == LinkStatus.Accepted);
}
