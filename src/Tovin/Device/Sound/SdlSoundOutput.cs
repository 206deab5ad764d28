/*
 * Plays stereo floats on the default device, which asks for them itself. Open joins SDL, pins down
 * a handle to this object and starts a stream; SDL then calls OnMoreWanted, which finds the object
 * by that handle, has the fill write into the buffer and passes the result on. Close undoes all
 * this, so it belongs after each successful Open.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Tovin.Device;

/// <summary>The computer's own loudspeaker, by way of SDL.</summary>
public sealed unsafe class SdlSoundOutput : ISoundOutput
{
    private SDL_AudioStream* _stream;
    private GCHandle _self;
    private SoundFill? _fill;
    private float[] _buffer = [];

    public void Open(SoundFill fill)
    {
        SdlAudio.Enter();
        _fill = fill;
        _self = GCHandle.Alloc(this);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = ISoundOutput.Rate };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &OnMoreWanted, GCHandle.ToIntPtr(_self));
        if (_stream == null || !SDL_ResumeAudioStreamDevice(_stream))
        {
            // Read before Close, whose own SDL calls could replace the message.
            var error = SDL_GetError();
            Close();
            throw new InvalidOperationException(error);
        }
    }

    public bool IsLost()
    {
        // Without a stream of its own, it can only tell whether another user still keeps SDL's
        // sound going.
        if (_stream == null)
            return SdlAudio.IsInUse();
        using var devices = SDL_GetAudioPlaybackDevices();
        return SdlAudio.IsLost(_stream, devices);
    }

    public void Close()
    {
        // The stream goes before the handle is freed, since its callback looks this object up by
        // that handle.
        if (_stream != null)
            SDL_DestroyAudioStream(_stream);
        _stream = null;
        _self.Free();
        SdlAudio.Leave();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnMoreWanted(IntPtr self, SDL_AudioStream* stream, int bytes, int total)
    {
        var output = (SdlSoundOutput)GCHandle.FromIntPtr(self).Target!;
        const int frameSize = 2 * sizeof(float);
        // Rounds up to whole frames of 8 bytes: 1001 bytes wanted become 126 frames, or 252
        // samples.
        var count = (bytes + frameSize - 1) / frameSize * 2;
        if (output._buffer.Length < count)
            output._buffer = new float[count];
        output._fill!(output._buffer.AsSpan(0, count));
        fixed (float* samples = output._buffer)
            SDL_PutAudioStreamData(stream, (IntPtr)samples, count * sizeof(float));
    }
}
