/*
 * Checks word search over tags and its narrowing by category. Three small items are searched, and
 * the names of those found are joined, so a result such as "AB" also fixes their order. Search and
 * Match get the same words, which shows where they differ.
 */
using Tovin.Toolbox.Searching;
using Filter = Tovin.Toolbox.Searching.CategoryResearcher<Tovin.Toolbox.Tests.Searching.ResearcherTests.Item>.CategorySearch;

namespace Tovin.Toolbox.Tests.Searching;

public class ResearcherTests
{
    private static readonly Item[] Items =
    [
        new("A", ["red car"], ["Dark Blue"], ["big"]),
        new("B", ["red", null, "", "bike"], ["dark", "blue"], ["small"]),
        new("C", [], ["dark blue"], ["small"]),
    ];

    [Theory]
    [InlineData("red", false, "AB", "AB")]
    [InlineData("red  bike", false, "B", "AB")]
    [InlineData("car red", false, "A", "AB")]
    [InlineData("RED", false, "AB", "AB")]
    [InlineData("RED", true, "", "")]
    [InlineData("ik plane", false, "", "B")]
    [InlineData("", false, "ABC", "ABC")]
    [InlineData("  ", false, "ABC", "")]
    public void ASearchNeedsEveryWordAndAMatchOnlyOne(string search, bool caseSensitive, string found, string matched)
    {
        var researcher = new Researcher<Item>(Items) { isCaseSensitive = caseSensitive };
        Assert.Equal(found, Names(researcher.Search(search)));
        Assert.Equal(matched, Names(Items.Where(item => researcher.Match(item, search))));
    }

    [Theory]
    [InlineData("", "dark blue", true, null, "AC")]
    [InlineData("", "dark  BLUE", false, "", "ABC")]
    [InlineData("", "dark blue", true, "sma", "C")]
    [InlineData("red", "blue", true, null, "B")]
    public void CategoriesNarrowTheResultOneAfterTheOther(string tags, string color, bool exact, string? size, string found)
    {
        var researcher = new CategoryResearcher<Item>();
        researcher.SetTargets(Items);
        Assert.Equal(found, Names(researcher.SearchCategory(tags, [new Filter("color", color, exact), new Filter("size", size, false)])));
    }

    private static string Names(IEnumerable<Item> items) => string.Concat(items.Select(item => item.Name));

    internal sealed record Item(string Name, string?[] Tags, string[] Colors, string[] Sizes) : ICategorySearchable
    {
        public string?[] GetSearchableTags() => Tags;

        public string[] GetCategoriesTags(string category) => category == "color" ? Colors : Sizes;
    }
}
