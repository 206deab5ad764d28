using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>The people around the user: contacts, chats, groups and alerts.</summary>
public static class SocialFeature
{
    extension(AppManager app)
    {
        public RealtimeManager realtimeManager => app.account.Get<RealtimeManager>();

        /// <summary>Says that something has failed which has no sentence of its own.</summary>
        public void TellSocialError() => app.popupManager.Tell(null, L.Get(FailureSign.GeneralError));
    }

    public static void AddTo(AppManager app)
    {
        app.userManager.Add(account => new RealtimeManager(account, app.shell));
        app.userManager.Add(account => new Drafts(account, app.authManager));
        app.menuManager.Add<MenuConversationDetail>(MenuId.MenuConversationDetail);
        app.menuManager.Add<MenuGroups>(MenuId.MenuGroups);
        app.menuManager.Add<MenuGroupDetail>(MenuId.MenuGroupDetail);
        app.menuManager.Add<MenuGroupCreate>(MenuId.MenuGroupCreate);
        app.userManager.Add(_ => new ContactCategoryCache());
        app.menuManager.Add<MenuSocial>(MenuId.MenuSocial);
        app.menuManager.Add<MenuSocialSettings>(MenuId.MenuSocialSettings);
        app.menuManager.Add<MenuContacts>(MenuId.MenuContacts);
        app.menuManager.Add<MenuRelationshipRequest>(MenuId.MenuRelationshipRequest);
        app.menuManager.Add<MenuBlockedContacts>(MenuId.MenuBlockedContacts);
        app.menuManager.Add<MenuContactCategories>(MenuId.MenuContactCategories);
        app.menuManager.Add<MenuReferents>(MenuId.MenuReferents);
        app.menuManager.Add<MenuAlertDefaults>(MenuId.MenuAlertDefaults);
        app.menuManager.Add<MenuAlertHistory>(MenuId.MenuAlertHistory);
        app.menuManager.Add<MenuCampusAlerts>(MenuId.MenuCampusAlerts);
        app.userManager.Add(account => new PendingRequests(account));
        SocialPushes.AddTo(app.pushKinds);
    }
}
