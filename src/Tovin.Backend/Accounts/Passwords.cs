using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Identity;
using Microsoft.Extensions.Options;

namespace Tovin.Backend;

/// <summary>Slow on purpose: never wait for it within a transaction.</summary>
static class Passwords
{
    private static readonly PasswordHasher<Account> Hasher = new(Options.Create(new PasswordHasherOptions { IterationCount = 210_000 }));

    /// <summary>Strangers can ask for as many as they like, and everybody else needs the processor too.</summary>
    private static readonly FairTurns FairTurns = new(2);

    public static Task<string> HashAsync(string password, HttpContext context) => password.Length >= Limits.MinPassword
        ? InTurnAsync(context, () => Hash(password))
        : throw new Failure(400, "weak_password", $"Le mot de passe doit avoir au moins {Limits.MinPassword} caractères.");

    /// <summary>Takes as long without a hash as with one, so that its time tells nobody which accounts exist.</summary>
    public static Task<bool> VerifyAsync(string? hash, string password, HttpContext context) => InTurnAsync(context, () =>
    {
        if (hash is not null)
            return Hasher.VerifyHashedPassword(null!, hash, password) != PasswordVerificationResult.Failed;
        Hash(password);
        return false;
    });

    public static string Hash(string password) => Hasher.HashPassword(null!, password);

    private static Task<T> InTurnAsync<T>(HttpContext context, Func<T> work) =>
        FairTurns.TakeAsync(context.Connection.Household(), work, context.RequestAborted);
}
