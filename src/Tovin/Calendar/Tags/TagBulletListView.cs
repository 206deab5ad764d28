using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Calendar;

/// <summary>The tags of an event as a row of dots.</summary>
public class TagBulletListView : StackPanel
{
    public TagBulletListView() => (Orientation, Spacing) = (Orientation.Horizontal, 4);

    /// <summary>Ids that nobody knows are left out.</summary>
    public void Init(IEnumerable<string>? tagIds)
    {
        Children.Clear();
        foreach (var tag in AppManager.instance!.userManager.tags.GetTags(tagIds))
        {
            var bullet = new TagBulletView();
            bullet.Init(tag);
            Children.Add(bullet);
        }
    }
}
