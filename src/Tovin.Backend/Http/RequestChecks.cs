using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Keeps out requests that a foreign web page sends through the user's browser.</summary>
static class RequestChecks
{
    /// <summary>These mean this computer everywhere: nobody can turn them to another one, or own a page under them.</summary>
    private static readonly string[] LoopbackNames = ["localhost", "127.0.0.1", "[::1]"];

    /// <summary>A name that was turned to this computer shows in the header.</summary>
    public static Task CheckHostAsync(HttpContext context, RequestDelegate next)
    {
        var own = new Uri(context.RequestServices.GetRequiredService<BackendSettings>().Address);
        var asked = context.Request.Host;
        var isOwnName = asked.Host.Equals(own.Host, StringComparison.OrdinalIgnoreCase)
            || (own.IsLoopback && LoopbackNames.Contains(asked.Host, StringComparer.OrdinalIgnoreCase));
        return isOwnName && (asked.Port is { } port ? port == own.Port : own.IsDefaultPort) ? next(context) : throw Failure.Invalid();
    }

    /// <summary>Pages can send other kinds of bodies without asking the browser's leave first.</summary>
    public static Task CheckBodyAsync(HttpContext context, RequestDelegate next)
    {
        var request = context.Request;
        var hasBody = context.Features.Get<IHttpRequestBodyDetectionFeature>()?.CanHaveBody == true;
        var isForm = context.GetEndpoint()?.Metadata.GetMetadata<HtmlForm>() is not null;
        var isKnown = isForm ? request.HasFormContentType : !hasBody || request.HasJsonContentType() || IsMultipart(request.ContentType);
        return isKnown && IsUtf8(request)
            ? next(context)
            : throw new Failure(415, "invalid_request", "Ce type de contenu n’est pas accepté.");
    }

    private static bool IsUtf8(HttpRequest request) =>
        request.GetTypedHeaders().ContentType?.Charset.Value is not { } charset || charset.Equals("utf-8", StringComparison.OrdinalIgnoreCase);

    private static bool IsMultipart(string? contentType) =>
        contentType?.StartsWith("multipart/form-data;", StringComparison.OrdinalIgnoreCase) == true;
}

/// <summary>Marks the route of a page whose form comes back as the browser sends it.</summary>
sealed class HtmlForm;
