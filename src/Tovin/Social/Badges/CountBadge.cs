using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>
/// A small count on a button, hidden at 0. It asks the server while it is in the window: every minute, after every push, and when
/// it is told to. Without an answer it stays as it is.
/// </summary>
public abstract class CountBadge : ContentControl
{
    private readonly string _spokenId;
    private Latest? _fetch;

    /// <param name="spokenId">What a screen reader says of the count, together with the button.</param>
    protected CountBadge(Signal refreshRequested, string spokenId)
    {
        _spokenId = spokenId;
        Classes.Add("count");
        (IsVisible, IsHitTestVisible) = (false, false);
        this.WhileAttached(lifetime =>
        {
            _fetch = new Latest(lifetime);
            AppManager.instance?.onMinute.Listen(lifetime, Refresh);
            PushDispatcher.OnIncoming.Listen(lifetime, Refresh);
            refreshRequested.Listen(lifetime, Refresh);
            ApplyCount(0);
            Refresh();
        });
    }

    protected override Type StyleKeyOverride => typeof(ContentControl);

    public void Refresh()
    {
        if (AppManager.instance?.userManager.userId > 0)
            _fetch?.Run(FetchAsync);
    }

    public void ApplyCount(int total)
    {
        IsVisible = total > 0;
        Content = total > 99 ? "99+" : $"{total}";
        if (this.FindAncestorOfType<Button>() is { } button)
            AccessibleElement.Ensure(button).valueGetter = () => total > 0 ? string.Format(L.Get(_spokenId), total) : null;
    }

    /// <summary>None when the server has not told it.</summary>
    protected abstract Task<int?> CountAsync(CancellationToken cancellation);

    private async Task FetchAsync(CancellationToken cancellation)
    {
        if (await CountAsync(cancellation) is { } total)
            ApplyCount(total);
    }
}
