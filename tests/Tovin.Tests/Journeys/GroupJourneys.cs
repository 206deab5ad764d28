/*
 * Walks through the groups as one who makes them and as one who is a member only. Both tests start
 * with OpenGroupsAsync and lead the server through failure and recovery, so each refused step is
 * followed by the same step succeeding. Which rules are in force at a given press depends on the
 * last Refuse, Cut, Let or Mend before it, so their order matters.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Social;

namespace Tovin.Tests.Journeys;

/// <summary>Groups are made, renamed, filled, left and deleted, and what fails says so.</summary>
public class GroupJourneys : Journey
{
    [AvaloniaFact]
    public async Task A_group_is_made_renamed_filled_and_deleted()
    {
        await OpenGroupsAsync();
        await PressAsync("MenuGroups_Create");
        await FillAsync("MenuGroupCreate_Name", " Révisions ");
        await PressAsync("Hugo Bernard");
        await PressAsync("Inès Faure");
        // Refuses the making itself. The form must stay open with its entries, because the next
        // press sends them again.
        server.Refuse("POST /api/groups");
        await PressAsync("MenuGroupCreate_Submit");
        await SeeAsync("Social_Error_Generic");

        server.Mend();
        // Starts the count below at zero, without the refused attempt.
        server.ForgetCalls();
        // The slash at the end spares the making and refuses what lies below a group: adding its
        // members.
        server.Refuse("POST /api/groups/");
        await PressAsync("MenuGroupCreate_Submit", times: 2);
        await SeeAsync("mais 2 personne");
        await PressAsync("Global_Ok");
        await SeeAsync<MenuGroupDetail>();
        // One call makes the group and two try to add members, although the button was pressed
        // twice. Neither friend is listed, as both were refused, and the one who made the group is
        // not offered to leave it.
        Assert.Equal((3, false, false), (server.Calls("POST /api/groups").Count, Sees("Hugo Bernard"), Sees("MenuGroupDetail_Leave")));

        server.Mend();
        await PressAsync("MenuGroupDetail_AddMember");
        await PressAsync("MenuAddFriend_Add");
        await PassAsync(TimeSpan.Zero);
        // Goes back step by step until the group is on top with no popup over it, however many
        // screens adding has left open.
        while (app.popupManager.topPopup != null || app.menuManager.currentMenu is not MenuGroupDetail)
        {
            PressKey(PhysicalKey.Escape);
            await PassAsync(TimeSpan.Zero);
        }
        await PressAsync("MenuGroupDetail_Edit");
        await FillAsync("MenuGroupCreate_Name", "Partiels");
        PressKey(PhysicalKey.Enter);
        await SeeAsync<MenuGroupDetail>();
        PressKey(PhysicalKey.Escape);
        await SeeAsync<MenuGroups>();
        // "Les copains" is there from the start; the new group must be the only other one.
        var made = Assert.Single((await new WebServiceApiGroupsList(Group.TYPE_FRIENDS, 100, 0).ReadAsync())!.items, group => group.Name != "Les copains");
        // Two members: the maker and the one friend added after the server was mended.
        Assert.Equal(("Partiels", 2), (made.Name, made.MemberCount));

        await PressAsync("Partiels");
        await SeeAsync("MenuConversation_Empty");
        await PressAsync("MenuConversation_Settings");
        await PressAsync("MenuGroupDetail_Delete");
        // The question has a button with the same label as the sheet, so it must be open before
        // the second press.
        await SeeAsync<PopupConfirm>();
        await PressAsync("MenuGroupDetail_Delete");
        await SeeAsync<MenuGroups>();
        Assert.False(Sees("Partiels"));
    }

    [AvaloniaFact]
    public async Task A_member_mutes_a_group_and_leaves_it()
    {
        await OpenGroupsAsync();
        server.Cut("GET /api/groups");
        await PressAsync("MenuGroups_Filter_Thematiques");
        await SeeAsync("Social_Error_Generic");
        server.Let("GET /api/groups");
        // Set now but felt later: PUT when muting, DELETE when leaving.
        server.Refuse("PUT");
        server.Refuse("DELETE");
        await PressAsync("Global_Retry");
        await SeeAsync("Club photo");
        Assert.False(Sees("Les copains"));

        await PressAsync("Club photo");
        await PressAsync("MenuConversation_Settings");
        var sheet = await SeeAsync<MenuGroupDetail>();
        // These are for those who run a group or a course; a mere member must see none of them.
        Assert.DoesNotContain(["MenuGroupDetail_Edit", "MenuGroupDetail_AddMember", "MenuGroupDetail_Delete", "MenuMyCourses_OpenDiscussion"], Sees);
        await PressAsync("MenuGroupDetail_Mute_Label");
        await PressAsync("Global_Ok");
        // The press had turned the switch; after the refusal it must be back where it was.
        Assert.True(sheet._muteToggle.IsChecked);
        await LeaveAsync();
        await PressAsync("Global_Ok");

        server.Mend();
        await PressAsync("MenuGroupDetail_Mute_Label");
        await PassAsync(TimeSpan.Zero);
        // The conversation below has to know of the change made on the sheet, without being opened
        // anew.
        PressKey(PhysicalKey.Escape);
        await SeeAsync("MenuConversation_Mute_Off");
        await PressAsync("MenuConversation_Settings");
        await LeaveAsync();
        await SeeAsync<MenuGroups>();
        Assert.False(Sees("Club photo"));
    }

    private async Task LeaveAsync()
    {
        await PressAsync("MenuGroupDetail_Leave");
        await SeeAsync("MenuGroupDetail_Leave_Confirm_Title");
        await PressAsync("MenuGroupDetail_Leave");
    }

    private async Task OpenGroupsAsync()
    {
        await StartAsAsync("lea");
        await PressAsync("Social");
        await PressAsync("MenuSocial_Groups");
        await SeeAsync<MenuGroups>();
    }
}
