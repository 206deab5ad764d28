using Microsoft.AspNetCore.Identity;
using Microsoft.Extensions.Options;

namespace Tovin.Backend;

static class Passwords
{
    private static readonly PasswordHasher<Account> Hasher = new(Options.Create(new PasswordHasherOptions { IterationCount = 210_000 }));

    /// <summary>Slow on purpose: call it outside transactions.</summary>
    public static string Hash(string password) => password.Length >= Limits.MinPassword
        ? Hasher.HashPassword(null!, password)
        : throw new Failure(400, "weak_password", $"Le mot de passe doit avoir au moins {Limits.MinPassword} caractères.");

    /// <summary>Takes as long without a hash as with one, so that its time tells nobody which accounts exist.</summary>
    public static bool Verify(string? hash, string password)
    {
        if (hash is not null)
            return Hasher.VerifyHashedPassword(null!, hash, password) != PasswordVerificationResult.Failed;
        Hasher.HashPassword(null!, password);
        return false;
    }
}
