/*
 * Registers the speech service, two menu widgets and a factory that makes a SpeechStarter from an
 * account, and lets callers reach the service as app.ttsService.
 */
namespace Tovin.Voice;

/// <summary>The program speaks for its user.</summary>
public static class VoiceFeature
{
    extension(AppManager app)
    {
        public TovinTTSService ttsService => app.Get<TovinTTSService>();
    }

    public static void AddTo(AppManager app)
    {
        app.Add(new TovinTTSService(app.lifetime));
        app.userManager.Add(account => new SpeechStarter(account, app));
        app.menuManager.Add<MenuWidgetPreRecordedMessages>();
        app.menuManager.Add<MenuWidgetMySounds>();
    }
}
