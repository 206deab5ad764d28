namespace Tovin.Guides;

/// <summary>The themes by which the user switches guides on again.</summary>
public static class GuideGroups
{
    /// <summary>Takes every guide that no other group names.</summary>
    public static readonly Group OTHER = new("Other", []);

    public static readonly IReadOnlyList<Group> all =
    [
        new("FirstSteps", ["first_launch", "import_agenda", "widgets"]),
        new("Agenda", ["agenda"]),
        new("Social", ["social", "prerecorded"]),
        new("Emergency", ["emergency"]),
        new("Infos", ["my_infos", "campus_infos", "useful_apps"]),
        new("Orga", ["todo_lists", "time_timer", "activity_report"]),
        new("Care", ["day_review", "my_energy", "ambiances", "sensors", "reflexive_time", "garden"]),
    ];

    public sealed record Group(string key, string[] guideIds)
    {
        public string label => L.Get("GuideGroup_" + key);
    }

    /// <summary>The groups that have any of these guides, each with its own.</summary>
    public static List<(Group group, List<AppGuide> guides)> Served(IEnumerable<AppGuide>? guides)
    {
        var byGroup = (guides ?? []).ToLookup(guide => all.FirstOrDefault(group => group.guideIds.Contains(guide.id), OTHER));
        return [.. all.Append(OTHER).Where(byGroup.Contains).Select(group => (group, byGroup[group].ToList()))];
    }
}
