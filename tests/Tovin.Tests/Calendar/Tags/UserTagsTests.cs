/*
 * Checks the store of tags and categories: how a refresh merges a new list into the known one, how
 * tags are looked up and summed, and which deletions are reported. Each test starts from three
 * tags in two categories and collects the ids of deleted tags in a list.
 */
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

public class UserTagsTests
{
    private readonly UserTags _tags = new();
    private readonly List<string?> _deleted = [];

    public UserTagsTests()
    {
        _tags.Refresh(
            Tags("""[{"id": 1, "category_id": 3, "label": "Sport", "color": "#ff0000", "energy_points": -2}, {"id": 2, "category_id": 3, "label": "SPORT", "color": "red"}, {"id": 5, "category_id": 4, "label": "Work"}]"""),
            Categories("""[{"id": 3, "name": "Body"}, {"id": 4, "name": "Mind"}]"""));
        // Listens after the first refresh, so the list holds what the tests themselves delete.
        _tags.onTagDeleted.Listen(new Lifetime(), tag => _deleted.Add(tag.id));
    }

    [AvaloniaFact]
    public void A_refresh_keeps_known_tags_and_reports_those_that_have_gone()
    {
        var sport = _tags.GetTagFromId("1")!;

        _tags.Refresh(Tags("""[{"id": 9, "label": "New"}, {"id": 1, "label": "Yoga"}]"""), null);

        // Known tags keep their place and new ones follow, whatever the order of the answer.
        Assert.Equal(["Yoga", "New"], _tags.tagList.Select(tag => tag.label));
        Assert.Same(sport, _tags.tagList[0]);
        // Tags that have gone are taken out from the back, hence 5 before 2.
        Assert.Equal(["5", "2"], _deleted);
        Assert.Equal(2, _tags.categoryList.Count); // their fetch had failed
        // One entry without an id refuses the whole list, so the valid new label beside it is not
        // taken over either.
        Assert.Throws<FormatException>(() => _tags.Refresh(Tags("""[{"id": 1, "label": "X"}, {"label": "no id"}]"""), null));
        Assert.Equal("Yoga", sport.label);
    }

    [AvaloniaFact]
    public void Tags_are_found_summed_and_removed_with_their_category()
    {
        // An id counts as often as it is given, 2 × -2 = -4, and an unknown one adds nothing.
        Assert.Equal(-4, _tags.GetTagsEnergy(["1", "1", "99"]));
        Assert.Equal("Sport, Work", _tags.GetTagsAsString(["1", "99", "5"]));
        // Case is ignored, and of "Sport" and "SPORT" the first one wins.
        Assert.Equal("1", _tags.GetTagFromName("sport")!.id);
        Assert.Null(_tags.GetTagFromName(""));
        Assert.Null(_tags.GetTagFromNameInCategory("Sport", "4"));

        _tags.RemoveCategory(_tags.GetCategoryFromName("Body")!);

        // Both tags of the category are reported, again from the back.
        Assert.Equal(["2", "1"], _deleted);
        Assert.Equal("5", Assert.Single(_tags.tagList).id);
    }

    /// <summary>
    /// Answer.List gives a function that reads a list, which is then called with the parsed JSON.
    /// </summary>
    private static List<UserTags.Tag> Tags(string json) => Answer.List(dic => new UserTags.Tag(dic))(JSON.Deserialize(json));

    private static List<UserTags.Category> Categories(string json) => Answer.List(dic => new UserTags.Category(dic))(JSON.Deserialize(json));
}
