using System.Net;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>What a page says about itself; empty texts for what it does not say.</summary>
sealed record LinkPreview(string Title = "", string Description = "", string ImageUrl = "");

/// <summary>Reads title, description and picture from the beginning of a web page. Nothing in the page is run.</summary>
sealed partial class LinkPreviews(OutsideAddresses outside)
{
    private const int MaxBytes = 1_000_000;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(8);

    /// <summary>The address, if it is a whole one with http or https.</summary>
    public static Uri? WebAddress(string? text) =>
        text?.Length <= Limits.Url && Uri.TryCreate(text, UriKind.Absolute, out var address) && address.Scheme is "http" or "https" ? address : null;

    /// <summary>Every failure looks the same, so that nobody learns from it what stands in the server's network.</summary>
    public async Task<LinkPreview> FetchAsync(string link, CancellationToken cancellationToken)
    {
        if (WebAddress(link) is not { } address)
            return new();
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken);
        patience.CancelAfter(Patience);
        try
        {
            var preview = Read(await outside.ReadPageAsync(address, MaxBytes, patience.Token));

            // The user's computer fetches the picture, and a page must not send it into its own network either.
            return WebAddress(preview.ImageUrl) is { } picture && await outside.IsOpenAsync(picture, patience.Token)
                ? preview
                : preview with { ImageUrl = "" };
        }
        catch (Exception e) when (e is HttpRequestException or IOException or OperationCanceledException
            or UriFormatException or InvalidDataException or InvalidOperationException) // the last two: a damaged compression
        {
            return new();
        }
    }

    public static LinkPreview Read(OutsideText page)
    {
        var said = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (Match tag in Tags().Matches(page.Text))
        {
            var (key, value) = tag.Groups["title"] is { Success: true } title ? ("<title>", title.Value) : ReadMeta(tag.Groups["meta"].Value);
            if (key != "" && Spaces().Replace(WebUtility.HtmlDecode(value), " ").Trim() is { Length: > 0 } text)
                said.TryAdd(key, text);
        }
        return new(
            (said.GetValueOrDefault("og:title") ?? said.GetValueOrDefault("<title>", "")).Cut(Limits.Name),
            (said.GetValueOrDefault("og:description") ?? said.GetValueOrDefault("description", "")).Cut(Limits.Notes),
            said.TryGetValue("og:image", out var image) && Uri.TryCreate(page.Address, image, out var picture) ? picture.AbsoluteUri : "");
    }

    private static (string Key, string Value) ReadMeta(string attributes)
    {
        var values = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (Match attribute in Attributes().Matches(attributes))
            values.TryAdd(attribute.Groups["name"].Value, attribute.Groups["value"].Value);
        return (values.GetValueOrDefault("property") ?? values.GetValueOrDefault("name", ""), values.GetValueOrDefault("content", ""));
    }

    /// <summary>Comments and scripts match too, to be passed over. No branch gives up after a long way, so no page can make this slow.</summary>
    [GeneratedRegex(
        """<!--.*?(-->|\z)|<script\b.*?(</script|\z)|<title\b[^<>]*>(?<title>[^<]*)|<meta\s(?<meta>(?>"[^"]*"?|'[^']*'?|[^"'>]+)*)""",
        RegexOptions.IgnoreCase | RegexOptions.Singleline | RegexOptions.ExplicitCapture)]
    private static partial Regex Tags();

    [GeneratedRegex("""(?<name>[^\s=]+)(\s*=\s*("(?<value>[^"]*)"?|'(?<value>[^']*)'?|(?<value>\S*)))?""", RegexOptions.ExplicitCapture)]
    private static partial Regex Attributes();

    [GeneratedRegex(@"[\s\p{Cc}]+")]
    private static partial Regex Spaces();
}
