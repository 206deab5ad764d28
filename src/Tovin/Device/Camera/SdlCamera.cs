/*
 * Reads pictures from a camera through SDL, with one instance at a time holding the device. Open
 * takes it from the present holder, Read copies out the newest picture, and Close gives it back.
 * They share one static lock, since the holder is common to all instances; it can be entered again
 * by the same thread, which Read and Open rely on when they call the others. An instance that
 * gives way waits while the device is held, and its Read tries again.
 */
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Tovin.Device;

/// <summary>The computer's own camera, by way of SDL; the one that looks at the user when there are several.</summary>
public sealed unsafe class SdlCamera(int width = 1280, int height = 720, int framesPerSecond = 30) : ICamera
{
    private static readonly Lock Gate = new();

    /// <summary>The device can be open only once.</summary>
    private static SdlCamera? _user;

    private SDL_Camera* _camera;
    private bool _isWaiting;

    /// <summary>Lets another have the device, and takes it back when it is free again.</summary>
    public bool givesWay { get; init; }

    public bool Open()
    {
        lock (Gate)
        {
            // True here means only that it waits: nothing is open yet, and Read keeps trying until
            // the device is free.
            if (givesWay && _user != null)
                return _isWaiting = true;
            if (_user is { } other)
            {
                other.Close();
                // Must follow Close, which clears the flag; only an instance that gives way will
                // come back by itself.
                other._isWaiting = other.givesWay;
            }
            _isWaiting = false;
            return OpenDevice();
        }
    }

    public CameraFrame? Read()
    {
        lock (Gate)
        {
            if (_isWaiting)
                Open();
            return TakeFrame();
        }
    }

    public void Close()
    {
        lock (Gate)
        {
            _isWaiting = false;
            // An instance that does not hold the device must not shut down the camera system under
            // the one that does.
            if (_user != this)
                return;
            if (_camera != null)
                SDL_CloseCamera(_camera);
            _camera = null;
            _user = null;
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
        }
    }

    private bool OpenDevice()
    {
        // Set before anything can fail, because Close cleans up only for the holder.
        _user = this;
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8); // the end signal is the program's affair
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA))
        {
            using var found = SDL_GetCameras();
            // SDL changes whatever the camera delivers into this form.
            var format = new SDL_CameraSpec
            {
                format = SDL_PIXELFORMAT_BGRA32,
                width = width,
                height = height,
                framerate_numerator = framesPerSecond,
                framerate_denominator = 1,
            };
            // False sorts before true, so front-facing cameras are tried first and the others
            // follow in SDL's order.
            foreach (var camera in Enumerable.Range(0, found?.Count ?? 0).Select(i => found![i]).OrderBy(id => SDL_GetCameraPosition(id) != SDL_CameraPosition.SDL_CAMERA_POSITION_FRONT_FACING))
            {
                _camera = SDL_OpenCamera(camera, &format);
                if (_camera != null)
                    return true;
            }
        }
        AppLog.Warning("[Camera] None could be opened: " + SDL_GetError());
        Close();
        return false;
    }

    private CameraFrame? TakeFrame()
    {
        ulong time;
        var surface = _camera == null ? null : SDL_AcquireCameraFrame(_camera, &time);
        if (surface == null)
            return null;
        var row = surface->w * 4;
        var pixels = new byte[row * surface->h];
        // Copies row by row, as SDL may pad its rows: 64 points take 256 bytes here, but the pitch
        // may be larger.
        for (var y = 0; y < surface->h; y++)
            Marshal.Copy(surface->pixels + y * surface->pitch, pixels, y * row, row);
        var frame = new CameraFrame(surface->w, surface->h, pixels);
        SDL_ReleaseCameraFrame(_camera, surface);
        return frame;
    }
}
