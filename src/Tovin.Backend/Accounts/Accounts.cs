using System.Net.Mail;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>What several routes do with accounts: find, create, sign in, describe.</summary>
sealed class Accounts(Database db, Sessions sessions, Notifier notifier, RateLimits limits, TimeProvider time)
{
    /// <summary>Accounts deleted lately included: they may come back.</summary>
    public Task<Account?> FindAsync(string identifier)
    {
        var key = Account.Key(identifier);
        return db.Accounts.IgnoreQueryFilters()
            .Where(account => account.Email == key || account.PseudoKey == key)
            .OrderByDescending(account => account.Email == key)
            .FirstOrDefaultAsync();
    }

    /// <summary>
    /// Stores a new account with everything that each account has from its first day. Call it within a transaction, so that
    /// nobody takes the pseudo or the address in between.
    /// </summary>
    public async Task CreateAsync(Account account, string pseudo)
    {
        account.Email = CheckEmail(account.Email);
        account.CreatedAt = time.GetUtcNow().UtcDateTime;
        if (await db.Accounts.IgnoreQueryFilters().AnyAsync(other => other.Email == account.Email))
            throw EmailTaken();
        await SetPseudoAsync(account, pseudo);
        db.Accounts.Add(account);
        await db.SaveChangesAsync();
    }

    public static Failure EmailTaken() => new(409, "email_taken", "Cette adresse e-mail a déjà un compte.");

    /// <summary>A mail address in the form in which it is kept.</summary>
    public static string CheckEmail(string typed) => MailAddress.TryCreate(Account.Key(typed), out var mail) && mail.DisplayName == ""
        ? mail.Address.AtMost(Limits.Name)
        : throw Failure.Invalid("Cette adresse e-mail n’est pas valable.");

    /// <summary>For people who were not asked for a pseudo: their first name or the beginning of their address.</summary>
    public async Task CreateWithFreePseudoAsync(Account account)
    {
        var wish = account.FirstName.Trim() is { Length: > 0 } name ? name : account.Email.Split('@')[0];
        var pseudo = wish;
        for (var number = 2; await IsPseudoTakenAsync(account, pseudo); number++)
            pseudo = wish + number;
        await CreateAsync(account, pseudo);
    }

    public async Task SetPseudoAsync(Account account, string pseudo)
    {
        pseudo = pseudo.Trim().AtMost(Limits.Name);
        if (pseudo == "")
            throw Failure.Invalid("Il faut un pseudo.");
        if (await IsPseudoTakenAsync(account, pseudo))
            throw new Failure(409, "pseudo_taken", "Ce pseudo est déjà pris.");
        account.Pseudo = pseudo;
    }

    /// <summary>
    /// Begins a transaction in which this password opens the account, or answers false. Without an account it takes as long and meets the
    /// same limit, so that nobody learns which ones exist.
    /// </summary>
    /// <param name="name">Under which the tries are counted.</param>
    public async Task<bool> BeginWithPasswordAsync(Account? account, string name, string password, HttpContext context)
    {
        if (!limits.TryTake(RateLimit.Passwords, name))
            throw Failure.TooMany();
        var hash = account?.PasswordHash;
        if (!await Passwords.VerifyAsync(hash, password, context) || account is null)
            return false;
        limits.Forget(RateLimit.Passwords, name);
        await db.BeginInTurnAsync();
        await db.Entry(account).ReloadAsync();
        return db.Entry(account).State != EntityState.Detached && account.PasswordHash == hash; // neither erased nor changed meanwhile
    }

    /// <summary>Call it within a transaction, so that a deleted account is either taken back or erased.</summary>
    public async Task<SignInAnswer> SignInAsync(Account account, bool isNew = false)
    {
        if (account.DeletedAt < time.GetUtcNow().UtcDateTime - AccountsFeature.DeletedLife)
            throw SignInRoutes.WrongPassword(); // it is gone, although its rows may still be there
        var (isFirst, isBack) = (account.FirstSignInAt is null, account.DeletedAt is not null);
        account.FirstSignInAt ??= time.GetUtcNow().UtcDateTime;
        account.DeletedAt = null;
        if (isBack)
            await notifier.ForgetAsync(account); // that others have lost this person is no longer true
        var tokens = await sessions.OpenAsync(account);
        return tokens with { User = await DescribeAsync(account), AccountRecovered = isBack, FirstLogin = isFirst, NewAccount = isNew };
    }

    public async Task<UserAnswer> DescribeAsync(Account account) => UserAnswer.Of(
        account,
        account.EstablishmentId is { } id ? await db.Establishments.Include(place => place.Campuses).FirstAsync(place => place.Id == id) : null);

    private Task<bool> IsPseudoTakenAsync(Account account, string pseudo)
    {
        var key = Account.Key(pseudo);
        return db.Accounts.IgnoreQueryFilters().AnyAsync(other => other.PseudoKey == key && other.Id != account.Id);
    }
}
