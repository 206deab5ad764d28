namespace Tovin.Toolbox.Searching;

/// <summary>Something that also has tags in named categories.</summary>
public interface ICategorySearchable : ISearchable
{
    string[] GetCategoriesTags(string category);
}
