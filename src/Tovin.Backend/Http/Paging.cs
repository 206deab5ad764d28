using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The part of a list that was asked for. A route takes it as <c>[AsParameters] PageRequest page</c>.</summary>
readonly record struct PageRequest(int? Limit, int? Offset);

/// <summary>A part of a list; <c>Total</c> counts the whole list.</summary>
sealed record PageAnswer<T>(IReadOnlyList<T> Items, int Total);

/// <summary>A list that is not paged.</summary>
sealed record ListAnswer<T>(IReadOnlyList<T> Items);

static class Paging
{
    public const int MaxItems = 100;

    /// <summary>The query must be ordered down to a unique key, so that pages neither repeat nor skip a row.</summary>
    public static async Task<PageAnswer<TAnswer>> ToPageAsync<TRow, TAnswer>(
        this IOrderedQueryable<TRow> rows, PageRequest page, Func<TRow, TAnswer> describe)
    {
        var total = await rows.CountAsync();
        var items = await rows.Skip(First(page)).Take(Length(page)).ToListAsync();
        return new(items.ConvertAll(row => describe(row)), total);
    }

    /// <summary>For lists in an order that the database does not know.</summary>
    public static PageAnswer<TAnswer> ToPage<TRow, TAnswer>(this IOrderedEnumerable<TRow> rows, PageRequest page, Func<TRow, TAnswer> describe)
    {
        var all = rows.ToList();
        return new([.. all.Skip(First(page)).Take(Length(page)).Select(describe)], all.Count);
    }

    private static int First(PageRequest page) => Math.Max(page.Offset ?? 0, 0);

    private static int Length(PageRequest page) => Math.Clamp(page.Limit ?? MaxItems, 0, MaxItems);
}
