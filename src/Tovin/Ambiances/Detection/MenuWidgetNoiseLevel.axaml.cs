/*
 * Shows the noise gauge and handles the permission for the microphone. The constructor ties the
 * sensor view to the detector, and OnMenuReady asks when permission is missing. The question and
 * the panel's button both lead to Allow, after which ShowPermission hides the panel if permission
 * is there.
 */
namespace Tovin.Ambiances;

/// <summary>How loud it is around the user. Without the leave to listen it asks once, and the gauge stands still.</summary>
public partial class MenuWidgetNoiseLevel : MenuWidgetBase
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly MicrophoneVolumeDetector _detector;
    private bool _permFlowStarted;

    public MenuWidgetNoiseLevel()
    {
        InitializeComponent();
        _detector = _app.noiseDetector;
        _sensor.Init(this, _detector);
        _settingsButton.Click += (_, _) => _app.menuManager.Open(MenuId.MenuNoiseSettings);
        _permissionAllowButton.Click += (_, _) => Allow();
        // Hidden at first even without permission, so that it does not compete with the question;
        // closing the question brings it up if permission is still missing.
        _permissionPanel.IsVisible = false;
        AppPermissions.onChanged.Listen(lifetime, ShowPermission);
    }

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        if (_permFlowStarted || _detector.hasPermission)
            return;
        _permFlowStarted = true;
        const string Question = "MenuWidgetNoiseLevel_MicPerm_Ask_";
        var question = _app.popupManager.Ask(Question + "Title", Question + "Body", "PopupPermissions_Allow", "PopupPermissions_Refuse");
        question.onValidPopup += Allow;
        question.onClosed += ShowPermission;
    }

    private void Allow()
    {
        if (_permissionAllowButton.IsFocused)
            Focus(); // the button is about to go
        AppPermissions.Set(AppPermissions.Kind.Microphone, true);
    }

    private void ShowPermission() => _permissionPanel.IsVisible = !_detector.hasPermission;
}
