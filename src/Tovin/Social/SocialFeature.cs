/*
 * Plugs the social features into the app. AddTo registers the screens with the menu manager, the
 * factories of account services with the user manager, and the kinds of push. The extension
 * members then give other code short access to the realtime manager and to a general error
 * message.
 */
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>The people around the user: contacts, chats, groups and alerts.</summary>
public static class SocialFeature
{
    extension(AppManager app)
    {
        // Looked up through the current account at each access, so it needs the registration made
        // in AddTo.
        public RealtimeManager realtimeManager => app.account.Get<RealtimeManager>();

        /// <summary>Says that something has failed which has no sentence of its own.</summary>
        public void TellSocialError() => app.popupManager.Tell(null, L.Get(FailureSign.GeneralError));
    }

    public static void AddTo(AppManager app)
    {
        app.userManager.Add(account => new RealtimeManager(account, app.shell));
        app.userManager.Add(account => new Drafts(account, app.authManager));
        app.menuManager.Add<MenuConversationDetail>();
        app.menuManager.Add<MenuGroups>();
        app.menuManager.Add<MenuGroupDetail>();
        app.menuManager.Add<MenuGroupCreate>();
        app.userManager.Add(_ => new ContactCategoryCache());
        app.menuManager.Add<MenuSocial>();
        app.menuManager.Add<MenuSocialSettings>();
        app.menuManager.Add<MenuContacts>();
        app.menuManager.Add<MenuRelationshipRequest>();
        app.menuManager.Add<MenuBlockedContacts>();
        app.menuManager.Add<MenuContactCategories>();
        app.menuManager.Add<MenuReferents>();
        app.menuManager.Add<MenuAlertDefaults>();
        app.menuManager.Add<MenuAlertHistory>();
        app.menuManager.Add<MenuCampusAlerts>();
        app.userManager.Add(account => new PendingRequests(account));
        app.userManager.Add(account => new UntoldAlert(account));
        // Some pushes open a screen by its type, such as MenuConversationDetail for a chat
        // message, so those screens must be registered as well.
        SocialPushes.AddTo(app.pushKinds);
    }
}
