using System.Collections.Concurrent;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>
/// A program whose answer was lost asks again under the same <c>Idempotency-Key</c>. It gets the answer of the first time,
/// and nothing is done twice. Only a success is kept: what has failed may be tried again.
/// </summary>
sealed class Repeats
{
    private const int LongestKey = 64;

    /// <summary>The requests at work. One that comes again meanwhile waits for the first.</summary>
    private readonly ConcurrentDictionary<(int AccountId, string Key), Task> _running = [];

    public async Task AnswerAsync(HttpContext context, RequestDelegate next)
    {
        if (context.Features.Get<Caller>() is not { } caller
            || context.Request.Headers["Idempotency-Key"] is not [{ Length: > 0 and <= LongestKey } key]
            || context.GetEndpoint()?.Metadata.GetMetadata<AnsweredAnew>() is not null)
        {
            await next(context);
            return;
        }
        var mine = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        while (_running.GetOrAdd((caller.Id, key), mine.Task) is var first && first != mine.Task)
            await first.WaitAsync(context.RequestAborted);
        KeptAnswer answer;
        try
        {
            answer = await FindAsync(context, caller, key) ?? await RunAsync(context, next, new RepeatableRequest(context, caller.Id, key));
        }
        finally
        {
            _running.TryRemove((caller.Id, key), out _);
            mine.SetResult();
        }
        (context.Response.StatusCode, context.Response.ContentType) = (answer.Status, answer.ContentType);
        if (answer.Body.Length > 0)
            await context.Response.Body.WriteAsync(answer.Body);
    }

    private static Task<KeptAnswer?> FindAsync(HttpContext context, Caller caller, string key) =>
        context.RequestServices.GetRequiredService<Database>().KeptAnswers.AsNoTracking().Of(caller)
            .FirstOrDefaultAsync(answer => answer.Key == key, context.RequestAborted);

    /// <summary>Runs to its end even when the caller has gone.</summary>
    private static async Task<KeptAnswer> RunAsync(HttpContext context, RequestDelegate next, RepeatableRequest request)
    {
        var (wire, aborted) = (context.Response.Body, context.RequestAborted);
        try
        {
            (context.Response.Body, context.RequestAborted) = (request.Body, CancellationToken.None);
            context.Features.Set(request);
            await next(context);
            return await request.EndAsync();
        }
        finally
        {
            (context.Response.Body, context.RequestAborted) = (wire, aborted);
        }
    }
}

/// <summary>Marks a route that makes nothing that lasts, or whose answer is a secret that must not stand in the database.</summary>
sealed class AnsweredAnew;
