using Avalonia.Controls;
using Avalonia.Interactivity;
using Tovin.Notifications;
using Tovin.Social;
using Tovin.Wellbeing;

namespace Tovin.Gallery;

/// <summary>How the user is, whom he or she can call, and what the program has to tell.</summary>
static class AlertScenes
{
    public static readonly Scene[] All =
    [
        Scene.Popup<PopupEmotion>("Wellbeing/PopupEmotion"),
        Scene.Popup<PopupEmotion>("Wellbeing/PopupEmotion-question", popup =>
        {
            popup.ShowQuestion(string.Format(L.Get("MenuHome_MoodQuestion"), "Léa"));
            popup.ClearSelection();
        }),
        Scene.Popup<PopupTalk>("Wellbeing/PopupTalk"),
        Scene.Popup<PopupAlert>("Social/PopupAlert"),
        Scene.Popup<PopupAlertRecipients>("Social/PopupAlertRecipients", popup => popup.SetAlertType(AlertTypes.ALL[0])),
        new("Social/PopupAlertRecipients-counting", async stage =>
        {
            await Scene.Popup<PopupAlertRecipients>("", popup => popup.SetAlertType(AlertTypes.ALL[0])).Show(stage);
            await stage.SettleAsync();
            ((PopupAlertRecipients)stage.app.popupManager.topPopup!)._sendButton.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
        }),
        Scene.Popup<PopupAlertDefaults>("Social/PopupAlertDefaults", popup => popup.SetAlertType(AlertTypes.ALL[1])),
        Scene.Popup<PopupInviteReferent>("Social/PopupInviteReferent"),
        Scene.Screen("Social/MenuReferents", MenuId.MenuReferents),
        Scene.Screen("Social/MenuAlertDefaults", MenuId.MenuAlertDefaults),
        Scene.Screen("Social/MenuAlertHistory", MenuId.MenuAlertHistory),
        Scene.Screen("Social/MenuCampusAlerts", MenuId.MenuCampusAlerts),
        Scene.Screen("Notifications/MenuNotifications", MenuId.MenuNotifications),
        Scene.Popup<PopupNotificationSettings>("Notifications/PopupNotificationSettings"),
        new("Notifications/NoticeCard", async stage =>
        {
            await stage.app.menuManager.StartOverAsync(MenuId.MenuHome);
            var notice = new Notice("Alerte : je ne vais pas bien", "Paul Moreau", isUrgent: true, () => { });
            NoticeCard.Show(stage.app.shell, notice, stage.app.menuManager.currentMenu!.lifetime.CreateChild());
        }),
    ];
}
