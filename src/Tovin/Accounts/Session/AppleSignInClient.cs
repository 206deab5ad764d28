using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Tovin.Accounts;

/// <summary>How the sign-in at Apple ended.</summary>
public readonly record struct AppleSignInResult(
    bool ok, string? idToken = null, string? nonceRaw = null, string? authorizationCode = null, string? name = null, string? email = null, string? errorCode = null)
{
    public static AppleSignInResult Error(string code) => new(false, errorCode: code);
}

/// <summary>Apple lets only programs from its own store sign in, so that this build always says no and shows no button.</summary>
public sealed class AppleSignInClient
{
    public bool IsAvailable => false;

    /// <summary>A text that nobody can guess, made of letters that may stand in an address.</summary>
    public static string GenerateNonce() => Base64Url.EncodeToString(RandomNumberGenerator.GetBytes(32));

    public static string Sha256Hex(string input) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(input)));

    public Task<AppleSignInResult> SignInAsync() => Task.FromResult(AppleSignInResult.Error("plugin_not_installed"));
}
