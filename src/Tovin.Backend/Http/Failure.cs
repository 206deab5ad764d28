using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>Ends a request with an error body. The message is one short French sentence for the user.</summary>
sealed class Failure(int status, string code, string message) : Exception(message)
{
    public int Status => status;

    public string Code => code;

    /// <summary>The request has found out something that stays true, so what it has changed is saved all the same.</summary>
    public bool SavesChanges { get; init; }

    public static Failure Invalid(string message = "La demande n’est pas valable.") => new(400, "invalid_request", message);

    public static Failure Unauthorized() => new(401, "unauthorized", "Connecte-toi pour continuer.");

    public static Failure Forbidden(string message = "Tu n’as pas le droit de faire cela.") => new(403, "forbidden", message);

    public static Failure NotFound(string message = "Cet élément n’existe pas ou plus.") => new(404, "not_found", message);

    public static Failure Conflict(string message) => new(409, "conflict", message);

    public static Failure TooLarge() => new(413, "too_large", "L’envoi est trop volumineux.");

    public static Failure TooMany() => new(429, "too_many", "Trop d’essais. Réessaie un peu plus tard.");

    public static Failure Unavailable(string message = "Le service est indisponible pour le moment.") => new(503, "unavailable", message);

    public static Failure NotStored() => Unavailable("Le serveur ne peut pas lire ou enregistrer ses données.");

    /// <summary>The body for a status that the framework chose by itself.</summary>
    public static Failure Of(int status) => status switch
    {
        401 => Unauthorized(),
        403 => Forbidden(),
        404 => NotFound(),
        413 => TooLarge(),
        429 => TooMany(),
        >= 500 => new Failure(status, "unavailable", "Une erreur est survenue. Réessaie un peu plus tard."),
        _ => new Failure(status, "invalid_request", "La demande n’est pas valable."),
    };
}

/// <summary>Gives every failed request its error body.</summary>
static class Failures
{
    public static async Task AnswerAsync(HttpContext context, RequestDelegate next)
    {
        try
        {
            await next(context);
            if (context.Response is { StatusCode: >= 400, HasStarted: false })
                await WriteAsync(context, Failure.Of(context.Response.StatusCode));
        }
        catch (Exception) when (context.RequestAborted.IsCancellationRequested)
        {
        }
        catch (Exception e) when (!context.Response.HasStarted)
        {
            await WriteAsync(context, Explain(context, e));
        }
    }

    private static Failure Explain(HttpContext context, Exception exception)
    {
        if (exception is Failure failure)
            return failure;
        if (exception is DbUpdateConcurrencyException)
            return Failure.NotFound(); // another request has deleted the row since this one read it
        if (exception is DbUpdateException { InnerException: Failure busy })
            return busy;
        if (exception is BadHttpRequestException bad)
            return Failure.Of(bad.StatusCode);
        // The name of the route, not the address: addresses can hold secrets.
        context.RequestServices.GetRequiredService<ILogger<Failure>>().LogError(exception, "{Route} failed", context.GetEndpoint()?.DisplayName);
        return StorageException.FaultOf(exception) is null ? Failure.Of(500) : Failure.NotStored();
    }

    private static Task WriteAsync(HttpContext context, Failure failure)
    {
        context.Response.Clear();
        context.Response.StatusCode = failure.Status;
        return context.Response.WriteAsJsonAsync(new ErrorAnswer(failure.Code, failure.Message));
    }

    private sealed record ErrorAnswer(string Error, string Message);
}
