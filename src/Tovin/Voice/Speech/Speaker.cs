namespace Tovin.Voice;

/// <summary>Speaks for a view, in place of whatever is being said. A sentence that takes its time shows that the program is busy.</summary>
/// <param name="lifetime">At its end the sentence is cut off.</param>
internal sealed class Speaker(Lifetime lifetime)
{
    private const double QuietSeconds = 0.5;

    private readonly Source _audio = new(lifetime.closing);
    private Lifetime? _synthesis;

    public bool isSynthesizing => _synthesis is { hasEnded: false };

    public void Say(string? text, string voiceId)
    {
        var app = AppManager.instance!;
        app.ttsService.Stop();
        var synthesis = _synthesis = lifetime.CreateChild();
        app.Lock(synthesis, false, QuietSeconds);
        synthesis.OnEnd(() => app.Unlock(synthesis));
        lifetime.Run(async () =>
        {
            try
            {
                await app.ttsService.SpeakAsync(text, voiceId, _audio, onSynthesisDone: synthesis.End);
            }
            finally
            {
                synthesis.End();
            }
        });
    }
}
