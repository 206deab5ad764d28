namespace Tovin.Toolbox.Objects;

/// <summary>Something that is known by a text.</summary>
public interface IIdentifiable
{
    string Id { get; }
}

/// <summary>An id and nothing else.</summary>
public class StringIdentifiable(string sId) : IIdentifiable
{
    public string Id => sId;
}
