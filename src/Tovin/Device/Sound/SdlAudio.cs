using SDL;
using static SDL.SDL3;

namespace Tovin.Device;

/// <summary>The sound part of SDL, which loudspeaker and microphone share. SDL counts its users, but not safely across threads.</summary>
internal static unsafe class SdlAudio
{
    private static readonly Lock Gate = new();

    /// <exception cref="InvalidOperationException">The computer has no sound.</exception>
    public static void Enter()
    {
        lock (Gate)
        {
            // Ending the program is the program's affair: SDL would turn the end signal into an event that nobody reads.
            SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
            if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
                throw new InvalidOperationException(SDL_GetError());
            // Should the sound server restart, it is waited for. Going around it, by ALSA, would keep the loudspeaker from it.
            if (SDL_GetCurrentAudioDriver() is { } driver and not "alsa")
                SDL_SetHint(SDL_HINT_AUDIO_DRIVER, driver);
        }
    }

    /// <summary>Whether somebody has entered and not left. Should the sound server restart, nobody gets a device before all have left.</summary>
    public static bool IsInUse() => SDL_GetCurrentAudioDriver() != null;

    /// <summary>
    /// With its sound server, or its plug, an open device goes from the list, and its stream runs on without a sound.
    /// Devices that nobody had opened stay there.
    /// </summary>
    /// <param name="listed">All devices of its kind.</param>
    public static bool IsLost(SDL_AudioStream* stream, SDLArray<SDL_AudioDeviceID>? listed)
    {
        var name = SDL_GetAudioDeviceName(SDL_GetAudioStreamDevice(stream));
        for (var i = 0; i < listed?.Count; i++)
        {
            if (SDL_GetAudioDeviceName(listed[i]) == name)
                return false;
        }
        return true;
    }

    public static void Leave()
    {
        lock (Gate)
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
