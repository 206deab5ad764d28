using Tovin.Documents;
using Tovin.Notifications;
using Tovin.Reflective;
using Tovin.Social;
using Tovin.Wellbeing;

namespace Tovin.App;

/// <summary>
/// The program's own server has only just started, and translates each query at its first use, which takes up to a quarter of a
/// second. So after a sign-in it is asked, one call at a time, what the screens will ask. The answers are thrown away.
/// </summary>
internal static class QueryWarmUp
{
    public static void AddTo(AppManager app) => app.userManager.onAccountChanged.Listen(app.lifetime, () =>
    {
        var stay = app.account.lifetime;
        if (Settings.serverAddress == "")
            app.account.onLoaded.Listen(stay, () => stay.Run(() => AskAsync(stay.closing)));
    });

    /// <summary>Only reads that nobody else can notice belong here. A test names those that a screen makes and that are missing.</summary>
    internal static async Task AskAsync(CancellationToken cancellation)
    {
        WebServiceBase[] calls =
        [
            new WebServiceApiMyFriendRequestsList(WebServiceApiMyFriendRequestsList.INCOMING, limit: 1, offset: 0),
            new WebServiceApiContactCategoriesList(),
            new WebServiceApiRelationshipsList(type: null, "accepted", limit: 1, offset: 0),
            new WebServiceApiMyFriendsList(limit: 1, offset: 0),
            new WebServiceApiWellnessSummary(Clock.Now, "week"),
            new WebServiceApiAlertsList(),
            new WebServiceApiGardenSettingsGet(),
            new WebServiceApiReflectivePrefsGet(),
            new WebServiceApiNotificationsList(unreadOnly: false, limit: 1, offset: 0),
            new WebServiceApiUsefulApps(UsefulAppService.Platform),
            new WebServiceApiCriteriaCatalog(),
            new WebServiceApiAlertTypesList(),
            new WebServiceApiReferentsList(),
            new WebServiceApiReferentInvitesList(),
        ];
        foreach (var call in calls)
            await call.RunAsync(cancellation);
        if (await new WebServiceApiReflectiveSessionList(limit: 1, offset: 0).ReadAsync(cancellation) is { items: [var talk] })
        {
            await new WebServiceApiReflectiveMessageList(talk.id, afterId: 0, limit: 1).RunAsync(cancellation);
            await new WebServiceApiReflectiveSynthesisListForSession(talk.id).RunAsync(cancellation);
        }
        if (await new WebServiceApiReflectiveSynthesisListAll(limit: 1, offset: 0).ReadAsync(cancellation) is { items: [var synthesis] })
            await new WebServiceApiReflectiveSynthesisGet(synthesis.id).RunAsync(cancellation);
        if (await new WebServiceApiConversationsList(limit: 1, offset: 0).ReadAsync(cancellation) is { items: [var chat] })
        {
            await WebServiceApiMessagesList.Before(chat.Id, 0, limit: 1).RunAsync(cancellation);
            await WebServiceApiMessagesList.After(chat.Id, 0, limit: 1).RunAsync(cancellation);
        }
        if (await new WebServiceApiGroupsList(type: null, limit: 1, offset: 0).ReadAsync(cancellation) is { items: [var group] })
        {
            await new WebServiceApiGroupGet(group.Id).RunAsync(cancellation);
            await new WebServiceApiGroupMembersList(group.Id).RunAsync(cancellation);
        }
    }
}
