using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Lets in somebody who has no account yet.</summary>
[Index(nameof(TokenHash), IsUnique = true)]
sealed class Invitation
{
    public int Id { get; set; }

    public string TokenHash { get; set; } = "";

    public string Email { get; set; } = "";

    public string FirstName { get; set; } = "";

    public string LastName { get; set; } = "";

    public DateTime EndsAt { get; set; }
}

partial class Database
{
    public DbSet<Invitation> Invitations => Set<Invitation>();
}

/// <summary>The ways to an account and to a new password, with the pages that the mails lead to.</summary>
static class RegistrationRoutes
{
    private const string ActivationPath = "/api/activate";

    /// <summary>No page: it marks the links with which a password was changed.</summary>
    private const string ChangedPassword = "changed password";

    /// <summary>Longer than a mail takes, and waited for also without one: a quick answer would tell that there is no such account.</summary>
    private static readonly TimeSpan MailTime = TimeSpan.FromMilliseconds(400);

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/register", RegisterAsync).InOneTransaction(beginsLater: true);
        routes.MapPost("/auth/resend-verification", ResendConfirmationAsync);
        routes.MapPost("/auth/forgot", ForgotPasswordAsync);
        routes.MapGet(ActivationPath, GetInvitationAsync).AllowAnonymous();
        routes.MapPost(ActivationPath, ActivateAsync).InOneTransaction(beginsLater: true).AllowAnonymous();
        routes.MapGet(AccountMails.ConfirmPage, ConfirmAsync);
        routes.MapGet(AccountMails.PasswordPage, ShowPasswordFormAsync);
        routes.MapPost(AccountMails.PasswordPage, ChangePasswordAsync).WithMetadata(new HtmlForm()).InOneTransaction(beginsLater: true);
    }

    internal sealed record RegisterRequest(string Pseudo, string Email, string Password);

    internal sealed record IdentifierRequest(string Identifier);

    internal sealed record InvitationAnswer(string Email, string Firstname, string Lastname);

    internal sealed record ActivateRequest(string Token, string Password, string? Firstname = null, string? Lastname = null, string? Pseudo = null);

    private static async Task<NoContent> RegisterAsync(
        RegisterRequest request, HttpContext context, Accounts accounts, AccountMails mails, RateLimits limits, BackendSettings settings, Database db)
    {
        var email = Accounts.CheckEmail(request.Email);
        if (await FindAsync() is null)
        {
            var account = new Account { Email = email, PasswordHash = await Passwords.HashAsync(request.Password, context) };
            await db.BeginInTurnAsync();
            if (await FindAsync() is null)
            {
                await accounts.CreateAsync(account, request.Pseudo);
                var limit = new RateLimit("registration", settings.RegistrationsPerHour, TimeSpan.FromHours(1));
                if (limit.Times > 0 && !limits.TryTake(limit, context.Connection.Household()))
                    throw Failure.TooMany();
                await mails.SendConfirmationAsync(account);
                return TypedResults.NoContent();
            }
            await db.Database.RollbackTransactionAsync(); // the same request came twice at once, and the other was quicker
        }
        if (await FindAsync() is not { } known || !await IsSentAgainAsync(request, known, accounts, context))
            throw Accounts.EmailTaken();
        await mails.SendConfirmationAsync(known);
        return TypedResults.NoContent();

        Task<Account?> FindAsync() => db.Accounts.IgnoreQueryFilters().FirstOrDefaultAsync(account => account.Email == email);
    }

    /// <summary>Whoever got no answer asks for the same account once more. Any other case takes as long.</summary>
    private static Task<bool> IsSentAgainAsync(RegisterRequest request, Account known, Accounts accounts, HttpContext context)
    {
        var isWaiting = !known.EmailConfirmed && known.PseudoKey == Account.Key(request.Pseudo);
        return accounts.BeginWithPasswordAsync(isWaiting ? known : null, known.Email, request.Password, context);
    }

    private static async Task<NoContent> ResendConfirmationAsync(IdentifierRequest request, Accounts accounts, AccountMails mails)
    {
        var evenTime = Task.Delay(MailTime, TimeProvider.System);
        if (await accounts.FindAsync(request.Identifier) is { EmailConfirmed: false } account)
            await mails.SendConfirmationAsync(account);
        await evenTime;
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> ForgotPasswordAsync(IdentifierRequest request, Accounts accounts, AccountMails mails)
    {
        var evenTime = Task.Delay(MailTime, TimeProvider.System);
        if (await accounts.FindAsync(request.Identifier) is { } account)
            await mails.SendPasswordLinkAsync(account);
        await evenTime;
        return TypedResults.NoContent();
    }

    private static async Task<InvitationAnswer> GetInvitationAsync(string token, Database db, TimeProvider time)
    {
        var invitation = await FindInvitationAsync(db, token, time);
        return new(invitation.Email, invitation.FirstName, invitation.LastName);
    }

    private static async Task<SignInAnswer> ActivateAsync(
        ActivateRequest request, HttpContext context, Accounts accounts, AccountMails mails, Database db, TimeProvider time)
    {
        var usedToken = ActivationPath + request.Token; // no mail ever holds such a one
        if (await mails.FindAsync(ActivationPath, usedToken) is null)
        {
            await FindInvitationAsync(db, request.Token, time); // without one there is nothing to wait for
            var hash = await Passwords.HashAsync(request.Password, context);
            await db.BeginInTurnAsync();
            if (await mails.FindAsync(ActivationPath, usedToken) is null)
            {
                var invitation = await FindInvitationAsync(db, request.Token, time);
                var account = await AcceptAsync(invitation, request, hash, accounts, db);
                db.MailLinks.Add(new MailLink { AccountId = account.Id, Page = ActivationPath, Hash = Secret.Hash(usedToken), EndsAt = invitation.EndsAt });
                return await accounts.SignInAsync(account);
            }
            await db.Database.RollbackTransactionAsync(); // as above
        }
        var made = await mails.FindAsync(ActivationPath, usedToken) ?? throw DeadInvitation();
        return await ActivateAgainAsync(made.Account, request.Password, context, accounts);
    }

    private static async Task<Account> AcceptAsync(Invitation invitation, ActivateRequest request, string passwordHash, Accounts accounts, Database db)
    {
        var account = new Account
        {
            Email = invitation.Email,
            EmailConfirmed = true,
            PasswordHash = passwordHash,
            FirstName = (request.Firstname ?? invitation.FirstName).AtMost(Limits.Name),
            LastName = (request.Lastname ?? invitation.LastName).AtMost(Limits.Name),
        };
        db.Invitations.Remove(invitation); // saved together with the account
        if (request.Pseudo is { } pseudo)
            await accounts.CreateAsync(account, pseudo);
        else
            await accounts.CreateWithFreePseudoAsync(account);
        return account;
    }

    /// <summary>Whoever got no answer comes again with the used invitation, and has not seen the first questions yet.</summary>
    private static async Task<SignInAnswer> ActivateAgainAsync(Account account, string password, HttpContext context, Accounts accounts)
    {
        if (!await accounts.BeginWithPasswordAsync(account, account.Email, password, context))
            throw DeadInvitation();
        if (account.Onboarding is null)
            account.FirstSignInAt = null;
        return await accounts.SignInAsync(account);
    }

    private static async Task<Invitation> FindInvitationAsync(Database db, string token, TimeProvider time)
    {
        var (hash, now) = (Secret.Hash(token), time.GetUtcNow().UtcDateTime);
        return await db.Invitations.FirstOrDefaultAsync(invitation => invitation.TokenHash == hash && invitation.EndsAt > now)
            ?? throw DeadInvitation();
    }

    private static Failure DeadInvitation() => Failure.NotFound("Cette invitation n’est pas ou plus valable.");

    /// <summary>The link may be opened again: mail programs like to look first.</summary>
    private static async Task<HtmlPage> ConfirmAsync(string? token, AccountMails mails, Database db)
    {
        if (await mails.FindAsync(AccountMails.ConfirmPage, token) is not { } found)
            return DeadLink("Tu peux demander un nouveau lien sur l’écran de connexion de Tovin.");
        found.Account.EmailConfirmed = true;
        await db.SaveChangesAsync();
        return new("Ton adresse est confirmée", "<p>Tu peux maintenant te connecter dans Tovin.</p>");
    }

    private static async Task<HtmlPage> ShowPasswordFormAsync(string? token, AccountMails mails) =>
        await mails.FindAsync(AccountMails.PasswordPage, token) is null ? DeadPasswordLink() : PasswordForm();

    private static async Task<HtmlPage> ChangePasswordAsync(
        string? token, HttpRequest request, Accounts accounts, AccountMails mails, Sessions sessions, RateLimits limits, Database db)
    {
        var password = (await request.ReadUploadAsync())["password"].ToString();
        var hash = password.Length >= Limits.MinPassword && await mails.FindAsync(AccountMails.PasswordPage, token) is not null
            ? await Passwords.HashAsync(password, request.HttpContext)
            : null; // nothing to wait for
        await db.BeginInTurnAsync();
        if (await mails.FindAsync(AccountMails.PasswordPage, token) is not var (link, account))
            return await IsSentAgainAsync(token, password, request.HttpContext, accounts, mails, db) ? PasswordChanged() : DeadPasswordLink();
        if (hash is null)
            return PasswordForm("<p role=\"alert\"><strong>Ce mot de passe est trop court.</strong></p>", 400);
        account.PasswordHash = hash;
        account.EmailConfirmed = true; // the mail has arrived
        db.MailLinks.RemoveRange(db.MailLinks.Where(link => link.AccountId == account.Id && link.Page == AccountMails.PasswordPage));
        db.MailLinks.Add(new MailLink { AccountId = account.Id, Page = ChangedPassword, Hash = Secret.Hash(ChangedPassword + token), EndsAt = link.EndsAt });
        await sessions.EndAllAsync(account);
        limits.Forget(RateLimit.Passwords, account.Email);
        return PasswordChanged();
    }

    /// <summary>After a double click the browser shows the second answer alone.</summary>
    private static async Task<bool> IsSentAgainAsync(string? token, string password, HttpContext context, Accounts accounts, AccountMails mails, Database db)
    {
        if (await mails.FindAsync(ChangedPassword, ChangedPassword + token) is not var (_, account))
            return false;
        await db.Entry(account).ReloadAsync(); // it may have been read before the first one changed it
        await db.Database.RollbackTransactionAsync(); // nobody waits for the check of a password
        if (await accounts.BeginWithPasswordAsync(account, account.Email, password, context))
            return true;
        if (db.Database.CurrentTransaction is null)
            await db.BeginInTurnAsync();
        return false;
    }

    private static HtmlPage PasswordChanged() =>
        new("Ton mot de passe est changé", "<p>Tu peux maintenant te connecter dans Tovin avec ton nouveau mot de passe.</p>");

    private static HtmlPage PasswordForm(string message = "", int status = 200) => new("Choisis un nouveau mot de passe", $"""
        {message}<form method="post">
        <label for="password">Nouveau mot de passe, {Limits.MinPassword} caractères au moins</label>
        <input id="password" name="password" type="password" autocomplete="new-password" minlength="{Limits.MinPassword}" required autofocus>
        <button>Enregistrer</button>
        </form>
        """, status);

    private static HtmlPage DeadPasswordLink() => DeadLink("Tu peux en demander un autre avec « Mot de passe oublié » dans Tovin.");

    private static HtmlPage DeadLink(string advice) => new("Ce lien n’est plus valable", $"<p>{advice}</p>", 404);
}
