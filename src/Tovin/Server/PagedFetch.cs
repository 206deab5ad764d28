using System.Runtime.CompilerServices;

namespace Tovin.Server;

/// <summary>Reads lists that the server hands out in pages.</summary>
public static class PagedFetch
{
    private const int PageSize = 100;
    private const int MaxPages = 20;

    /// <summary>All records, in the order of the pages. The fetch has failed only when no record came before the failure.</summary>
    public static async Task<(List<T> List, bool Failed)> AllAsync<T>(
        Func<int, int, WebServiceBase> make, Func<Dictionary<string, object?>, IEnumerable<T>> parse, CancellationToken cancellation = default)
    {
        var list = new List<T>();
        await foreach (var page in ReadAsync(make, parse, cancellation))
        {
            if (page == null)
                return (list, list.Count == 0);
            list.AddRange(page);
        }
        return (list, false);
    }

    /// <summary>The first record that matches; pages after it are not asked for.</summary>
    public static async Task<T?> FindAsync<T>(
        Func<int, int, WebServiceBase> make, Func<Dictionary<string, object?>, IEnumerable<T>> parse, Predicate<T> match, CancellationToken cancellation = default)
        where T : class
    {
        await foreach (var page in ReadAsync(make, parse, cancellation))
        {
            if (page?.Find(match) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Page after page while they are as long as the first one; null for a page that failed, which is the last.</summary>
    private static async IAsyncEnumerable<List<T>?> ReadAsync<T>(
        Func<int, int, WebServiceBase> make, Func<Dictionary<string, object?>, IEnumerable<T>> parse,
        [EnumeratorCancellation] CancellationToken cancellation)
    {
        var offset = 0;
        int? firstLength = null;
        for (var number = 0; number < MaxPages; number++)
        {
            var call = make(PageSize, offset);
            await call.RunAsync(cancellation);
            List<T>? page = null;
            call.Read(data => page = [.. parse(data)]);
            yield return page;
            if (page is null or [] || page.Count < firstLength)
                yield break;
            firstLength ??= page.Count;
            offset += page.Count;
        }
    }
}
