/*
 * Answers the requests that give a client tokens, renew them or take them back. Password,
 * identity-token and demo sign-ins each settle on one account and hand it to Accounts.SignInAsync,
 * while refresh and logout go straight to Sessions with the refresh token. The password and Google
 * routes are mapped with beginsLater, and GoogleAsync starts its turn in the database only after
 * the token has been read. Refusals are thrown as Failure, so a handler that returns has
 * succeeded.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Opens, renews and ends sessions.</summary>
static class SignInRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/login", LoginAsync).InOneTransaction(beginsLater: true);
        routes.MapPost("/auth/google", GoogleAsync).InOneTransaction(beginsLater: true);
        routes.MapPost("/auth/apple", Apple);
        // Needs no transaction of its own: RenewAsync writes the time of use and the new access
        // token in a single SaveChangesAsync, which is atomic.
        routes.MapPost("/auth/refresh", RefreshAsync);
        // EndAsync closes the sockets only after a commit, so it has to run within a transaction.
        routes.MapPost("/auth/logout", LogoutAsync).InOneTransaction();
        routes.MapGet("/auth/erased/{id:int}", IsErasedAsync);
        routes.MapPost("/api/demo/session", DemoAsync).InOneTransaction().WithMetadata(new AnsweredAnew());
    }

    internal sealed record LoginRequest(string Identifier, string Password);

    internal sealed record IdTokenRequest(string IdToken);

    /// <summary>
    /// Body of both refresh and logout, as the refresh token alone names the session.
    /// </summary>
    internal sealed record RefreshRequest(string RefreshToken);

    internal sealed record ErasedAnswer(bool Erased);

    /// <summary>
    /// An unknown identifier, a sample account asked for from another computer and a wrong password
    /// all end in the same 401, so the answer does not tell which accounts exist.
    /// </summary>
    private static async Task<SignInAnswer> LoginAsync(LoginRequest request, HttpContext context, Accounts accounts, BackendSettings settings)
    {
        // A sample account counts as not found unless the connection comes from the same computer.
        var account = await accounts.FindAsync(request.Identifier) is { } found && (!found.IsSample || context.Connection.IsSameComputer(settings))
            ? found
            : null;
        // Without an account, the attempt goes by the hash of the normalised identifier, so the
        // text that was typed is not passed on as a name.
        var name = account?.Email ?? Secret.Hash(Account.Key(request.Identifier));
        // The password step stands first in the condition so that it runs for a missing account
        // too; the null check then refuses whatever it returned.
        if (!await accounts.BeginWithPasswordAsync(account, name, request.Password, context) || account is null)
            throw WrongPassword();
        // Comes after the password, so only someone who knows it learns that the address is
        // unconfirmed.
        if (settings.ConfirmMailAddress && !account.EmailConfirmed)
            throw new Failure(403, "email_not_verified", "Confirme d’abord ton adresse e-mail.");
        return await accounts.SignInAsync(account);
    }

    public static Failure WrongPassword() => new(401, "invalid_credentials", "L’identifiant ou le mot de passe n’est pas le bon.");

    /// <summary>
    /// Finds the account by Google id, then by e-mail address, and creates one if both fail.
    /// </summary>
    private static async Task<SignInAnswer> GoogleAsync(IdTokenRequest request, GoogleTokens google, Accounts accounts, Sessions sessions, Database db)
    {
        // Read before the turn in the database begins, so that a slow or refused token holds up
        // nobody else.
        var person = await google.ReadAsync(request.IdToken);
        await db.BeginInTurnAsync();
        // The id goes first because the address at Google may have changed since. Query filters
        // are off, so accounts they would hide are found as well instead of being created twice.
        var known = await db.Accounts.IgnoreQueryFilters().FirstOrDefaultAsync(account => account.GoogleId == person.Id)
            ?? await db.Accounts.IgnoreQueryFilters().FirstOrDefaultAsync(account => account.Email == person.Email);
        var account = known
            ?? new Account { Email = person.Email, EmailConfirmed = true, GoogleId = person.Id, FirstName = person.FirstName, LastName = person.LastName };
        // An account found by its id needs neither branch. Linking may delete all sessions of the
        // account, so it must precede SignInAsync: a session opened earlier would go with them.
        if (known is null)
            await accounts.CreateWithFreePseudoAsync(account);
        else if (account.GoogleId != person.Id)
            await LinkAsync(account, person, sessions);
        return await accounts.SignInAsync(account, isNew: known is null);
    }

    /// <summary>
    /// Ties an account found by its address to the Google id. If the address was already confirmed,
    /// password and sessions stay as they are.
    /// </summary>
    private static async Task LinkAsync(Account account, GooglePerson person, Sessions sessions)
    {
        account.GoogleId = person.Id;
        if (account.EmailConfirmed)
            return;
        // Whoever registered the address never proved to own it: their password must not open this account.
        account.PasswordHash = null;
        account.EmailConfirmed = true;
        await sessions.EndAllAsync(account);
    }

    /// <summary>
    /// Refuses each call with the failure that GoogleTokens.Disabled builds; the return type only
    /// gives the handler a signature.
    /// </summary>
    private static NoContent Apple() => throw GoogleTokens.Disabled();

    private static Task<SignInAnswer> RefreshAsync(RefreshRequest request, Sessions sessions) => sessions.RenewAsync(request.RefreshToken);

    /// <summary>
    /// EndAsync does nothing for an unknown or already ended token, so logging out twice gets 204
    /// both times.
    /// </summary>
    private static async Task<NoContent> LogoutAsync(RefreshRequest request, Sessions sessions)
    {
        await sessions.EndAsync(request.RefreshToken);
        return TypedResults.NoContent();
    }

    /// <summary>
    /// The answer signs in the demo account, not the caller, whose role only decides whether this
    /// is allowed.
    /// </summary>
    private static async Task<SignInAnswer> DemoAsync(Caller caller, Accounts accounts, Database db)
    {
        if (!caller.Account.IsAdmin && !caller.Account.IsDeveloper)
            throw Failure.Forbidden("Le compte de démonstration est réservé à l’équipe.");
        var demo = await db.Accounts.FirstOrDefaultAsync(account => account.IsDemo) ?? throw Failure.NotFound("Il n’y a pas de compte de démonstration.");
        return await accounts.SignInAsync(demo);
    }

    /// <summary>For the computer on which an account was deleted, which has no token any more. It tells no more than that a number is in use.</summary>
    private static async Task<ErasedAnswer> IsErasedAsync(int id, Database db, TimeProvider time)
    {
        var limit = time.GetUtcNow().UtcDateTime - AccountsFeature.DeletedLife;
        // True when no account has the id, or when it was deleted longer ago than DeletedLife. One
        // deleted exactly DeletedLife ago still gives false. Query filters are off because they
        // could hide the very accounts that are asked about.
        return new(!await db.Accounts.IgnoreQueryFilters().AnyAsync(account => account.Id == id && (account.DeletedAt == null || account.DeletedAt >= limit)));
    }
}
