namespace Tovin.Accounts;

/// <summary>The answer that opens a session. It is none without both tokens and a user.</summary>
public sealed class SignIn(Dictionary<string, object?> data)
{
    public static Func<object?, SignIn> Read { get; } = Answer.Object(data => new SignIn(data));

    public string token { get; } = data.NeedText("token");

    public string refreshToken { get; } = data.NeedText("refresh_token");

    public UserData user { get; } = UserData.Read(data.NeedObject("user"));

    public AuthResult result { get; } = new(
        true,
        accountRecovered: DicTools.GetValueBool(data, "account_recovered"),
        firstLogin: DicTools.GetValueBool(data, "first_login"),
        newAccount: DicTools.GetValueBool(data, "new_account"));
}

/// <summary>A fresh access token; without a refresh token the former one stays.</summary>
public sealed record Renewal(string token, string? refreshToken);
