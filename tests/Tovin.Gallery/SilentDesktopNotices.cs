namespace Tovin.Gallery;

/// <summary>Keeps the notices in a list instead of showing them.</summary>
public sealed class SilentDesktopNotices : IDesktopNotices
{
    public List<Notice> notices { get; } = [];

    /// <summary>Without it, this is a desktop that cannot show notices.</summary>
    public bool hasService { get; set; } = true;

    public Task<bool> ShowAsync(Notice notice, Lifetime shown)
    {
        if (hasService)
        {
            notices.Add(notice);
            shown.OnEnd(() => notices.Remove(notice));
        }
        return Task.FromResult(hasService);
    }

    public Task WithdrawAllAsync()
    {
        notices.Clear();
        return Task.CompletedTask;
    }
}
