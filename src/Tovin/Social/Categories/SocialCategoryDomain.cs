/*
 * Lets one screen manage either of two category lists by giving it an object that builds the
 * matching web requests. Callers take Contacts or Groups and work with the abstract type, while
 * the private nested classes choose the concrete request. ListAsync runs its request and returns
 * the result; the other request methods just construct one and hand it back, leaving the running
 * to the caller.
 */
namespace Tovin.Social;

/// <summary>The calls of one list of categories, so that one screen manages those of contacts and those of groups.</summary>
public abstract class SocialCategoryDomain
{
    public static SocialCategoryDomain Contacts { get; } = new ContactCategoryDomain();

    public static SocialCategoryDomain Groups { get; } = new GroupCategoryDomain();

    /// <summary>
    /// A key for the localisation, not text to show as it stands.
    /// </summary>
    public abstract string TabLocKey { get; }

    /// <summary>None when the list could not be fetched.</summary>
    public abstract Task<IReadOnlyList<ISocialCategory>?> ListAsync(CancellationToken cancellation);

    public abstract WebServiceBase CreateRequest(CategoryChange change);

    public abstract WebServiceBase UpdateRequest(int id, CategoryChange change);

    public abstract WebServiceBase DeleteRequest(int id);

    /// <summary>
    /// The ids are passed on as they come, neither sorted nor copied here, so the caller's order is
    /// what reaches the request.
    /// </summary>
    public abstract WebServiceBase OrderRequest(IEnumerable<int> ids);

    private sealed class ContactCategoryDomain : SocialCategoryDomain
    {
        public override string TabLocKey => "MenuCategories_Tab_Contacts";

        /// <summary>
        /// Awaits instead of returning the task, because Task&lt;T&gt; is invariant: a task of a
        /// more specific list would not convert, but its awaited result does.
        /// </summary>
        public override async Task<IReadOnlyList<ISocialCategory>?> ListAsync(CancellationToken cancellation) =>
            await new WebServiceApiContactCategoriesList().ReadAsync(cancellation);

        public override WebServiceBase CreateRequest(CategoryChange change) => new WebServiceApiContactCategoryCreate(change);

        public override WebServiceBase UpdateRequest(int id, CategoryChange change) => new WebServiceApiContactCategoryRename(id, change);

        public override WebServiceBase DeleteRequest(int id) => new WebServiceApiContactCategoryDelete(id);

        public override WebServiceBase OrderRequest(IEnumerable<int> ids) => new WebServiceApiContactCategoriesOrder(ids);
    }

    private sealed class GroupCategoryDomain : SocialCategoryDomain
    {
        public override string TabLocKey => "MenuCategories_Tab_Groups";

        public override async Task<IReadOnlyList<ISocialCategory>?> ListAsync(CancellationToken cancellation) =>
            await new WebServiceApiGroupCategoriesList().ReadAsync(cancellation);

        public override WebServiceBase CreateRequest(CategoryChange change) => new WebServiceApiGroupCategoryCreate(change);

        public override WebServiceBase UpdateRequest(int id, CategoryChange change) => new WebServiceApiGroupCategoryRename(id, change);

        public override WebServiceBase DeleteRequest(int id) => new WebServiceApiGroupCategoryDelete(id);

        public override WebServiceBase OrderRequest(IEnumerable<int> ids) => new WebServiceApiGroupCategoriesOrder(ids);
    }
}
