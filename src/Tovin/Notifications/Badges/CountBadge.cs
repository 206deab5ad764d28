using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Notifications;

/// <summary>A small count on a button, hidden at 0.</summary>
public abstract class CountBadge : ContentControl
{
    private readonly string _spokenId;

    /// <param name="spokenId">What a screen reader says of the count, together with the button.</param>
    protected CountBadge(ServerCount count, string spokenId)
    {
        _spokenId = spokenId;
        Classes.Add("count");
        (IsVisible, IsHitTestVisible) = (false, false);
        this.WhileAttached(lifetime => count.Show(lifetime, () => ApplyCount(count.total)));
    }

    protected override Type StyleKeyOverride => typeof(ContentControl);

    public void ApplyCount(int total)
    {
        IsVisible = total > 0;
        Content = total > 99 ? "99+" : $"{total}";
        if (this.FindAncestorOfType<Button>() is { } button)
            AccessibleElement.Ensure(button).valueGetter = () => total > 0 ? string.Format(L.Get(_spokenId), total) : null;
    }
}
