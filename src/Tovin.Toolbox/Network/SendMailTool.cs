using Tovin.Toolbox.Global;

namespace Tovin.Toolbox.Network;

/// <summary>Opens a draft in the user's mail program.</summary>
public static class SendMailTool
{
    // Systems refuse longer addresses.
    private const int MaxLength = 32700;

    /// <returns>False when the recipient is no address or nothing opens the draft.</returns>
    public static Task<bool> SendEmail(string email, string subject, string body) =>
        GetDraftAddress(email, subject, body) is { } draft && MainWindow.current is { } window
            ? window.Launcher.LaunchUriAsync(draft)
            : Task.FromResult(false);

    /// <summary>Escapes a text for an address, a space as "%20".</summary>
    public static string MyEscapeURL(string url) => Uri.EscapeDataString(url);

    /// <summary>The recipient is escaped too: it must not be able to bring others along.</summary>
    internal static Uri? GetDraftAddress(string email, string subject, string body)
    {
        var at = email.LastIndexOf('@');
        var recipient = at < 0 ? MyEscapeURL(email) : $"{MyEscapeURL(email[..at])}@{MyEscapeURL(email[(at + 1)..])}";
        var address = $"mailto:{recipient}?subject={MyEscapeURL(subject)}&body={MyEscapeURL(body)}";
        return Uri.TryCreate(address.Length > MaxLength ? address[..MaxLength] + "..." : address, UriKind.Absolute, out var uri) ? uri : null;
    }
}
