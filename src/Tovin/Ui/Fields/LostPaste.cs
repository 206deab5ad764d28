using Avalonia.Controls;
using Avalonia.Input.Platform;

namespace Tovin.Ui;

/// <summary>Says when a pasted text has not arrived, or not whole. A text box drops what it cannot read or has no room for without a word.</summary>
public static class LostPaste
{
    public static void Watch(Window window) => window.AddHandler(TextBox.PastingFromClipboardEvent, (_, e) =>
    {
        if (e.Source is TextBox { IsReadOnly: false } box && window.Clipboard is { } clipboard)
            Shell.current!.visit.Run(() => FollowAsync(box, clipboard));
    });

    /// <summary>The text box takes the text from the clipboard by itself; here it is only measured.</summary>
    private static async Task FollowAsync(TextBox box, IClipboard clipboard)
    {
        var taken = (box.Text?.Length ?? 0) - Math.Abs(box.SelectionEnd - box.SelectionStart);
        var text = (await ReadAsync(clipboard))?.TrimEnd();
        if (string.IsNullOrEmpty(text))
            Shell.current?.popups.Tell(null, L.Get("LostPaste_Nothing"));
        else if ((box.MaxLength > 0 && taken + text.Length > box.MaxLength) || (!box.AcceptsReturn && text.AsSpan().ContainsAny('\r', '\n')))
            Shell.current?.popups.Tell(null, L.Get("LostPaste_Cut"));
    }

    private static async Task<string?> ReadAsync(IClipboard clipboard)
    {
        try
        {
            return await clipboard.TryGetTextAsync();
        }
        catch (Exception error) // each system has its own
        {
            AppLog.Info("Nothing could be pasted: " + error.Message);
            return null;
        }
    }
}
