using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The part of a list that was asked for. A route takes it as <c>[AsParameters] PageRequest page</c>.</summary>
readonly record struct PageRequest(int? Limit, int? Offset);

/// <summary>A part of a list; <c>Total</c> counts the whole list.</summary>
sealed record PageAnswer<T>(IReadOnlyList<T> Items, int Total);

static class Paging
{
    private const int MaxItems = 100;

    /// <summary>The query must be ordered down to a unique key, so that pages neither repeat nor skip a row.</summary>
    public static async Task<PageAnswer<TAnswer>> ToPageAsync<TRow, TAnswer>(
        this IOrderedQueryable<TRow> rows, PageRequest page, Func<TRow, TAnswer> describe)
    {
        var total = await rows.CountAsync();
        var items = await rows.Skip(Math.Max(page.Offset ?? 0, 0)).Take(Math.Clamp(page.Limit ?? MaxItems, 0, MaxItems)).ToListAsync();
        return new(items.ConvertAll(row => describe(row)), total);
    }
}
