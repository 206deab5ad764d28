namespace Tovin.Voice;

/// <summary>Who wears ear defenders, or does not hear well, must not believe that a message was heard when it was not.</summary>
internal static class NoLoudspeaker
{
    public static void Tell() => Shell.current?.popups.Tell(null, L.Get("TTS_NoLoudspeaker"));
}
