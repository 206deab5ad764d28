using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What a list of categories sorts.</summary>
enum Filed
{
    Contacts,
    Groups,
}

/// <summary>A shelf for contacts or groups.</summary>
sealed class Category : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public Filed Filed { get; set; }

    public string Kind { get; set; } = CategoryKind.Custom;

    public string Name { get; set; } = "";

    public int Order { get; set; }

    public string? Color { get; set; }

    public bool ShowBadge { get; set; }

    public bool IsSystem => Kind != CategoryKind.Custom;

    /// <summary>The others fill themselves.</summary>
    public bool TakesContacts => Kind is not (CategoryKind.All or CategoryKind.Pending or CategoryKind.Emergency);
}

static class CategoryKind
{
    public const string All = "all";
    public const string Pending = "pending";
    public const string Emergency = "emergency";
    public const string Friends = "default:friends";
    public const string Teachers = "default:teachers";
    public const string Referents = "default:referents";
    public const string Custom = "custom";
}

partial class Database
{
    public DbSet<Category> Categories => Set<Category>();
}

/// <summary>The categories of an account. Those that everybody has are made when they are first needed.</summary>
sealed class Categories(Database db)
{
    private static readonly (string Kind, string Name)[] ForContacts =
    [
        (CategoryKind.All, "Tous"), (CategoryKind.Pending, "En attente"), (CategoryKind.Emergency, "Urgences"),
        (CategoryKind.Friends, "Amis"), (CategoryKind.Teachers, "Enseignants"), (CategoryKind.Referents, "Référents"),
    ];

    private static readonly (string Kind, string Name)[] ForGroups = [(CategoryKind.All, "Tous")];

    /// <summary>In their order on screen.</summary>
    public async Task<List<Category>> OfAsync(int accountId, Filed filed)
    {
        var stored = db.Categories.Where(category => category.AccountId == accountId && category.Filed == filed).OrderBy(category => category.Order);
        if (await stored.ToListAsync() is { Count: > 0 } known)
            return known;
        await db.InTurnAsync(async () =>
        {
            if (await stored.AnyAsync())
                return;
            db.AddRange((filed == Filed.Contacts ? ForContacts : ForGroups).Select((first, order) => new Category
            {
                AccountId = accountId,
                Filed = filed,
                Kind = first.Kind,
                Name = first.Name,
                Order = order,
                ShowBadge = first.Kind == CategoryKind.Emergency,
            }));
        });
        return await stored.ToListAsync();
    }

    /// <summary>A category of the user's own, placed last.</summary>
    public async Task<Category> AddAsync(int accountId, Filed filed, string name)
    {
        var others = await OfAsync(accountId, filed);
        var category = new Category { AccountId = accountId, Filed = filed, Order = others[^1].Order + 1, ShowBadge = true };
        Rename(category, name, others);
        return db.Add(category).Entity;
    }

    public static void Rename(Category category, string name, List<Category> all)
    {
        name = Words.CheckName(name);
        if (name == category.Name)
            return;
        if (category.IsSystem)
            throw Failure.Forbidden("Cette catégorie garde son nom.");
        if (all.Exists(other => other != category && Account.Key(other.Name) == Account.Key(name)))
            throw Failure.Conflict("Une catégorie porte déjà ce nom.");
        category.Name = name;
    }
}
