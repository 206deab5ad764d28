/*
 * Opens the camera on a worker thread, then has ShowNext copy each new frame into a bitmap on the
 * screen until the popup's lifetime ends. Take hands the latest frame to onTaken and closes the
 * popup. Once open, the camera is closed by whichever sees the ended lifetime: StartAsync or
 * ShowNext.
 */
using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Input;
using Avalonia.Media.Imaging;
using Avalonia.Platform;

namespace Tovin.Ui;

/// <summary>Shows what the camera sees until the user takes the picture.</summary>
public partial class PopupCamera : Popup
{
    /// <summary>A camera that the system keeps from the program opens, but stays dark.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private readonly ICamera _camera = ICamera.current;
    private WriteableBitmap? _live;
    private CameraFrame? _last;
    private TimeSpan _dark;

    public PopupCamera()
    {
        InitializeComponent();
        _take.Click += (_, _) => Take();
        Run(StartAsync);
    }

    /// <summary>The picture taken; leaving the popup any other way takes none.</summary>
    public event Action<CameraFrame>? onTaken;

    protected override IInputElement FirstFocus() => _take;

    private async Task StartAsync()
    {
        // The popup can close while Open runs; StartAsync then closes the camera itself, as no
        // ShowNext will follow.
        var isOpen = await Task.Run(_camera.Open);
        if (!isOpen)
            ShowNone();
        else if (lifetime.hasEnded)
            _camera.Close();
        else
            FrameClock.Start(ShowNext);
    }

    /// <summary>Goes on until the popup has closed.</summary>
    private bool ShowNext(TimeSpan step)
    {
        if (lifetime.hasEnded)
        {
            _camera.Close();
            return false;
        }
        if (_camera.Read() is not { } frame)
        {
            // Waiting time counts only until the first frame. Reading goes on after the notice, so
            // a late frame still replaces it.
            if (_last == null && (_dark += step) > Patience && !_info.IsVisible)
                ShowNone();
            return true;
        }
        _last = frame;
        var size = new PixelSize(frame.Width, frame.Height);
        // Also true for the first frame, as _live is null then.
        if (_live?.PixelSize != size)
            _picture.Source = _live = new WriteableBitmap(size, new Vector(96, 96), PixelFormat.Bgra8888, AlphaFormat.Opaque);
        using (var pixels = _live.Lock())
        {
            // Copied row by row, since a locked row may be longer than width * 4 bytes.
            for (var y = 0; y < frame.Height; y++)
                Marshal.Copy(frame.Pixels, y * frame.Width * 4, pixels.Address + y * pixels.RowBytes, frame.Width * 4);
        }
        _picture.InvalidateVisual();
        if (!_take.IsEnabled)
        {
            _info.Hide();
            _frame.IsVisible = _take.IsEnabled = true;
            _take.Focus();
        }
        return true;
    }

    private void ShowNone()
    {
        _frame.IsVisible = false;
        _info.Show("PopupCamera_None");
    }

    private void Take()
    {
        // Must come before ClosePopup, or the picker's onClosed handler would answer null first.
        onTaken?.Invoke(_last!);
        ClosePopup();
    }
}
