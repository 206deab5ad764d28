namespace Tovin.Ui;

/// <summary>Shown while the program is busy; only the busy lock closes it.</summary>
public partial class PopupLock : Popup
{
    private WayOut _wayOut;

    public PopupLock()
    {
        InitializeComponent();
        SetClosable(false);
        _leaveButton.Click += (_, _) => OnNativeBack();
    }

    /// <summary>How the user may leave what is waited for.</summary>
    public enum WayOut
    {
        None,

        /// <summary>The screen that only reads is left.</summary>
        Back,

        /// <summary>What was saved has got no answer yet. The user goes on, and the program finds out.</summary>
        GoOn,
    }

    /// <summary>The user would rather leave than wait.</summary>
    public event Action? onLeave;

    public void OfferWayOut(WayOut wayOut)
    {
        _wayOut = wayOut;
        _leaveButton.IsVisible = wayOut != WayOut.None;
        PanelWidth = wayOut == WayOut.GoOn ? 360 : 200;
        TextLocalisation.SetId(_text, wayOut == WayOut.GoOn ? "PopupLock_Checking" : "PopupLock_Wait");
        TextLocalisation.SetId(_leaveButton, wayOut == WayOut.GoOn ? "PopupLock_GoOn" : "Global_Back");
    }

    public override void OnNativeBack()
    {
        if (_wayOut != WayOut.None)
            onLeave?.Invoke();
    }
}
