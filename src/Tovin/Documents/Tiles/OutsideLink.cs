namespace Tovin.Documents;

/// <summary>Opens a web page for a tile, and says so when that cannot be done.</summary>
internal static class OutsideLink
{
    public static async Task OpenAsync(string? address)
    {
        if (!await WebLink.OpenAsync(address))
            Shell.current?.popups.Tell(null, L.Get("DocumentView_NotOpened"));
    }
}
