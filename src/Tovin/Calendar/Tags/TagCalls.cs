namespace Tovin.Calendar;

/// <summary>Lists the user's tags.</summary>
public sealed class WebServiceApiTagsGet() : WebServiceApiBase<List<UserTags.Tag>>(RequestType.GET, $"/tags", Answer.List(dic => new UserTags.Tag(dic)));

/// <summary>Lists the categories of the user's tags.</summary>
public sealed class WebServiceApiTagsCategoriesGet()
    : WebServiceApiBase<List<UserTags.Category>>(RequestType.GET, $"/tags/categories", Answer.List(dic => new UserTags.Category(dic)));
