namespace Tovin.Social;

/// <summary>What the screen of the categories shows in a row.</summary>
public interface ISocialCategory
{
    /// <summary>0 for an entry that the server does not know.</summary>
    int Id { get; }

    string? Name { get; }

    string? DisplayName { get; }

    string? Kind { get; }

    int Count { get; }

    /// <summary>It can be neither renamed nor deleted.</summary>
    bool IsSystem { get; }

    bool IsAll { get; }

    /// <summary>As "#RRGGBB".</summary>
    string? Color { get; }

    bool ShowBadge { get; }
}

/// <summary>A category as the server keeps it, of contacts or of groups.</summary>
public abstract class SocialCategory(Dictionary<string, object?> data) : ISocialCategory
{
    public const string KIND_ALL = "all";
    public const string KIND_CUSTOM = "custom";

    public int Id { get; } = DicTools.GetValueInt32(data, "id");

    public string? Name { get; } = DicTools.GetValueString(data, "name");

    public string? Kind { get; } = DicTools.GetValueString(data, "kind");

    public int Order { get; } = DicTools.GetValueInt32(data, "order");

    public int Count { get; } = DicTools.GetValueInt32(data, "count");

    public string? Color { get; } = DicTools.GetValueString(data, "color");

    public bool ShowBadge { get; } = DicTools.GetValueBool(data, "show_badge", true);

    public virtual string? DisplayName => Name;

    public virtual bool IsSystem => Kind != KIND_CUSTOM;

    public bool IsAll => Kind == KIND_ALL;
}

/// <summary>A category of groups.</summary>
public sealed class GroupCategory(Dictionary<string, object?> data) : SocialCategory(data);
