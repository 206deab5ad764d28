namespace Tovin.Ui;

/// <summary>Shown while the program is busy; only the busy lock closes it.</summary>
public partial class PopupLock : Popup
{
    public PopupLock()
    {
        InitializeComponent();
        SetClosable(false);
    }
}
