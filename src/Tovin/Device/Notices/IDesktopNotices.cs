namespace Tovin.Device;

/// <summary>A few plain words for the user, wherever he or she is looking. An urgent one stays until it is answered.</summary>
public sealed record Notice(string title, string body, bool isUrgent, Action onClicked);

/// <summary>The desktop's own place for notices. For the UI thread, where clicks are told too.</summary>
public interface IDesktopNotices
{
    /// <summary>That of this computer. Tests replace it.</summary>
    static IDesktopNotices current { get; set; } = OperatingSystem.IsLinux() ? new LinuxDesktopNotices() : new SdlDesktopNotices();

    /// <summary>
    /// Shows a notice until its lifetime ends. False when it must be shown in the window as well:
    /// the desktop has no service for notices, or does not hold an urgent one.
    /// </summary>
    Task<bool> ShowAsync(Notice notice, Lifetime shown);

    /// <summary>Takes back every notice that stands there now, also those of earlier runs as far as the desktop lets it.</summary>
    Task WithdrawAllAsync();
}
