/*
 * Connects the tiles and the settings button to their screens through LeadTo, and puts a badge on
 * the contacts and notifications tiles. It loads nothing itself.
 */
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>The way to contacts, groups and notifications.</summary>
public partial class MenuSocial : Menu
{
    public MenuSocial()
    {
        InitializeComponent();
        _contactsTile.LeadTo(MenuId.MenuContacts);
        _groupsTile.LeadTo(MenuId.MenuGroups);
        _notificationsTile.LeadTo(MenuId.MenuNotifications);
        _settingsButton.LeadTo(MenuId.MenuSocialSettings);
        _contactsTile.Count = new SocialPendingBadge();
        _notificationsTile.Count = new NavBarUnreadBadge();
        GuideAnchors.Register(this, "Contacts", _contactsTile);
    }

    public override bool isRoot => true;

    public override bool showsNavBar => true;
}
