/*
 * Gives requests under the same account and key one shared answer. The first to claim an entry in
 * the in-memory dictionary runs the route into a buffer, and requests that come meanwhile wait on
 * that entry's task. A null result tells them that nothing was kept, so they compete to run the
 * route themselves. The entries end with the process.
 */
using System.Collections.Concurrent;
using Microsoft.AspNetCore.Http;

namespace Tovin.Backend;

/// <summary>
/// A program whose answer was lost asks again under the same <c>Idempotency-Key</c>. It gets the answer of the first time,
/// and nothing is made twice.
/// </summary>
sealed class Repeats(TimeProvider time)
{
    private const int LongestKey = 64;
    private const int LargestAnswer = 64_000;
    private const int MostAnswers = 2_000;

    private static readonly TimeSpan Life = TimeSpan.FromMinutes(10);

    private readonly ConcurrentDictionary<(int AccountId, string Key), First> _firsts = [];

    public async Task AnswerAsync(HttpContext context, RequestDelegate next)
    {
        // Exactly one header value of at most 64 characters counts; a request without a caller or
        // with a longer key goes straight to the route.
        if (context.Features.Get<Caller>() is not { } caller || context.Request.Headers["Idempotency-Key"] is not [{ Length: <= LongestKey } key])
        {
            await next(context);
            return;
        }
        ForgetOld();
        var mine = new First(time.GetUtcNow());
        // GetOrAdd returns mine only if this request stored it. Otherwise the loop waits for the
        // other's answer, and on null tries again to claim the key.
        while (_firsts.GetOrAdd((caller.Id, key), mine) is var first && first != mine)
        {
            if (await first.Kept.Task.WaitAsync(context.RequestAborted) is { } kept)
            {
                await WriteAsync(context, kept);
                return;
            }
        }
        await WriteAsync(context, await RunAsync(context, next, (caller.Id, key), mine));
    }

    private static async Task WriteAsync(HttpContext context, Answer answer)
    {
        (context.Response.StatusCode, context.Response.ContentType) = (answer.Status, answer.Type);
        if (answer.Body.Length > 0)
            await context.Response.Body.WriteAsync(answer.Body);
    }

    /// <summary>Runs to its end even when the caller has gone. Only a success is kept: what has failed may be tried again.</summary>
    private async Task<Answer> RunAsync(HttpContext context, RequestDelegate next, (int, string) key, First mine)
    {
        var (wire, aborted) = (context.Response.Body, context.RequestAborted);
        using var body = new MemoryStream();
        Answer? kept = null;
        try
        {
            (context.Response.Body, context.RequestAborted) = (body, CancellationToken.None);
            await next(context);
            var answer = new Answer(context.Response.StatusCode, context.Response.ContentType, body.ToArray());
            // The count includes this request's own entry. A 201 with 64,000 bytes can be kept,
            // one with 64,001 cannot.
            kept = answer is { Status: >= 200 and < 300, Body.Length: <= LargestAnswer } && _firsts.Count <= MostAnswers ? answer : null;
            return answer;
        }
        finally
        {
            (context.Response.Body, context.RequestAborted) = (wire, aborted);
            // Removal must come before the result is set: a waiter woken by null would otherwise
            // find the same finished entry again and spin.
            if (kept == null)
                _firsts.TryRemove(key, out _);
            mine.Kept.SetResult(kept);
        }
    }

    /// <summary>
    /// TryRemove gets the whole pair, so an entry that has replaced the old one since the scan
    /// stays.
    /// </summary>
    private void ForgetOld()
    {
        var since = time.GetUtcNow() - Life;
        foreach (var old in _firsts.Where(first => first.Value.At < since))
            _firsts.TryRemove(old);
    }

    private sealed record Answer(int Status, string? Type, byte[] Body);

    private sealed class First(DateTimeOffset at)
    {
        public DateTimeOffset At => at;

        public TaskCompletionSource<Answer?> Kept { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
