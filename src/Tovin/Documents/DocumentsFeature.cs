/*
 * Connects the documents to the rest of the program. AddTo registers the menu widgets, the two
 * document lists of an account and the service for recommended apps. The extension members then
 * look these up by type, so AddTo has to run before they are used.
 */
using Tovin.Accounts;

namespace Tovin.Documents;

/// <summary>What the user keeps at hand, what the establishment publishes, and the apps that are recommended.</summary>
public static class DocumentsFeature
{
    extension(UserManager user)
    {
        // Looked up at each access through the user's present account. A caller that stores the
        // result, as the widgets do, keeps the list it got then.
        public UserDocuments docs => user.account.Get<UserDocuments>();

        public EstablishmentDocuments establishmentDocs => user.account.Get<EstablishmentDocuments>();

        public Task FetchDocumentsAsync() => user.docs.LoadAsync();

        /// <summary>Asks only a server that has such documents.</summary>
        public Task FetchEstablishmentDocumentsAsync() =>
            AppManager.instance!.configManager.features.HasEstablishmentDocs ? user.establishmentDocs.LoadAsync() : Task.CompletedTask;
    }

    extension(AppManager app)
    {
        public UsefulAppService usefulApps => app.Get<UsefulAppService>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetMyInfos>();
        app.menuManager.Add<MenuWidgetCampusInfos>();
        app.menuManager.Add<MenuWidgetUsefullAppsCare>();
        app.menuManager.Add<MenuWidgetUsefullAppsInfos>();
        app.menuManager.Add<MenuWidgetUsefullAppsOrga>();
        app.menuManager.Add<MenuWidgetUsefullAppsUnderstand>();
        // Registered as a function of the account, because each list is built for one account.
        app.userManager.Add(account => new UserDocuments(account));
        app.userManager.Add(account => new EstablishmentDocuments(account));
        app.Add(new UsefulAppService());
    }
}
