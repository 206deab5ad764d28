namespace Tovin.Calendar;

/// <summary>Lists the user's tags.</summary>
public sealed class WebServiceApiTagsGet(string? token) : WebServiceApiBase(token, RequestType.GET, $"/tags");

/// <summary>Lists the categories of the user's tags.</summary>
public sealed class WebServiceApiTagsCategoriesGet(string? token) : WebServiceApiBase(token, RequestType.GET, $"/tags/categories");
