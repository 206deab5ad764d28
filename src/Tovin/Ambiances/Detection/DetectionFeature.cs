namespace Tovin.Ambiances;

/// <summary>Warns when it has been loud or bright for long. Nothing that is measured is stored or sent.</summary>
public static class DetectionFeature
{
    extension(AppManager app)
    {
        public MicrophoneVolumeDetector noiseDetector => app.account.Get<MicrophoneVolumeDetector>();

        public AmbientLightDetector brightLightDetector => app.account.Get<AmbientLightDetector>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetNoiseLevel>();
        app.menuManager.Add<MenuWidgetLightLevel>();
        app.menuManager.Add<MenuDetectionSettings>(MenuId.MenuNoiseSettings);
        app.menuManager.Add<MenuDetectionSettings>(MenuId.MenuLightSettings);
        app.userManager.Add(account => new MicrophoneVolumeDetector(account));
        app.userManager.Add(account => new AmbientLightDetector(account));
    }
}
