using Avalonia;
using Avalonia.Controls.ApplicationLifetimes;

namespace Tovin.Device;

/// <summary>Opens addresses in the user's browser. They come from other people, so only web pages are let through.</summary>
public static class WebLink
{
    /// <summary>Hands an address to the user's browser. Tests put one of their own here.</summary>
    public static Func<Uri, Task<bool>> browser { get; set; } = address =>
        Application.Current?.ApplicationLifetime is IClassicDesktopStyleApplicationLifetime { MainWindow: { } window }
            ? window.Launcher.LaunchUriAsync(address)
            : Task.FromResult(false);

    /// <param name="allowCalendar">Also lets a "webcal" address through, which the calendar program takes.</param>
    /// <returns>False when the address is no web address or nothing opens it.</returns>
    public static async Task<bool> OpenAsync(string? address, bool allowCalendar = false)
    {
        if (!TryRead(address, allowCalendar, out var uri))
            return false;
        try
        {
            return await browser(uri);
        }
        catch (Exception error)
        {
            AppLog.Warning("No program opens web addresses.", error);
            return false;
        }
    }

    /// <summary>An address as people write it, with accents in place of their codes.</summary>
    public static string? GetReadable(string? address) =>
        TryRead(address, true, out var uri) ? uri.GetComponents(UriComponents.AbsoluteUri, UriFormat.SafeUnescaped) : address;

    internal static bool TryRead(string? address, bool allowCalendar, out Uri uri) =>
        Uri.TryCreate(address?.Trim(), UriKind.Absolute, out uri!)
        && (uri.Scheme == Uri.UriSchemeHttps || uri.Scheme == Uri.UriSchemeHttp || allowCalendar && uri.Scheme == "webcal")
        && uri.Host.Length > 0;
}
