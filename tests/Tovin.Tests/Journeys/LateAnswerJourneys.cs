/*
 * Lets an answer arrive between the press and the release of a click, when the list or tile under
 * the pointer may be built again. Each test tells the server to hold one GET, starts the loading,
 * and then clicks with PressAcrossAnswerAsync on what is already shown. The hold has to be set
 * before the request goes out, and the loading is started without waiting for its end, which would
 * not come while the answer is held. What opens afterwards proves that the click was kept.
 */
using Avalonia.Headless.XUnit;
using Tovin.App;
using Tovin.Documents;
using Tovin.Social;
using Tovin.TodoLists;

namespace Tovin.Tests;

/// <summary>An answer of the server that comes in the middle of a click does not take the click away.</summary>
public class LateAnswerJourneys : ProgramTest
{
    [AvaloniaFact]
    public async Task A_tab_of_the_contacts_is_chosen_while_their_categories_come()
    {
        await OpenAsAsync("hugo");
        // Lets the requests of the start finish first, so that the hold catches the one that the
        // menu makes.
        await stage.SettleAsync();
        server.Hold("GET /api/me/contact-categories");
        await app.menuManager.OpenAsync<MenuContacts>();
        await PressAcrossAnswerAsync("MenuContacts_Tab_Urgences");
        await SeeAsync("MenuContacts_AddEmergency_Title");
    }

    [AvaloniaFact]
    public async Task A_row_is_opened_while_its_list_comes_again_which_shows_afterwards()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuContacts>();
        var contacts = await SeeAsync<MenuContacts>();
        // The name changes in the answer only, which tells the new list from the old one.
        server.Garble("GET /api/relationships", answer => answer.Replace("Faure", "Fabre"));
        server.Hold("GET /api/relationships");
        contacts.Refresh();
        // Pressed under the old name, as the new list is not there yet.
        await PressAcrossAnswerAsync("Inès Faure, Covoiturage");
        (await SeeAsync<PopupContactDetail>()).ClosePopup();
        // The click must not cost the update either: the new name shows once the card is closed.
        await SeeAsync("Inès Fabre");
    }

    [AvaloniaFact]
    public async Task A_button_of_a_contact_s_card_is_pressed_while_the_categories_come_again()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuContacts>();
        await SeeAsync<MenuContacts>();
        // The card must open and work even when nothing more can be learned about the user.
        server.Refuse("GET /api/users/", 404);
        server.Hold("GET /api/me/contact-categories");
        await PressAsync("Inès Faure, Covoiturage");
        await SeeAsync<PopupContactDetail>();
        await PressAcrossAnswerAsync("MenuContacts_Action_Chat");
        await SeeAsync<MenuConversationDetail>();
    }

    [AvaloniaFact]
    public async Task A_tile_of_the_home_screen_is_opened_while_the_useful_apps_come()
    {
        // Starts with no useful apps, so that the held answer brings something new to the tiles.
        server.Answer("GET /api/useful-apps", """{"widgets": {}}""");
        await OpenAsAsync();
        app.favoritesManager.SetVisibility(MenuHomeViewAssets.EViewType.UsefullAppsInfos, true, save: false);
        await app.menuManager.OpenAsync<MenuHome>();
        var home = await SeeAsync<MenuHome>();
        // Takes the empty answer away; the hold has to come after it.
        server.Mend();
        server.Hold("GET /api/useful-apps");
        app.Run(app.usefulApps.RefreshNowAsync);
        // Whatever tile comes first is pressed, by the name that belongs to its kind.
        await PressAcrossAnswerAsync(MenuHomeViewAssets.NameIdOf(((MenuHomeView)home._tiles.Children[0]).viewType));
        // The first tile may lead anywhere, so any other menu will do.
        await UntilAsync(() => app.menuManager.currentMenu != home);
    }

    [AvaloniaFact]
    public async Task A_useful_app_is_opened_while_the_list_comes_again()
    {
        await OpenAsAsync();
        await app.menuManager.OpenAsync<MenuWidgetUsefullAppsInfos>();
        await SeeAsync<MenuWidgetUsefullAppsInfos>();
        server.Hold("GET /api/useful-apps");
        app.Run(app.usefulApps.RefreshNowAsync);
        await PressAcrossAnswerAsync("Étudiant.gouv");
        // The app leads out of the program, so the proof is in what was opened, not in a menu.
        await UntilAsync(() => opened.Count > 0);
    }

    [AvaloniaFact]
    public async Task A_template_is_chosen_while_the_templates_come_again()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        // Stays null until a template is chosen, so a lost click cannot pass.
        var (templates, chosen) = (app.userManager.todoTemplates, default(string));
        app.popupManager.OpenPopup<PopupChooseTodoTemplate>().Init(choice => chosen = choice.templateId);
        await SeeAsync<PopupChooseTodoTemplate>();
        server.Hold("GET /api/todo/templates");
        app.Run(templates.LoadAsync);
        await PressAcrossAnswerAsync(templates.listTemplates[0].title!);
        // Read again from the reloaded list: the choice must carry the id that is valid there.
        Assert.Equal(templates.listTemplates[0].id, chosen);
    }

    [AvaloniaFact]
    public async Task The_second_half_of_a_double_click_does_not_open_a_row_that_has_pushed_the_button_away()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        // The types are still missing when the new alert is added, and come between the two
        // clicks.
        server.Hold("GET /api/me/alert-types");
        await app.menuManager.OpenAsync<MenuAlertDefaults>();
        await FillAsync("MenuAlertDefaults_NewAlert", "Viens");
        await PressTwiceAcrossAnswerAsync("MenuAlertDefaults_Add");
        Assert.True(Sees("Viens"));
        // By the second click the row "Viens" lies where the button was. It must be there, but not
        // have been opened.
        Assert.Null(app.popupManager.topPopup);
    }
}
