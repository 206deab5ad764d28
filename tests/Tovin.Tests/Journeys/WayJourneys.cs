/*
 * Presses its way from the home screen to tools, settings and popups, and back again with Escape.
 * A way is a row of button names that ends with the name of the view to be reached. WalkAsync
 * presses the buttons, waits until viewOnTop gives that name, and then presses Escape until the
 * home screen is back. Each walk therefore starts where the one before has ended, and one that
 * gets stuck ends the test.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.App;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Tests.Journeys;

/// <summary>The ways from the home screen to everything else. A scene shows that a view works, not that anybody can get there.</summary>
public sealed class WayJourneys : Journey
{
    /// <summary>The buttons that are pressed, and the view that has come then.</summary>
    private static readonly string[] Ways =
    [
        "MenuHome_Settings PopupParameters_Skins PopupSkins",
        "MenuHome_Settings PopupParameters_Language PopupLangs",
        "MenuHome_Settings PopupParameters_Volumes PopupVolumes",
        "MenuHome_Settings PopupParameters_Permissions PopupPermissions",
        "MenuHome_Settings PopupParameters_Questions MenuQuestions",
        "MenuHome_Settings PopupParameters_Guides PopupGuides",
        "MenuHome_Talk PopupTalk",
        "NavBar_Agenda MenuAgenda_Energy PopupGraphEnergy",
        "NavBar_Agenda PopupAgendaParam_Title PopupAgendaSources_Title PopupAgendaSources_Add PopupAddAgendaSource",
        "NavBar_Agenda PopupAgendaParam_Title PopupAgendaParam_Tags PopupTagCategories_Add PopupEditTagCategory",
        "NavBar_Agenda PopupAgendaParam_Title PopupAgendaSubscription_Title PopupAgendaSubscription",
        "NavBar_Social MenuSocial_Contacts MenuContacts",
        "NavBar_Social MenuSocial_Groups MenuGroups_Create MenuGroupCreate",
        "NavBar_Social MenuSocial_Notifications MenuNotifications",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_Categories MenuContactCategories_Create PopupEditContactCategory",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_Referents MenuReferents",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_AlertDefaults MenuAlertDefaults",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_AlertHistory MenuAlertHistory",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_CampusAlerts MenuCampusAlerts",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_Notifications PopupNotificationSettings",
        "NavBar_Social MenuSocialSettings_Title MenuSocialSettings_Blocked MenuBlockedContacts",
        "NavBar_Widgets MenuHelpButton_Name PopupHelpTopics",
        "NavBar_Widgets Widget_TimeTimer MenuTimeTimerSettings_Title MenuTimeTimerSettings",
        "NavBar_Widgets Widget_MyGarden MenuGardenSettings_Title MenuGardenSettings",
        "NavBar_Widgets Widget_NoiseLevel MenuDetectionSettings_Title MenuNoiseSettings",
        "NavBar_Widgets Widget_LightLevel MenuDetectionSettings_Title MenuLightSettings",
        "NavBar_Widgets Widget_ActivityReport MenuWellnessConsent_Title MenuWellnessConsent",
        "NavBar_Widgets Widget_ReflexiveTime MenuReflectivePrefs_Title MenuReflectivePrefs",
        "NavBar_Widgets Widget_ReflexiveTime MenuReflectiveSyntheses_Title MenuReflectiveSynthesesAll",
        "NavBar_Widgets Widget_MyAmbiances MenuWidgetMyAmbiances_Compose PopupComposeAmbiance",
        "NavBar_Widgets Widget_MyInfos Documents_Add PopupDocument",
        "NavBar_Widgets Widget_PreRecordedMessages MenuWidgetPreRecordedMessages_Write PopupEditMessage",
        "NavBar_Widgets Widget_PreRecordedMessages PopupVoices_Title PopupFallbackVoice_Title PopupFallbackVoice",
    ];

    /// <summary>
    /// Null while one menu gives way to another, so that a wait is not met by a view in passing. A
    /// popup goes before the menu beneath it and gives its type name, the menu its id: PopupSkins
    /// over the home screen reads "PopupSkins", and "MenuHome" once it is closed.
    /// </summary>
    private string? viewOnTop => app.menuManager.isInTransition ? null : app.popupManager.topPopup?.GetType().Name ?? $"{app.menuManager.currentMenu?.m_menuId}";

    [AvaloniaFact]
    public async Task Every_tool_opens_from_the_tools_screen()
    {
        await StartAsync();
        // Goes through the enum and not through a list, so a new tool is tested without an entry
        // here. Its menu id has to be "MenuWidget" followed by the name of the enum value.
        foreach (var tool in Enum.GetValues<EViewType>())
            await WalkAsync(["NavBar_Widgets", NameIdOf(tool), $"MenuWidget{tool}"]);
    }

    [AvaloniaFact]
    public async Task Buttons_lead_to_the_views_behind_them_and_Escape_leads_home()
    {
        await StartAsync();
        // The blank separates the steps, so no name may contain one. "MenuHome_Talk PopupTalk" is
        // one button and the view behind it.
        foreach (var way in Ways)
            await WalkAsync(way.Split(' '));
    }

    private async Task StartAsync()
    {
        await StartAsAsync("lea");
        AppPermissions.Set(AppPermissions.Kind.Microphone, true); // else the noise tool asks first
    }

    /// <summary>
    /// Expects to start on the home screen and leaves the app there again. The last entry of the
    /// way is the view and the ones before are buttons, so a way needs at least the view.
    /// </summary>
    private async Task WalkAsync(string[] way)
    {
        foreach (var button in way[..^1])
            await PressAsync(button);
        // The joined way is handed to the wait as its description, so that a failure can be traced
        // to one entry of the list.
        await UntilAsync(() => viewOnTop == way[^1], string.Join(" > ", way));

        // Allows as many presses as the way has entries, one more than its buttons: three entries
        // mean two buttons and up to three times Escape. The limit keeps a view that ignores
        // Escape from holding the loop forever.
        for (var presses = 0; presses < way.Length && viewOnTop != nameof(MenuHome); presses++)
        {
            // Escape alone does not leave the questions; the button to quit has to be pressed
            // after it.
            if (viewOnTop == nameof(MenuQuestions))
            {
                PressKey(PhysicalKey.Escape);
                await PressAsync("MenuQuestions_Quit");
            }
            else
                PressKey(PhysicalKey.Escape);
            // Waits for the end of the transition. Without it, the null in between would count as
            // "not home yet" and cause one more Escape.
            await UntilAsync(() => viewOnTop != null);
        }
        Assert.True(viewOnTop == nameof(MenuHome), $"Escape stops at {viewOnTop} on the way back from {way[^1]}");
    }
}
