using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Opens one page for the person who received the mail.</summary>
[Index(nameof(Hash), IsUnique = true)]
sealed class MailLink : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    /// <summary>Path of the page.</summary>
    public string Page { get; set; } = "";

    public string Hash { get; set; } = "";

    public DateTime EndsAt { get; set; }
}

partial class Database
{
    public DbSet<MailLink> MailLinks => Set<MailLink>();
}

/// <summary>Mails whose links confirm an address or open the way to a new password.</summary>
sealed class AccountMails(Database db, OutboxFolder outbox, RateLimits limits, BackendSettings settings, TimeProvider time)
{
    public const string ConfirmPage = "/verify";
    public const string PasswordPage = "/reset";

    private DateTime Now => time.GetUtcNow().UtcDateTime;

    public Task SendConfirmationAsync(Account account) => SendAsync(account, ConfirmPage, TimeSpan.FromDays(2), new(
        "confirmation", account.Email, "Confirme ton adresse e-mail",
        "Bienvenue dans Tovin ! Il reste une étape : confirme que cette adresse est la tienne. Le lien est valable 2 jours.",
        LinkText: "Confirmer mon adresse"));

    public Task SendPasswordLinkAsync(Account account) => SendAsync(account, PasswordPage, TimeSpan.FromHours(1), new(
        "mot-de-passe", account.Email, "Choisis un nouveau mot de passe",
        "Tu as demandé un nouveau mot de passe. Le lien marche une fois, pendant 1 heure. Si ce n’était pas toi, il n’y a rien à faire.",
        LinkText: "Choisir un mot de passe"));

    /// <summary>The link behind a token, with its account; null when unknown, used or lapsed.</summary>
    public async Task<(MailLink Link, Account Account)?> FindAsync(string page, string? token)
    {
        var hash = Secret.Hash(token ?? "");
        var link = await db.MailLinks.FirstOrDefaultAsync(link => link.Hash == hash && link.Page == page && link.EndsAt > Now);
        return link is null ? null : (link, await db.Accounts.IgnoreQueryFilters().FirstAsync(account => account.Id == link.AccountId));
    }

    private async Task SendAsync(Account account, string page, TimeSpan life, Mail mail)
    {
        if (!limits.TryTake(RateLimit.Mails, account.Email))
            return;
        var token = Secret.Create();
        db.MailLinks.Add(new MailLink { AccountId = account.Id, Page = page, Hash = Secret.Hash(token), EndsAt = Now + life });
        await db.SaveChangesAsync();
        await outbox.SendAsync(mail with { Link = $"{settings.Address}{page}?token={token}" });
    }
}
