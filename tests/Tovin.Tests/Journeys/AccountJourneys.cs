/*
 * Takes a user from registration or an invitation through the questionnaire to the home screen, by
 * filling fields and pressing buttons in a headless window. SeeAsync waits for a text or a screen
 * between the steps, so their order is the one a user follows. Where the server has to fail or
 * give made-up answers, UseOtherServerAsync comes before the app starts, and the test then steers
 * what server does. CheckTools holds the tools that the chosen answers must leave visible, before
 * and after a restart.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Calendar;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Tests.Journeys;

/// <summary>How somebody gets an account and finds the home screen that suits him or her.</summary>
public sealed class AccountJourneys : Journey
{
    [AvaloniaFact]
    public async Task Registration_says_what_is_wrong_and_leads_to_the_questionnaire()
    {
        Start();
        await PressAsync("MenuLogin_Register");
        var form = await SeeAsync<MenuRegister>();
        // The form keeps its fields between rows, so filling one field clears one error and
        // uncovers the next. "court" against "Court" differs only in case and is still not the
        // same; once both match, the password is found too weak.
        foreach (var (field, text, answer) in new[]
        {
            ("MenuRegister_Pseudo", "LEA", "MenuRegister_Error_NoEmail"),
            ("MenuRegister_Email", "Zoe@", "MenuRegister_Error_BadEmail"),
            ("MenuRegister_Email", " Zoe@Example.org ", "MenuRegister_Error_NoPass"),
            ("MenuRegister_Password", "court", "MenuRegister_Error_NoConfirm"),
            ("MenuRegister_Confirm", "Court", "MenuRegister_Error_PassNotSame"),
            ("MenuRegister_Confirm", "court", "MenuActivation_Error_WeakPass"),
        })
        {
            await FillAsync(field, text);
            await PressAsync("MenuRegister_Register");
            await SeeAsync(answer);
        }
        // Both password fields have to change, or the mismatch would be reported again. Only now,
        // with everything else in order, is the pseudo refused as taken.
        await FillAsync("MenuRegister_Password", "motdepasse");
        await FillAsync("MenuRegister_Confirm", "motdepasse");
        await PressAsync("MenuRegister_Register");
        await SeeAsync("MenuRegister_Error_PseudoTaken");
        Assert.Equal(("LEA", "motdepasse"), (form._pseudo.inputField.Text, form._confirm.inputField.Text));

        await FillAsync("MenuRegister_Pseudo", "zoe");
        await PressAsync("MenuRegister_Register");
        await PressAsync("Global_Ok");
        Assert.Equal("zoe@example.org", (await SeeAsync<MenuLogin>())._email.inputField.Text);
        await browser.GetAsync(ReadLink());
        await FillAsync("MenuLogin_Password", "motdepasse");
        await PressAsync("MenuLogin_Login");
        await SeeAsync<MenuQuestions>();
    }

    [AvaloniaFact]
    public async Task Invitation_opens_an_account_once()
    {
        Start();
        await PressAsync("MenuLogin_ActivateInvite");
        // One letter short of the token that works further down.
        await FillAsync("MenuActivation_Token", "INVITATIO");
        await PressAsync("MenuActivation_PeekButton");
        await SeeAsync("MenuActivation_Error_TokenInvalid");
        await FillAsync("MenuActivation_Token", " INVITATION ");
        await PressAsync("MenuActivation_PeekButton");
        await SeeAsync("Manon Delorme (manon@example.org)");
        // Password and pseudo are both unusable here. The weak password is reported first, and the
        // taken pseudo only once the password is good.
        await FillAsync("MenuActivation_Password", "court");
        await FillAsync("MenuActivation_Pseudo", "lea");
        await PressAsync("MenuActivation_ActivateButton");
        await SeeAsync("MenuActivation_Error_WeakPass");
        await FillAsync("MenuActivation_Password", "motdepasse");
        await PressAsync("MenuActivation_ActivateButton");
        await SeeAsync("MenuRegister_Error_PseudoTaken");
        // A blank pseudo is no error: the first name on the invitation, Manon, takes its place.
        await FillAsync("MenuActivation_Pseudo", " ");
        await PressAsync("MenuActivation_ActivateButton");

        await SeeAsync<MenuQuestions>();
        Assert.Equal("Manon", app.userManager.profile.Pseudo);
    }

    [AvaloniaFact]
    public async Task Answers_choose_the_tools_and_wait_for_the_server()
    {
        await UseOtherServerAsync();
        Start();
        await SignInAsync("nouveau");
        var questions = await SeeAsync<MenuQuestions>();
        // There is no page before the first, so this key must change nothing; otherwise the first
        // Enter would not lead to 2/7.
        PressKey(PhysicalKey.ArrowLeft);
        // Enter turns one page: page 1 leads to "2/7", and the last round shows "7/7" when
        // pageCount is 7. The written 7 has to follow pageCount if a page is added.
        for (var page = 1; page < questions.pageCount; page++)
        {
            PressKey(PhysicalKey.Enter);
            await SeeAsync($"{page + 1}/7");
        }
        // Cut before the answers are validated, so the thanks and the tools must come from what
        // the app keeps itself.
        server.Cut();
        await PressAsync("MenuQuestions_Wish_campus_info");
        await PressAsync("Global_Validate");
        await SeeAsync("PopupQuestionsDone_Body_Thanks");
        await PressAsync("Global_Ok");
        await SeeAsync<MenuHome>();
        CheckTools();

        End();
        server.Mend();
        // Forgets attempts made while the server was cut, so that the single PUT counted below is
        // the one from after the restart.
        server.ForgetCalls();
        Start();
        await SeeAsync<MenuHome>();
        CheckTools();
        Assert.Single(server.Calls("PUT /api/me/onboarding"));
        Assert.False(PlayerPrefs.HasKey(app.account.KeyOf("PendingOnboarding")));

        await PressAsync("MenuHome_Settings", times: 2);
        await PressAsync("PopupParameters_Questions");
        await SeeAsync("MenuQuestions_Title_Revisit");
        // Two quick presses may turn only one page: 2/7 is expected, not 3/7.
        await PressAsync("Global_Next", times: 2);
        await SeeAsync("2/7");
        await PressAsync("MenuQuestions_Quit");
        await PressAsync("MenuQuestions_Quit");
        await SeeAsync<MenuHome>();
        CheckTools();
        // Still the one PUT since the restart: leaving the questionnaire without validating sends
        // nothing.
        Assert.Single(server.Calls("PUT /api/me/onboarding"));
    }

    [AvaloniaFact]
    public async Task Lists_of_the_user_outlast_bad_answers_and_go_with_the_session()
    {
        await UseOtherServerAsync();
        server.Answer("GET /api/tags", """[{"id": 1, "label": "Sport"}, {"id": 2, "label": "Cours"}]""");
        await StartAsAsync("lea");
        var deleted = new List<string?>();
        app.userManager.tags.onTagDeleted.Listen(app.lifetime, tag => deleted.Add(tag.label));

        server.Cut("GET /api/tags");
        await app.userManager.tags.FetchTagsAsync();
        // A server error, a text that is not JSON, an object instead of a list, and a list with a
        // missing label and a bare string. None of them may touch the list.
        foreach (var (body, status) in new[] { ("", 500), ("<html>", 200), ("{}", 200), ("""[{"id": 1}, "Cours"]""", 200) })
        {
            server.Answer("GET /api/tags", body, status);
            await app.userManager.tags.FetchTagsAsync();
        }
        Assert.Equal(["Sport", "Cours"], app.userManager.tags.tagList.Select(tag => tag.label));
        server.Answer("GET /api/tags", """[{"id": 2, "label": "Cours"}]""");
        await app.userManager.tags.FetchTagsAsync();
        // One entry in all: the deletion is told once, and the bad answers before it told of none.
        Assert.Equal(["Sport"], deleted);

        app.userManager.Logout();
        Assert.Empty(app.userManager.tags.tagList);
    }

    /// <summary>
    /// Compares the whole set, so one tool too many fails as well as one missing. GetValues sorts
    /// by the enum's values, and the expected list has to keep that order.
    /// </summary>
    private void CheckTools() => Assert.Equal(
        [EViewType.CampusInfos, EViewType.TimeTimer, EViewType.UsefullAppsOrga, EViewType.ReflexiveTime],
        Enum.GetValues<EViewType>().Where(app.favoritesManager.IsVisible));
}
