using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>The signed-in user's contact categories as they were last read. The badges of the rows are drawn from them.</summary>
public sealed class ContactCategoryCache : IAccountData
{
    private List<ContactCategory> _categories = [];

    private static ContactCategoryCache current => AppManager.instance!.account.Get<ContactCategoryCache>();

    public static IReadOnlyList<ContactCategory> all => current._categories;

    public static void Set(IEnumerable<ContactCategory> categories) => current._categories = [.. categories];

    public static ContactCategory? ById(int id) => current._categories.FindLast(category => category.Id == id);

    public static ContactCategory? ByKind(string kind) => current._categories.FindLast(category => category.Kind == kind);

    /// <summary>Nothing is fetched ahead: who shows badges reads the list first.</summary>
    public Task LoadAsync() => Task.CompletedTask;
}
