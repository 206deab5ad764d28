namespace Tovin.Tests;

/// <summary>What the program keeps for as long as its process lives. Tests share a process, and each must find it as the first one does.</summary>
internal static class ProcessState
{
    public static void Reset()
    {
        LocalServer.Stop(); // a last call of the test before may have started it again
        ForgetClosedViews();
        SoundService.instance.playing.ToList().ForEach(source => source.Stop());
        UseStandIns();
        SystemSettings.Apply(new ReadingSettings { IsDark = false }, 1);
        MobileKeyboardWatcher.Publish(0);
        (UITextStyleManager.scale, UITextStyleManager.zoom, UITextStyleManager.bold) = (1, 1, false);
        (SkinAutoManager.isChoiceAllowed, SkinAutoManager.triedSkinId) = (true, null);
        UISkinManager.currentModel = SkinListAssets.packaged.defaultEntry.model;
        Tween.isInstant = true;
    }

    /// <summary>In the place of the loudspeaker and the desktop of the person who runs the tests.</summary>
    public static void UseStandIns()
    {
        SoundService.instance = new SoundService(new StandingLoudspeaker());
        SystemSettings.source = new NoSystemSettings();
    }

    /// <summary>Until they are collected, their parts would hear of every change of language.</summary>
    private static void ForgetClosedViews()
    {
        foreach (var listener in L.Listeners.Where(listener => listener is not TextLocalisation))
            L.RemoveTextLocalizerListener(listener);
    }

    /// <summary>A sound lasts until it is stopped, however far the clock is moved. A test that wants to hear one brings its own loudspeaker.</summary>
    private sealed class StandingLoudspeaker : ISoundOutput
    {
        public void Open(SoundFill fill)
        {
        }

        public void Close()
        {
        }
    }
}
