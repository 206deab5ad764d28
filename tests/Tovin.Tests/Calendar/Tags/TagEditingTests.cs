/*
 * Goes through the tag popups as a user does, by pressing named buttons and filling in fields,
 * against a server that can be told to refuse requests. The first test starts from the event
 * editor and follows tags that are deleted and made while it is open. The other two open a chooser
 * directly and catch what it hands back through onValidPopup.
 */
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

public sealed class TagEditingTests : EditorTest
{
    private UserTags tags => app.userManager.tags;

    [AvaloniaFact]
    public async Task Tags_are_made_and_deleted_from_an_open_editor_which_follows()
    {
        await OpenAsAsync();
        var exam = (await FetchAsync("Examen de statistiques"))[0];
        // The energy that must remain once the points of the tag are taken out of the event's sum.
        var left = exam.plannedEnergy - tags.GetTagFromName("Examen")!.energy;
        await EditAsync(exam);
        await PressAsync(Id + "Tab_Energy");
        await PressAsync("Tags, Examen");
        await PressAsync("PopupTags_Manage");
        await PressAsync("Examen  −5");
        await PressAsync("PopupEditTag_Delete");
        await PressAsync(Id + "Delete_Valid");
        await SeeAsync<PopupTagCategories>();
        // Deleting the tag reaches the event in the open editor: it loses both the tag and its
        // points.
        Assert.Equal((0, left), (exam.tags!.Count, exam.plannedEnergy));

        await PressAsync("PopupTagCategories_Add");
        // A category of this name exists, so saving has to show an error and keep the popup open
        // for another name.
        await FillAsync("PopupEditTag_Name", "Repos");
        await PressAsync("Global_Save");
        await SeeAsync("PopupEditTagCategory_Error_Already");
        await FillAsync("PopupEditTag_Name", "Oraux");
        await PressAsync("Global_Save");
        await PressAsync("Ajouter un tag, Oraux");
        await FillAsync("PopupEditTag_Name", "Exposé");
        // The refusal ends with this block, and the filled-in popup must survive it so that saving
        // can be tried again.
        using (server.Refuse("POST /api/tags"))
        {
            await PressAsync("Global_Save");
            await SeeAsync("Global_Error");
        }
        await PressAsync("Global_Save", times: 2);
        await PressAsync("PopupTagCategories_Done");
        await PressAsync("Oraux / Exposé");
        await PressAsync("Global_Validate");
        await SaveAsync();

        // Tags and event are fetched again, so the checks below see what the server has stored and
        // not what the editor still holds.
        await tags.FetchTagsAsync();
        exam = (await FetchAsync("Examen de statistiques"))[0];
        // Exactly one tag of this name may exist, though its saving was tried more than once.
        Assert.Equal([Assert.Single(tags.tagList, tag => tag.label == "Exposé").id], exam.tags);
        Assert.Equal(left, exam.plannedEnergy);
    }

    [AvaloniaFact]
    public async Task A_chooser_without_the_tags_hands_back_nothing_until_they_have_come()
    {
        Open();
        // Must come before the sign-in, which would otherwise bring the tags.
        server.Refuse("GET /api/tags");
        await stage.SignInAsync();
        var ids = (await FetchAsync("Examen de statistiques"))[0].tags!;
        List<string>? chosen = null;
        var chooser = app.popupManager.OpenPopup<PopupTags>();
        // No tag has the id 404, so it has to drop out of the result once the tags are there.
        chooser.Init(["404", .. ids]);
        chooser.onValidPopup += result => chosen = result;
        await SeeAsync("Social_Error_Generic");
        // Missing tags must not look like an empty list. With the button enabled, the user could
        // hand back a choice made without them.
        Assert.False(Sees("PopupTags_Empty") || (await FindAsync<Avalonia.Controls.Button>("Global_Validate")).IsEnabled);

        server.Mend();
        await PressAsync("Global_Retry");
        await PressAsync("Global_Validate");
        Assert.Equal(ids, chosen);
    }

    [AvaloniaFact]
    public async Task A_tag_that_only_some_events_have_stays_so_until_it_is_pressed()
    {
        await OpenAsAsync();
        // The names tell how often each tag is pressed below.
        var (once, twice, never) = (tags.GetTagFromName("Sport")!.id, tags.GetTagFromName("Nature")!.id, tags.GetTagFromName("Sieste")!.id);
        (Dictionary<string, bool> Selection, bool ForSeries) answer = default;
        var chooser = app.popupManager.OpenPopup<PopupGroupedTags>();
        chooser.Init(PopupGroupedTags.GetMixedSelection([once], [once, twice, never]), recurrence: true);
        chooser.onValidPopup += (selection, forSeries) => answer = (selection, forSeries);
        foreach (var label in new[] { "Sport", "Nature", "Nature" })
            await PressAsync("Repos / " + label);
        // As the events belong to a series, this leads to a question about its extent and not
        // straight to the answer.
        await PressAsync("Global_Validate");
        await PressAsync("PopupConfirm_ApplyRecurrentTag_Series");
        // The tag pressed twice is missing from the answer, while the one left alone is still in
        // it, with another value than the one pressed once.
        Assert.Equal(new() { [once] = false, [never] = true }, answer.Selection);
        Assert.True(answer.ForSeries);
    }
}
