namespace Tovin.Accounts;

/// <summary>Gives back what was being written when the session ended. It comes again until the user needs it no more.</summary>
public partial class PopupUnfinished : Popup
{
    public PopupUnfinished()
    {
        InitializeComponent();
        _copyButton.Click += (_, _) => Run(() => _copyButton.CopyAsync(_words.Text));
        _forgetButton.Click += (_, _) =>
        {
            onForget?.Invoke();
            ClosePopup();
        };
    }

    public event Action? onForget;

    public void Init(string words) => _words.Text = words;
}
