namespace Tovin.Documents;

/// <summary>Reads, completes and shortens the addresses of documents.</summary>
public static class DocumentAddress
{
    private const int LongestShortPath = 12;

    public static bool HasWebScheme(string text) =>
        text.StartsWith("https://", StringComparison.OrdinalIgnoreCase) || text.StartsWith("http://", StringComparison.OrdinalIgnoreCase);

    /// <summary>What was typed, as the address to try first. None for nothing.</summary>
    public static string? NormalizeUrlInput(string? raw) => raw?.Trim() switch
    {
        null or "" => null,
        var text => HasWebScheme(text) ? text : "https://" + text.TrimStart('/'),
    };

    /// <summary>Whether what was typed names a web page. "https://" before an e-mail address or another scheme does not make one.</summary>
    public static bool IsWebPage(string typed)
    {
        var text = typed.Trim();
        if (!WebLink.TryRead(NormalizeUrlInput(text), false, out var address))
            return false;
        var host = text.TrimStart('/').Split('/')[0];
        return HasWebScheme(text) || address.UserInfo == "" && !host.EndsWith(':');
    }

    /// <summary>The web page to open; none for anything else.</summary>
    /// <param name="external">Without a scheme it is a host's name, not a path on the program's server.</param>
    public static string? WebUrl(string? url, bool external)
    {
        if (string.IsNullOrWhiteSpace(url))
            return null;
        var text = url.Trim();
        if (!text.Contains("://"))
            text = external ? "https://" + text : Combine(WebServiceBase.URL_BASE, text);
        return WebLink.TryRead(text, false, out var address) ? address.AbsoluteUri : null;
    }

    /// <summary>A web address as its host and the beginning of its path; any other text as it is.</summary>
    public static string? ShortLink(string? text)
    {
        if (text == null || text.Trim().Contains(' ') || !WebLink.TryRead(text, false, out var address))
            return text;
        var host = address.Host.StartsWith("www.", StringComparison.Ordinal) ? address.Host[4..] : address.Host;
        var path = address.GetComponents(UriComponents.Path, UriFormat.SafeUnescaped).Trim('/');
        return path == "" ? host : $"{host}/{(path.Length > LongestShortPath ? path[..LongestShortPath] + "…" : path)}";
    }

    /// <summary>The address of a page's picture, made whole as a browser would.</summary>
    public static string? ResolveOgImageUrl(string? image, string? pageUrl) =>
        string.IsNullOrEmpty(image) ? null : HasWebScheme(image) ? image : Combine(pageUrl, image) ?? image;

    /// <summary>A stored preview's picture, from the root of its page's host.</summary>
    public static string? ResolveAgainstExternal(string? relative, string? contextUrl)
    {
        if (string.IsNullOrEmpty(relative) || !WebLink.TryRead(contextUrl, false, out var page))
            return null;
        return relative is ['/', '/', ..] ? $"{page.Scheme}:{relative}" : $"{page.Scheme}://{page.Host}/{relative.TrimStart('/')}";
    }

    public static bool IsPdfUrl(string? url) => EndsWith(url, ".pdf");

    public static bool IsImageUrl(string? url) => EndsWith(url, ".jpg", ".jpeg", ".png", ".webp", ".gif", ".bmp");

    public static bool IsDecodableImageUrl(string? url) => !string.IsNullOrEmpty(url) && !EndsWith(url, ".ico", ".svg");

    public static bool IsImageMime(string? mime, string? url) =>
        string.IsNullOrEmpty(mime) ? IsImageUrl(url) : mime.StartsWith("image/", StringComparison.Ordinal);

    private static bool EndsWith(string? url, params string[] endings) =>
        url != null && endings.Any(ending => url.Split('?')[0].EndsWith(ending, StringComparison.OrdinalIgnoreCase));

    private static string? Combine(string? page, string relative) =>
        WebLink.TryRead(page, false, out var start) && Uri.TryCreate(start, relative, out var whole) ? whole.AbsoluteUri : null;
}
