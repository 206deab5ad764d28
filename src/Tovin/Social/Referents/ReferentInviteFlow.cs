namespace Tovin.Social;

/// <summary>The way to a new emergency contact: among the users of the program, or by a mail.</summary>
public static class ReferentInviteFlow
{
    private static AppManager app => AppManager.instance!;

    /// <summary>Says that there is no emergency contact yet, and offers to add one.</summary>
    public static void OfferToAdd(Action? onAdded = null) =>
        app.popupManager.Ask("PopupAlert_NoReferent_Title", "PopupAlert_NoReferent_Body", "PopupAlert_NoReferent_Add", "Report_Later")
            .onValidPopup += () => Start(onAdded);

    public static void Start(Action? onAdded) => app.popupManager.OpenPopup<PopupChoice>().Init(
        L.Get("MenuReferents_Invite_Title"),
        L.Get("MenuReferents_Invite_Question"),
        [L.Get("MenuReferents_Invite_HasApp"), L.Get("MenuReferents_Invite_ByEmail")],
        numChoice: -1,
        (index, _) => OnInviteRouteChosen(index, onAdded),
        validOnChoice: true);

    private static void OnInviteRouteChosen(int index, Action? onAdded)
    {
        if (index != 0)
        {
            app.popupManager.OpenPopup<PopupInviteReferent>().onSent += onAdded;
            return;
        }
        while (app.popupManager.topPopup is { } popup) // the choice of an alert would lie over the screen; what waits out of sight for an answer stays
            popup.ClosePopup();
        app.menuManager.Open<MenuRelationshipRequest>(screen => screen.SetReferentContext(onAdded));
    }
}
