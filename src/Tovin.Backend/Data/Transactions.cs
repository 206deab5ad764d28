using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>The way in which routes write: no route commits by itself, so none can forget it.</summary>
static class Transactions
{
    /// <summary>
    /// Runs each request that is no GET in one transaction and saves its changes at the end. Two requests at the same moment take
    /// turns. A <see cref="Failure"/> leaves nothing behind.
    /// </summary>
    /// <param name="beginsLater">For a route with something slow to do first, such as storing a file: it begins the transaction itself.</param>
    public static TBuilder InOneTransaction<TBuilder>(this TBuilder routes, bool beginsLater = false) where TBuilder : IEndpointConventionBuilder =>
        routes.AddEndpointFilter((call, next) => IsNothingWritten(call.HttpContext) ? next(call) : RunAsync(call, next, beginsLater));

    /// <summary>A request that could not be read comes by here too, although its route will not run.</summary>
    private static bool IsNothingWritten(HttpContext context) =>
        HttpMethods.IsGet(context.Request.Method) || context.Response.StatusCode == StatusCodes.Status400BadRequest;

    private static async ValueTask<object?> RunAsync(EndpointFilterInvocationContext call, EndpointFilterDelegate next, bool beginsLater)
    {
        var services = call.HttpContext.RequestServices;
        var db = services.GetRequiredService<Database>();
        if (!beginsLater)
            await db.BeginInTurnAsync();
        try
        {
            var answer = await next(call);
            await db.SaveChangesAsync();
            if (call.HttpContext.Features.Get<RepeatableRequest>() is { } request)
            {
                await request.AnswerAsync(answer);
                answer = Results.Empty;
            }
            await db.Database.CommitTransactionAsync();
            await services.GetRequiredService<AfterCommit>().RunAsync();
            return answer;
        }
        catch (Failure failure) when (failure.SavesChanges)
        {
            await db.SaveChangesAsync();
            await db.Database.CommitTransactionAsync();
            throw;
        }
        finally
        {
            if (db.Database.CurrentTransaction is { } unfinished)
                await unfinished.DisposeAsync();
        }
    }
}
