/*
 * Registers the guide service and the guide runner with the app manager, where two extension
 * properties look them up by type.
 */
namespace Tovin.Guides;

/// <summary>The guides that are played over the screens.</summary>
public static class GuidesFeature
{
    extension(AppManager app)
    {
        public AppGuideService guideService => app.Get<AppGuideService>();

        public GuideRunner guideRunner => app.Get<GuideRunner>();
    }

    public static void AddTo(AppManager app)
    {
        app.Add(new AppGuideService());
        app.Add(new GuideRunner(app));
    }
}
