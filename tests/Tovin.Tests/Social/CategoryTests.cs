using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.VisualTree;
using Tovin.Social;

namespace Tovin.Tests.Social;

/// <summary>The categories of contacts and groups, and the badges that come of them.</summary>
public class CategoryTests : ProgramTest
{
    private const string Contacts = "/api/me/contact-categories";

    [AvaloniaFact]
    public async Task The_editor_keeps_what_was_typed_until_one_category_is_made()
    {
        await OpenCategoriesAsync();
        await PressAsync("MenuContactCategories_Create");
        await PressAsync("Global_Save");
        await SeeAsync("PopupEditContactCategory_Error_Empty");
        await FillAsync("PopupEditContactCategory_Name", "covoiturage");
        await PressAsync("Global_Save");
        await SeeAsync("PopupEditContactCategory_Error_Already");
        await FillAsync("PopupEditContactCategory_Name", " Chorale {0} 🎵 ");
        using (server.Refuse("POST " + Contacts))
        {
            await PressAsync("Global_Save");
            await SeeAsync("Social_Error_Generic");
        }
        server.ForgetCalls();
        await PressAsync("Global_Save", times: 2);
        await SeeAsync<MenuContactCategories>();
        Assert.Single(server.Calls("POST " + Contacts));

        Press(RowOf("Chorale {0} 🎵")._deleteButton);
        await SeeAsync("«\u00a0Chorale {0} 🎵\u00a0»");
        await PressAsync("MenuContactCategories_Delete");
        Assert.Equal(["Covoiturage", "Admin"], (await NamesAsync()).TakeLast(2));
    }

    [AvaloniaFact]
    public async Task Quick_moves_end_in_the_last_order_and_the_keyboard_follows_the_row()
    {
        await OpenCategoriesAsync();
        using (server.Hold("PUT " + Contacts))
        {
            RowOf("Enseignants")._upButton.Focus();
            for (var moves = 0; moves < 3; moves++)
                PressKey(PhysicalKey.Enter);
            Assert.True(RowOf("Enseignants")._downButton.IsFocused); // the place of "all" is not to be had
            await PressAsync("MenuCategories_Tab_Groups");
            Assert.Empty(Rows);
        }
        Assert.Equal(["Tous", "Projets"], await NamesAsync());
        await PressAsync("MenuCategories_Tab_Contacts");

        Assert.Equal(["Tous", "Enseignants", "En attente", "Urgence", "Amis", "Référents", "Covoiturage", "Admin"], await NamesAsync());
        Assert.Equal(2, server.Calls("PUT " + Contacts).Count);
        Assert.False(RowOf("Covoiturage")._downButton.IsEnabled);
    }

    [AvaloniaFact]
    public async Task A_row_is_moved_with_the_mouse_while_the_list_comes_again_and_the_keyboard_follows_it()
    {
        await OpenCategoriesAsync();
        var place = (await NamesAsync()).IndexOf("Enseignants");
        server.Hold("GET " + Contacts);
        app.menuManager.GetInCurrent<MenuContactCategories>()!.Refresh();
        await PressAcrossAnswerAsync(AccessibleElement.Ensure(RowOf("Enseignants")._upButton).runtimeLabel!);
        Assert.Equal((place - 1, true), ((await NamesAsync()).IndexOf("Enseignants"), RowOf("Enseignants")._upButton.IsFocused));
    }

    [AvaloniaFact]
    public async Task Badges_follow_their_switches_and_the_next_user_starts_without_the_categories()
    {
        await OpenCategoriesAsync();
        var ids = Rows.Select(row => row.Data!.Id).Append(9999).ToList();
        Assert.Equal(["Covoiturage", "Urgence", "Admin"], Badges());

        foreach (var name in new[] { "Amis", "Urgence", "Admin" })
        {
            Press(RowOf(name)._renameButton);
            await PressAsync("PopupEditContactCategory_ShowBadge");
            await PressAsync("Global_Save");
            await SeeAsync<MenuContactCategories>();
        }
        Assert.Equal(["Amis", "Covoiturage"], Badges());
        Assert.Equal([false, false], server.Calls("PATCH " + Contacts).Select(call => call.body.Contains("name")));

        await app.LeaveAccountAsync();
        await stage.SignInAsync("hugo");
        Assert.Equal(["Urgence"], Badges());

        IEnumerable<string> Badges() => RoleBadge.Badges("tuteur", ["teacher", "admin"], ids).Select(badge => badge.Label);
    }

    [Theory]
    [InlineData("#FFFFA0", true)]
    [InlineData("#808080", true)]
    [InlineData("#367F8F", false)]
    [InlineData("#000060", false)]
    public void The_ink_of_a_badge_is_the_one_that_reads_better(string ground, bool isDark) =>
        Assert.Equal(isDark ? RoleBadge.INK_DARK : Colors.White, RoleBadge.InkOn(Color.Parse(ground)));

    private IEnumerable<CategoryRow> Rows => window.GetVisualDescendants().OfType<CategoryRow>();

    private static void Press(Button button) => button.RaiseEvent(new(Button.ClickEvent));

    private CategoryRow RowOf(string name) => Rows.Single(row => row.Data!.DisplayName == name);

    private async Task OpenCategoriesAsync()
    {
        await Open(new Size(430, 1400)).SignInAsync();
        await app.menuManager.OpenAsync<MenuSocial>();
        await PressAsync("MenuSocialSettings_Title");
        await PressAsync("MenuSocialSettings_Categories");
        await SeeAsync<MenuContactCategories>();
    }

    private async Task<List<string?>> NamesAsync()
    {
        await stage.SettleAsync();
        return [.. Rows.Select(row => row.Data!.DisplayName)];
    }
}
