using System.Net;
using Microsoft.AspNetCore.Http;

namespace Tovin.Backend;

/// <summary>A plain French page for the system browser. The content is HTML: encode what others wrote with <see cref="Text"/>.</summary>
sealed class HtmlPage(string title, string content, int status = 200) : IResult
{
    private const string Style = """
        body { font: 1.125rem/1.6 system-ui, sans-serif; max-width: 34rem; margin: 12vh auto; padding: 0 1.5rem }
        input, button { font: inherit; padding: .6rem .9rem; margin: .4rem 0 1rem; display: block; width: 100%; box-sizing: border-box }
        :root { color-scheme: light dark }
        """;

    public static string Text(string text) => WebUtility.HtmlEncode(text);

    public Task ExecuteAsync(HttpContext context)
    {
        var response = context.Response;
        response.StatusCode = status;
        response.ContentType = "text/html; charset=utf-8";
        // The address can hold a secret that works once: neither kept nor handed to another site.
        response.Headers.CacheControl = "no-store";
        response.Headers["Referrer-Policy"] = "no-referrer";
        response.Headers.ContentSecurityPolicy =
            "default-src 'none'; media-src 'self'; style-src 'unsafe-inline'; form-action 'self'; frame-ancestors 'none'";
        return response.WriteAsync($"""
            <!DOCTYPE html>
            <html lang="fr">
            <head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>{Text(title)} – Tovin</title><style>{Style}</style></head>
            <body><main><h1>{Text(title)}</h1>{content}</main></body>
            </html>
            """);
    }
}
