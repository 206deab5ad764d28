namespace Tovin.Voice;

/// <summary>The one way to the microphone: only with the user's leave, and no longer than it lasts.</summary>
public static class MicrophoneAccess
{
    public static bool isAllowed => AppPermissions.IsGranted(AppPermissions.Kind.Microphone);

    /// <summary>
    /// Opens the microphone until <paramref name="listening"/> ends, and answers with its name. That lifetime is ended
    /// from here when the microphone cannot be opened or is lost, or the user's leave is missing or taken back.
    /// </summary>
    public static async Task<string?> ListenAsync(Lifetime listening, int rate, SoundHeard heard)
    {
        AppPermissions.onChanged.Listen(listening, EndUnlessAllowed);
        EndUnlessAllowed();
        if (listening.hasEnded)
            return null;
        try
        {
            var capture = await Task.Run(() => IMicrophone.current.Open(rate, heard));
            listening.OnEnd(() => Task.Run(capture.Close));
            listening.Every(SoundService.LookTime, () => listening.Run(() => EndIfLostAsync(capture)));
            return capture.DeviceName;
        }
        catch (Exception error) // a missing sound library is a missing microphone too
        {
            AppLog.Info("No microphone on this computer: " + error.Message);
            listening.End();
            return null;
        }

        async Task EndIfLostAsync(MicrophoneCapture capture)
        {
            if (await Task.Run(capture.IsLost))
                listening.End();
        }

        void EndUnlessAllowed()
        {
            if (!isAllowed)
                listening.End();
        }
    }
}
