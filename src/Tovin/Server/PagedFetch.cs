using System.Runtime.CompilerServices;

namespace Tovin.Server;

/// <summary>Reads lists that the server hands out in pages. The calls are made from a limit and an offset.</summary>
public static class PagedFetch
{
    private const int PageSize = 100;
    private const int MaxPages = 20;

    /// <summary>All records, in the order of the pages. The fetch has failed, and answers none, only when no record came before the failure.</summary>
    public static async Task<List<T>?> AllAsync<T>(Func<int, int, WebServiceBase<Paged<T>>> make, CancellationToken cancellation = default)
    {
        var list = new List<T>();
        await foreach (var page in ReadAsync(make, cancellation))
        {
            if (page == null)
                return list.Count > 0 ? list : null;
            list.AddRange(page);
        }
        return list;
    }

    /// <summary>The first record that matches; pages after it are not asked for.</summary>
    public static async Task<T?> FindAsync<T>(Func<int, int, WebServiceBase<Paged<T>>> make, Predicate<T> match, CancellationToken cancellation = default)
        where T : class
    {
        await foreach (var page in ReadAsync(make, cancellation))
        {
            if (page?.Find(match) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Page after page while they are as long as the first one; null for a page that failed, which is the last.</summary>
    private static async IAsyncEnumerable<List<T>?> ReadAsync<T>(
        Func<int, int, WebServiceBase<Paged<T>>> make, [EnumeratorCancellation] CancellationToken cancellation)
    {
        var offset = 0;
        int? firstLength = null;
        for (var number = 0; number < MaxPages; number++)
        {
            var page = (await make(PageSize, offset).ReadAsync(cancellation))?.items;
            yield return page;
            if (page is null or [] || page.Count < firstLength)
                yield break;
            firstLength ??= page.Count;
            offset += page.Count;
        }
    }
}
