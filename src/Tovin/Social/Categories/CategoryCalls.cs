/*
 * Holds the requests for the user's contact categories and group categories: list, create, change,
 * delete and order. Creating and changing both take their body from a CategoryChange. Only the
 * contact list has a side effect, as reading it also fills ContactCategoryCache.
 */
namespace Tovin.Social;

/// <summary>Lists the categories of contacts in their order, and keeps them for the badges.</summary>
public sealed class WebServiceApiContactCategoriesList()
    : WebServiceApiBase<List<ContactCategory>>(RequestType.GET, $"/me/contact-categories", Answer.Object(Read))
{
    private static List<ContactCategory> Read(Dictionary<string, object?> list)
    {
        var categories = list.NeedList("items", data => new ContactCategory(data));
        // The cache is filled while the answer is read, so it is current before the caller gets
        // the list. Set copies the items into a list of its own, so reordering the returned one
        // leaves the cache alone.
        ContactCategoryCache.Set(categories);
        return categories;
    }
}

public sealed class WebServiceApiContactCategoryCreate(CategoryChange change)
    : WebServiceApiBase(RequestType.POST, $"/me/contact-categories", change.ToBody());

/// <summary>
/// Carries colour and badge as well as the name, so it also serves system categories, whose name
/// stays out of the body.
/// </summary>
public sealed class WebServiceApiContactCategoryRename(int id, CategoryChange change)
    : WebServiceApiBase(RequestType.PATCH, $"/me/contact-categories/{id}", change.ToBody());

public sealed class WebServiceApiContactCategoryDelete(int id) : WebServiceApiBase(RequestType.DELETE, $"/me/contact-categories/{id}");

/// <summary>
/// The place of an id in the sequence is its new place: 7, 3, 5 puts category 7 first.
/// </summary>
public sealed class WebServiceApiContactCategoriesOrder(IEnumerable<int> ids)
    : WebServiceApiBase(RequestType.PUT, $"/me/contact-categories/order", new() { ["ids"] = ids });

/// <summary>Lists the categories of groups in their order.</summary>
public sealed class WebServiceApiGroupCategoriesList() : WebServiceApiBase<List<GroupCategory>>(
    RequestType.GET, $"/me/group-categories", Answer.Object(list => list.NeedList("items", data => new GroupCategory(data))));

public sealed class WebServiceApiGroupCategoryCreate(CategoryChange change)
    : WebServiceApiBase(RequestType.POST, $"/me/group-categories", change.ToBody());

public sealed class WebServiceApiGroupCategoryRename(int id, CategoryChange change)
    : WebServiceApiBase(RequestType.PATCH, $"/me/group-categories/{id}", change.ToBody());

public sealed class WebServiceApiGroupCategoryDelete(int id) : WebServiceApiBase(RequestType.DELETE, $"/me/group-categories/{id}");

public sealed class WebServiceApiGroupCategoriesOrder(IEnumerable<int> ids)
    : WebServiceApiBase(RequestType.PUT, $"/me/group-categories/order", new() { ["ids"] = ids });

/// <summary>What the user sets of a category. Without a name it keeps the one it has.</summary>
public sealed record CategoryChange(string? name, string color, bool showBadge)
{
    /// <summary>
    /// Colour and badge are always sent, the name only if it is not null. An empty name would be
    /// sent as it is, so the editor refuses it beforehand.
    /// </summary>
    internal Dictionary<string, object?> ToBody()
    {
        var body = new Dictionary<string, object?> { ["color"] = color, ["show_badge"] = showBadge };
        if (name != null)
            body["name"] = name;
        return body;
    }
}
