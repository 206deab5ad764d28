using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>A request with an <c>Idempotency-Key</c> while it runs.</summary>
sealed class RepeatableRequest(HttpContext context, int accountId, string key)
{
    private bool _isKept;

    public MemoryStream Body { get; } = new();

    /// <summary>Writes and keeps the answer inside the transaction that it tells of, so that both last or neither does.</summary>
    public async Task AnswerAsync(object? answer)
    {
        await (answer as IResult ?? Results.Json(answer)).ExecuteAsync(context);
        await KeepAsync();
    }

    /// <summary>Keeps the answer of a route that has saved in its own way.</summary>
    public async Task<KeptAnswer> EndAsync()
    {
        try
        {
            if (!_isKept)
                await KeepAsync();
        }
        catch (Exception e) // what was asked for is done all the same
        {
            Get<ILogger<Repeats>>().LogError(e, "The answer of {Route} could not be kept", context.GetEndpoint()?.DisplayName);
        }
        return new() { Status = context.Response.StatusCode, ContentType = context.Response.ContentType, Body = Body.ToArray() };
    }

    /// <summary>Past the model, in which there may be changes that the route did not mean to save.</summary>
    private async Task KeepAsync()
    {
        var (response, now) = (context.Response, Get<TimeProvider>().GetUtcNow().UtcDateTime);
        if (response.StatusCode is >= 200 and < 300)
        {
            await Get<Database>().Database.ExecuteSqlAsync($"""
                INSERT INTO KeptAnswers (AccountId, Key, At, Status, ContentType, Body)
                VALUES ({accountId}, {key}, {now}, {response.StatusCode}, {response.ContentType}, {Body.ToArray()})
                """);
        }
        _isKept = true;
    }

    private T Get<T>() where T : notnull => context.RequestServices.GetRequiredService<T>();
}
