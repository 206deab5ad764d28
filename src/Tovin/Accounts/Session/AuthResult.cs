namespace Tovin.Accounts;

/// <summary>How a sign-in ended. A failed one has a code, and the server's sentence when there is one.</summary>
public readonly record struct AuthResult(
    bool ok, string? errorCode = null, string? errorMessage = null, bool accountRecovered = false, bool firstLogin = false, bool newAccount = false);
