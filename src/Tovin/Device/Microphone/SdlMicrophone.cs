using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Tovin.Device;

/// <summary>The microphone that the user has chosen for the computer, by way of SDL.</summary>
public sealed unsafe class SdlMicrophone : IMicrophone
{
    public MicrophoneCapture Open(int rate, SoundHeard heard)
    {
        SdlAudio.Enter();
        var listener = GCHandle.Alloc(heard);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = rate };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &format, &OnHeard, GCHandle.ToIntPtr(listener));
        if (stream != null && SDL_ResumeAudioStreamDevice(stream))
        {
            var name = SDL_GetAudioDeviceName(SDL_GetAudioStreamDevice(stream)) ?? "";
            AppLog.Info("Mic device: " + name);
            return new MicrophoneCapture(name, Close) { IsLost = IsLost };
        }
        var error = SDL_GetError();
        Close();
        throw new InvalidOperationException(error);

        bool IsLost()
        {
            using var devices = SDL_GetAudioRecordingDevices();
            return SdlAudio.IsLost(stream, devices);
        }

        void Close()
        {
            if (stream != null)
                SDL_DestroyAudioStream(stream);
            listener.Free();
            SdlAudio.Leave();
        }
    }

    public MicrophoneCapture OpenSparingly(int rate, SoundHeard heard)
    {
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "4096"u8); // read when a device is opened
        try
        {
            return Open(rate, heard);
        }
        finally
        {
            SDL_ResetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnHeard(IntPtr listener, SDL_AudioStream* stream, int added, int total)
    {
        const int size = 2048;
        var heard = (SoundHeard)GCHandle.FromIntPtr(listener).Target!;
        var samples = stackalloc float[size];
        while (SDL_GetAudioStreamData(stream, (IntPtr)samples, size * sizeof(float)) is > 0 and var bytes)
            heard(new ReadOnlySpan<float>(samples, bytes / sizeof(float)));
    }
}
