using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.VisualTree;
using Tovin.Social;

namespace Tovin.Tests.Social;

/// <summary>Finding people, and all that can become of the link with them.</summary>
public class ContactTests : ProgramTest
{
    private const string Pending = "MenuContacts_Tab_Pending";

    [AvaloniaFact]
    public async Task A_request_is_sent_once_accepted_by_the_other_and_leads_to_their_chat()
    {
        await OpenContactsAsync("hugo");
        await PressAsync("MenuAddFriend_Title");
        await SearchAsync(" nadia ");
        using (server.Answer("POST /api/relationships", """{"login": "Wi-Fi"}"""))
        {
            await PressAsync("MenuAddFriend_Add");
            await SeeAsync("Social_Error_Generic");
        }
        await PressAsync("MenuAddFriend_Add", times: 2);
        await SeeAsync("MenuAddFriend_Success");
        await SeeAsync<MenuContacts>();
        Assert.Equal(2, server.Calls("POST /api/relationships").Count);

        await OpenAsAsync("nadia");
        await app.menuManager.OpenAsync<MenuSocial>();
        MenuContacts.OpenOnPendingTab();
        await SeeAsync($"{L.Get(Pending)} (1)");
        await PressAsync("MenuContacts_Action_Accept");
        await SeeAsync("MenuContacts_Empty_Pending");
        await PressAsync("MenuCategories_Tab_Contacts");
        await OpenCardAsync("Hugo Bernard");
        await PressAsync("MenuContacts_Action_Chat");

        Assert.True((await SeeAsync<MenuConversationDetail>()).conversationId > 0);
        await SeeAsync("Hugo Bernard");
    }

    [AvaloniaFact]
    public async Task An_emergency_contact_is_whom_the_user_has_asked_and_stays_in_their_categories()
    {
        await OpenContactsAsync("lea");
        await OpenCardAsync("Inès Faure");
        await PressAsync("PopupContactDetail_AddReferent");
        await PressAsync("MenuContacts_AddReferent_Confirm_Send");
        await SeeAsync("MenuAddFriend_Success");

        await OpenContactsAsync("ines");
        await PressAsync(Pending);
        await PressAsync("MenuContacts_Action_Accept");
        await SeeAsync("MenuContacts_Empty_Pending");
        await PressAsync("MenuContacts_Tab_Urgences");
        await SeeAsync("MenuContacts_Empty_Generic");
        await PressAsync("MenuCategories_Tab_Contacts");
        await OpenCardAsync("Léa Moreau");
        await SeeAsync("PopupContactDetail_AddReferent");

        await OpenContactsAsync("lea");
        await SeeAsync("Paul Moreau, Urgence"); // who has asked her too
        await OpenCardAsync("Inès Faure, Covoiturage, Urgence");
        await PressAsync("Covoiturage");
        await PressAsync("PopupContactDetail_SaveCategories");
        await OpenCardAsync("Inès Faure, Urgence");
        await PressAsync("PopupContactDetail_RemoveReferent");
        PressAnswer(await SeeAsync<PopupConfirm>());
        await SeeAsync("Inès Faure, Par écrit");
        await PressAsync("MenuContacts_Tab_Urgences");
        Assert.Equal(["Nadia Lambert", "Paul Moreau", "Mamie Jeanne"], (await NamesAsync()).Take(3));
        await SeeAsync("Paul Moreau, Urgence, injoignable pour l’instant"); // he is signed in nowhere
        await OpenCardAsync("Nadia Lambert");
        await PressAsync("PopupContactDetail_RemoveReferent");
        await SeeAsync("MenuReferents_Delete_LastLink");
    }

    [AvaloniaFact]
    public async Task A_reported_contact_is_blocked_only_when_asked_for_and_unblocked_is_no_contact()
    {
        await OpenContactsAsync("lea");
        await ReportHugoAsync();
        await PressAsync("Report_Later");
        Assert.Contains("Hugo Bernard", await NamesAsync());
        Assert.Matches("""^\{"reason":"spam","user_id":\d+\}$""", Assert.Single(server.Calls("POST /api/reports")).body.Replace(" ", ""));

        await ReportHugoAsync();
        await PressAsync("MenuContacts_Action_Block");
        await ReportAsync("Nadia Lambert");
        await SeeAsync("MenuContacts_End_OwnAlerts"); // the question after a report hides no more than the other one
        await PressAsync("Report_Later");
        await OpenCardAsync("Paul Moreau");
        await PressAsync("MenuContacts_Action_Delete");
        await SeeAsync($"{L.Get("MenuContacts_End_OwnAlerts")} {L.Get("MenuContacts_End_TheirAlerts")}");
        PressAnswer(await SeeAsync<PopupConfirm>());
        Assert.Equal(["Camille Roux", "Inès Faure", "Nadia Lambert"], await NamesAsync());

        await app.menuManager.OpenAsync<MenuBlockedContacts>();
        Assert.Equal(["Hugo Bernard", "Théo Garnier"], await NamesAsync());
        await PressAsync("MenuContacts_Action_Unblock");
        PressAnswer(await SeeAsync<PopupConfirm>());
        Assert.Equal(["Théo Garnier"], await NamesAsync());
        await PressAsync("Global_Back");
        Assert.DoesNotContain("Hugo Bernard", await NamesAsync());

        Task ReportHugoAsync() => ReportAsync("Hugo Bernard");

        async Task ReportAsync(string name)
        {
            await OpenCardAsync(name);
            await PressAsync("Report_Action");
            await PressAsync("Report_Reason_Spam");
            await PressAsync("Global_Validate");
            await SeeAsync("Report_Sent_Body");
        }
    }

    [AvaloniaFact]
    public async Task Each_button_says_whom_it_is_about_and_who_only_asks_can_be_blocked()
    {
        await OpenContactsAsync("lea");
        Assert.Equal("Écrire à Camille Roux", AutomationProperties.GetName((await FirstRowAsync())._chatButton));
        await PressAsync(Pending);
        Assert.Equal("Accepter, Samir Haddad", AutomationProperties.GetName((await FirstRowAsync())._acceptButton));

        (await FirstRowAsync())._rowButton.RaiseEvent(new(Button.ClickEvent));
        await PressAsync("MenuContacts_Action_Block");
        PressAnswer(await SeeAsync<PopupConfirm>());
        Assert.DoesNotContain("Samir Haddad", await NamesAsync());
        await app.menuManager.OpenAsync<MenuBlockedContacts>();
        Assert.Contains("Samir Haddad", await NamesAsync());

        async Task<ContactRow> FirstRowAsync() => (await SeeAsync<MenuContacts>()).FindDescendantOfType<ContactRow>()!;
    }

    [AvaloniaFact]
    public async Task What_fails_is_told_even_after_the_screen_has_gone_and_never_looks_empty()
    {
        await OpenContactsAsync("lea");
        using (server.Cut("GET /api/"))
        {
            await PressAsync(Pending);
            await SeeAsync("Social_Error_Generic");
            Assert.False(Sees("MenuContacts_Empty_Pending"));
        }
        await PressAsync("Global_Retry");
        await PressAsync("MenuContacts_Action_Cancel");
        PressAnswer(await SeeAsync<PopupConfirm>());
        Assert.Equal(["Samir Haddad"], await NamesAsync());

        using (server.Refuse("POST /api/relationships", 409))
        {
            await PressAsync("MenuContacts_Action_Accept");
            await stage.SettleAsync();
            Assert.Null(app.popupManager.topPopup);
        }
        server.Refuse("POST /api/relationships");
        using (server.Hold("POST /api/relationships"))
        {
            await PressAsync("MenuContacts_Action_Decline");
            PressAnswer(await SeeAsync<PopupConfirm>());
            await app.menuManager.GoBackOneTimeAsync();
        }
        await SeeAsync("Social_Error_Generic");
        Assert.IsType<MenuSocial>(app.menuManager.currentMenu);
    }

    [AvaloniaFact]
    public async Task A_shelf_offers_the_contacts_that_are_not_on_it_and_asks_strangers_for_a_friendship()
    {
        await OpenContactsAsync("lea");
        await PressAsync("MenuContacts_Tab_Amis");
        await PressAsync("Ajouter à");
        var screen = await SeeAsync<MenuRelationshipRequest>();
        var offered = screen.GetVisualDescendants().OfType<UserSearchRow>().Select(row => row._nameLabel.Text);
        Assert.Equal(["Camille Roux", "Nadia Lambert", "Paul Moreau"], offered);
        await SearchAsync("PAUL");
        await PressAsync("MenuAddFriend_Add");
        Assert.Equal(["Hugo Bernard", "Inès Faure", "Paul Moreau"], await NamesAsync());
        Assert.Empty(server.Calls("/api/users/search"));

        await PressAsync("Ajouter à");
        await SearchAsync("Garnier");
        Assert.False((await FindAsync<Button>("MenuAddFriend_Row_Blocked")).IsEnabled);
        await SearchAsync("Alix");
        await PressAsync("MenuAddFriend_Add");
        await SeeAsync("MenuAddFriend_Success");
        await PressAsync(Pending);
        Assert.Contains("Alix Martin", await NamesAsync());
    }

    /// <summary>The user is 1. A link is its id, who asked whom, type and state; a higher id is the newer link.</summary>
    [Theory]
    [InlineData("2 3", "1 1>7 ami pending", "3 1>8 ami pending", "2 7>1 ami pending")]
    [InlineData("1 2", "1 7>1 ami pending", "2 7>1 enseignant pending")]
    [InlineData("2", "1 1>7 tuteur pending", "2 1>7 aidant pending")]
    [InlineData("1", "1 1>7 aidant accepted", "2 7>1 aidant accepted", "3 7>1 ami accepted")]
    [InlineData("1 2", "1 1>0 ami accepted", "2 1>0 ami accepted")]
    public void One_row_stands_for_a_person_and_a_kind_of_request(string kept, params string[] links)
    {
        var records = links.Select(link => link.Split(' ', '>')).Select(part => new Relationship(new()
        {
            ["id"] = part[0],
            ["from_user_id"] = part[1],
            ["to_user_id"] = part[2],
            ["type"] = part[3],
            ["status"] = part[4],
            ["created_at"] = $"2025-03-0{part[0]}T10:00:00Z",
        }));

        Assert.Equal(kept, string.Join(' ', ContactLists.DedupByOtherUser(records, 1).Select(link => link.Id)));
    }

    /// <summary>The answer that bears the same words as the question.</summary>
    private static void PressAnswer(PopupConfirm question) => question._valid.RaiseEvent(new(Button.ClickEvent));

    private async Task OpenContactsAsync(string pseudo)
    {
        await OpenAsAsync(pseudo);
        await app.menuManager.OpenAsync<MenuSocial>();
        await PressAsync("MenuSocial_Contacts");
        await SeeAsync<MenuContacts>();
    }

    private async Task OpenCardAsync(string row)
    {
        await SeeAsync<MenuContacts>();
        await PressAsync(AutomationProperties.GetName(await FindAsync<Button>(row, button => button.Classes.Contains("row")))!);
        await SeeAsync<PopupContactDetail>();
    }

    private async Task SearchAsync(string query)
    {
        var screen = await SeeAsync<MenuRelationshipRequest>();
        await FillAsync(AutomationProperties.GetName(screen._searchInput)!, query);
        PressKey(PhysicalKey.Enter);
        await stage.SettleAsync();
    }

    private async Task<List<string?>> NamesAsync()
    {
        await stage.SettleAsync();
        return [.. app.menuManager.currentMenu!.GetVisualDescendants().OfType<ContactRow>().Select(row => row._nameLabel.Text)];
    }
}
