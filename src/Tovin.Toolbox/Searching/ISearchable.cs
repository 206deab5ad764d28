namespace Tovin.Toolbox.Searching;

/// <summary>Something that is found by its tags.</summary>
public interface ISearchable
{
    string?[] GetSearchableTags();
}
