namespace Tovin.Voice;

/// <summary>The program speaks for its user.</summary>
public static class VoiceFeature
{
    /// <summary>The first screen comes first. Whoever speaks sooner starts the service themselves.</summary>
    private static readonly TimeSpan StartDelay = TimeSpan.FromSeconds(2);

    extension(AppManager app)
    {
        public TovinTTSService ttsService => app.Get<TovinTTSService>();
    }

    public static void AddTo(AppManager app)
    {
        app.Add(new TovinTTSService(app.lifetime));
        app.lifetime.Once(StartDelay, () => app.Run(app.ttsService.StartAsync));
    }
}
