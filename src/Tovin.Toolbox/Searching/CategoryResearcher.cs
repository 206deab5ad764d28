namespace Tovin.Toolbox.Searching;

/// <summary>A researcher that narrows its result further, category by category.</summary>
public class CategoryResearcher<T>() : Researcher<T>([]) where T : ICategorySearchable
{
    public T[] SearchCategory(string tagSearch, CategorySearch[] categorySearchs)
    {
        ArgumentNullException.ThrowIfNull(categorySearchs);
        return categorySearchs.Aggregate(Search(tagSearch), Narrow);
    }

    private T[] Narrow(T[] items, CategorySearch filter)
    {
        if (string.IsNullOrEmpty(filter.search))
            return items;

        var search = Fold(filter.search, isCaseSensitive);
        var words = search.Split(s_separator);
        return Array.FindAll(items, item =>
        {
            var tags = Array.ConvertAll(item.GetCategoriesTags(filter.category), tag => Fold(tag, isCaseSensitive));
            return filter.bPerfectlyEqual ? tags.Contains(search) : words.All(word => tags.Any(tag => tag.Contains(word)));
        });
    }

    /// <summary>What to look for in one category.</summary>
    public sealed class CategorySearch(string category, string? search, bool perfectlyEqual)
    {
        public string category { get; } = category;

        public string? search { get; } = search;

        /// <summary>A tag must be the whole search text, not just contain its words.</summary>
        public bool bPerfectlyEqual { get; } = perfectlyEqual;
    }
}
