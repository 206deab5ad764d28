/*
 * Gives each settings button its target in the constructor and holds no state of its own.
 */
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>The way to all that can be set about people, alerts and notifications.</summary>
public partial class MenuSocialSettings : Menu
{
    public MenuSocialSettings()
    {
        InitializeComponent();
        _categoriesButton.LeadTo(MenuId.MenuContactCategories);
        _referentsButton.LeadTo(MenuId.MenuReferents);
        _alertDefaultsButton.LeadTo(MenuId.MenuAlertDefaults);
        _alertHistoryButton.LeadTo(MenuId.MenuAlertHistory);
        _campusAlertsButton.LeadTo(MenuId.MenuCampusAlerts);
        // The notification settings are a popup and not a screen with a MenuId, so LeadTo cannot
        // open them.
        _notificationsButton.Click += (_, _) => AppManager.instance!.popupManager.OpenPopup<PopupNotificationSettings>();
        _blockedButton.LeadTo(MenuId.MenuBlockedContacts);
    }

    public override bool showsNavBar => true;
}
