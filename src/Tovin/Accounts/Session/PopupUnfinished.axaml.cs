using Avalonia.Controls;
using Avalonia.Input.Platform;

namespace Tovin.Accounts;

/// <summary>Gives back what was being written when the session ended. It comes again until the user needs it no more.</summary>
public partial class PopupUnfinished : Popup
{
    public PopupUnfinished()
    {
        InitializeComponent();
        _copyButton.Click += (_, _) => Run(CopyAsync);
        _forgetButton.Click += (_, _) =>
        {
            onForget?.Invoke();
            ClosePopup();
        };
    }

    public event Action? onForget;

    public void Init(string words) => _words.Text = words;

    private async Task CopyAsync()
    {
        if (TopLevel.GetTopLevel(this)?.Clipboard is not { } clipboard)
            return;
        await clipboard.SetTextAsync(_words.Text);
        TextLocalisation.SetId(_copyButton, "Global_Copied");
        AccessibilityManager.Announce(L.Get("Global_Copied"));
    }
}
