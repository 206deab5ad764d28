using Avalonia.Media;

namespace Tovin.Calendar;

/// <summary>Lists the user's tags.</summary>
public sealed class WebServiceApiTagsGet() : WebServiceApiBase<List<UserTags.Tag>>(RequestType.GET, $"/tags", Answer.List(dic => new UserTags.Tag(dic)));

/// <summary>Lists the categories of the user's tags.</summary>
public sealed class WebServiceApiTagsCategoriesGet()
    : WebServiceApiBase<List<UserTags.Category>>(RequestType.GET, $"/tags/categories", Answer.List(dic => new UserTags.Category(dic)));

/// <summary>Creates a tag.</summary>
public sealed class WebServiceApiTagsCreate(TagValues tag)
    : WebServiceApiBase<UserTags.Tag>(RequestType.POST, $"/tags", Answer.Object(dic => new UserTags.Tag(dic)), tag.ToBody());

/// <summary>Changes a tag. The events that have it keep their energy.</summary>
public sealed class WebServiceApiTagsUpdate(string id, TagValues tag)
    : WebServiceApiBase<UserTags.Tag>(RequestType.PATCH, $"/tags/{id}", Answer.Object(dic => new UserTags.Tag(dic)), tag.ToBody());

/// <summary>Deletes a tag, and takes it off all events with its energy.</summary>
public sealed class WebServiceApiTagsDelete(string id) : WebServiceApiBase(RequestType.DELETE, $"/tags/{id}");

/// <summary>Creates a category of tags.</summary>
public sealed class WebServiceApiTagsCategoriesCreate(CategoryValues category) : WebServiceApiBase<UserTags.Category>(
    RequestType.POST, $"/tags/categories", Answer.Object(dic => new UserTags.Category(dic)), category.ToBody());

/// <summary>Changes a category of tags.</summary>
public sealed class WebServiceApiTagsCategoriesUpdate(string id, CategoryValues category) : WebServiceApiBase<UserTags.Category>(
    RequestType.PATCH, $"/tags/categories/{id}", Answer.Object(dic => new UserTags.Category(dic)), category.ToBody());

/// <summary>Deletes a category with its tags. The events that had them keep their energy.</summary>
public sealed class WebServiceApiTagsCategoriesDelete(string id) : WebServiceApiBase(RequestType.DELETE, $"/tags/categories/{id}");

/// <summary>What the user says of a tag.</summary>
public sealed record TagValues(string? categoryId, string label, Color color, int energy)
{
    public Dictionary<string, object?> ToBody() =>
        new() { ["category_id"] = ConvertTools.ToLong(categoryId), ["label"] = label, ["color"] = UtilsColor.ToHTML(color), ["energy_points"] = energy };
}

/// <summary>What the user says of a category.</summary>
public sealed record CategoryValues(string name, string description)
{
    public Dictionary<string, object?> ToBody() =>
        new() { ["name"] = name, ["slug"] = SlugHelper.ToSlug(name), ["description"] = string.IsNullOrWhiteSpace(description) ? "" : description };
}
