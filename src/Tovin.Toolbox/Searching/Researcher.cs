namespace Tovin.Toolbox.Searching;

/// <summary>Filters items by the words of a search text. Results keep the order in which the items were added.</summary>
public class Researcher<T>(T[] targets) where T : ISearchable
{
    protected const char s_separator = ' ';

    public List<T> targets { get; } = [.. targets];

    public bool isCaseSensitive { get; set; }

    public void SetTargets(T[] targets)
    {
        Clear();
        AddTarget(targets);
    }

    public void AddTarget(T v) => targets.Add(v);

    public void AddTarget(T[] v) => targets.AddRange(v);

    public void RemoveTarget(T v) => targets.Remove(v);

    public void Clear() => targets.Clear();

    /// <summary>The targets that have every word in one of their tags.</summary>
    public T[] Search(string search)
    {
        ArgumentNullException.ThrowIfNull(search);
        var words = Words(search, isCaseSensitive);
        return words.Length == 0 ? [.. targets] : [.. targets.Where(target => words.All(FinderIn(target, isCaseSensitive)))];
    }

    /// <summary>Unlike in <see cref="Search"/>, one word is enough.</summary>
    public bool Match(T elem, string? search) => IsTagged(search, elem, isCaseSensitive);

    /// <inheritdoc cref="Match"/>
    public static bool IsTagged(string? search, ISearchable searchable, bool useCaseSensitive) =>
        string.IsNullOrEmpty(search) || Words(search, useCaseSensitive).Any(FinderIn(searchable, useCaseSensitive));

    /// <summary>The form in which words and tags are compared.</summary>
    protected static string Fold(string text, bool caseSensitive) => caseSensitive ? text : text.ToLowerInvariant();

    private static string[] Words(string search, bool caseSensitive) =>
        Fold(search, caseSensitive).Split(s_separator, StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Tells of a word whether a tag contains it. The item is asked for its tags only once.</summary>
    private static Func<string, bool> FinderIn(ISearchable searchable, bool caseSensitive)
    {
        var tags = searchable.GetSearchableTags().OfType<string>().Select(tag => Fold(tag, caseSensitive)).ToArray();
        return word => tags.Any(tag => tag.Contains(word));
    }
}
