namespace Tovin.Ui;

/// <summary>Shown while the program is busy; only the busy lock closes it.</summary>
public partial class PopupLock : Popup
{
    public PopupLock()
    {
        InitializeComponent();
        SetClosable(false);
        _backButton.Click += (_, _) => OnNativeBack();
    }

    /// <summary>The user would rather leave the screen than wait for it.</summary>
    public event Action? onBackClicked;

    public void OfferBack(bool isOffered) => _backButton.IsVisible = isOffered;

    public override void OnNativeBack()
    {
        if (_backButton.IsVisible)
            onBackClicked?.Invoke();
    }
}
