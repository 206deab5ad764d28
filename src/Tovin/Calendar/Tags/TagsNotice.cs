namespace Tovin.Calendar;

internal static class TagsNotice
{
    /// <summary>Does something once the tags are there, and stands in for them until then: an empty list would take them off the events.</summary>
    public static void WhenTagsLoaded(this ListNotice notice, Lifetime lifetime, Action show) => lifetime.Run(async () =>
    {
        var tags = AppManager.instance!.userManager.tags;
        if (!tags.isLoaded)
        {
            notice.Show("Global_Loading");
            await tags.FetchTagsAsync();
        }
        if (lifetime.hasEnded)
            return;
        if (!tags.isLoaded)
        {
            notice.ShowFailure(() => notice.WhenTagsLoaded(lifetime, show));
            return;
        }
        notice.Hide();
        show();
    });
}
