using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>For routes that look first and write then: two requests at the same moment take turns.</summary>
static class Transactions
{
    /// <summary>
    /// Runs each request that is no GET in one transaction and saves its changes at the end. A <see cref="Failure"/> leaves nothing behind.
    /// </summary>
    public static TBuilder InOneTransaction<TBuilder>(this TBuilder routes) where TBuilder : IEndpointConventionBuilder =>
        routes.AddEndpointFilter(async (call, next) =>
        {
            if (HttpMethods.IsGet(call.HttpContext.Request.Method))
                return await next(call);
            var db = call.HttpContext.RequestServices.GetRequiredService<Database>();
            await using var transaction = await db.Database.BeginTransactionAsync();
            var answer = await next(call);
            await db.SaveChangesAsync();
            await transaction.CommitAsync();
            return answer;
        });
}
