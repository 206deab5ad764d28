using Tovin.Guides;

namespace Tovin.Ambiances;

/// <summary>How bright it is around the user. Where that takes the camera, the question for it stands in place of all else.</summary>
public partial class MenuWidgetLightLevel : MenuWidgetBase
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly AmbientLightDetector _detector;

    public MenuWidgetLightLevel()
    {
        InitializeComponent();
        _detector = _app.brightLightDetector;
        _sensor.Init(this, _detector);
        _settingsButton.Click += (_, _) => _app.menuManager.Open(MenuId.MenuLightSettings);
        _permissionAllowButton.Click += (_, _) => OnAllowCameraClicked();
        AppPermissions.onChanged.Listen(lifetime, ApplyPermissionState);
        ApplyPermissionState();
    }

    private void OnAllowCameraClicked()
    {
        Focus(); // the button is about to go
        AppPermissions.Set(AppPermissions.Kind.Camera, true);
        _app.guideRunner.OfferCurrentMenu(); // until now its guide had nothing to show
    }

    private void ApplyPermissionState() => (_sensor.IsVisible, _permissionPanel.IsVisible) = (_detector.hasPermission, !_detector.hasPermission);
}
