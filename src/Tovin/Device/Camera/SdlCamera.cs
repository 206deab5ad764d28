using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Tovin.Device;

/// <summary>The computer's own camera, by way of SDL; the one that looks at the user when there are several.</summary>
public sealed unsafe class SdlCamera : ICamera
{
    private SDL_Camera* _camera;

    public bool Open()
    {
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8); // the end signal is the program's affair
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA))
        {
            using var found = SDL_GetCameras();
            // SDL changes whatever the camera delivers into this form.
            var format = new SDL_CameraSpec { format = SDL_PIXELFORMAT_BGRA32, width = 1280, height = 720, framerate_numerator = 30, framerate_denominator = 1 };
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

    public CameraFrame? Read()
    {
        ulong time;
        var surface = _camera == null ? null : SDL_AcquireCameraFrame(_camera, &time);
        if (surface == null)
            return null;
        var row = surface->w * 4;
        var pixels = new byte[row * surface->h];
        for (var y = 0; y < surface->h; y++)
            Marshal.Copy(surface->pixels + y * surface->pitch, pixels, y * row, row);
        var frame = new CameraFrame(surface->w, surface->h, pixels);
        SDL_ReleaseCameraFrame(_camera, surface);
        return frame;
    }

    public void Close()
    {
        if (_camera != null)
            SDL_CloseCamera(_camera);
        _camera = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_CAMERA);
    }
}
