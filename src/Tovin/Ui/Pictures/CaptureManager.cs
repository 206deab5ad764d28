/*
 * Saves what the window shows as a PNG file when the capture key goes down. The first instance
 * creates the folder and attaches the key handlers; one made while it lives does nothing.
 * OnKeyDown and OnKeyUp share _isKeyDown, so that Capture runs once for each press.
 */
using System.Globalization;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Media.Imaging;

namespace Tovin.Ui;

/// <summary>For developers: a key that saves a picture of the window in the data folder.</summary>
public class CaptureManager
{
    public const Key DEFAULT_CAPTURE_KEY = Key.F6;
    public const string SCREENSHOT_FOLDER_NAME = "Screenshots";

    private readonly TopLevel _window;
    private readonly string _screenshotPath = Path.Combine(AppPaths.data, SCREENSHOT_FOLDER_NAME);
    private bool _isKeyDown;

    /// <summary>Only the first one listens, until its lifetime ends.</summary>
    public CaptureManager(TopLevel window, Lifetime lifetime)
    {
        _window = window;
        if (Instance is not null)
            return;
        Instance = this;
        // Frees the place, so that a manager made later can listen.
        lifetime.OnEnd(() => Instance = null);
        Directory.CreateDirectory(_screenshotPath);
        AppLog.Info(_screenshotPath);
        // Tunnelling reaches the window before the focused control, which could otherwise use up
        // the key.
        lifetime.Keep(window.AddDisposableHandler(InputElement.KeyDownEvent, OnKeyDown, RoutingStrategies.Tunnel));
        lifetime.Keep(window.AddDisposableHandler(InputElement.KeyUpEvent, OnKeyUp, RoutingStrategies.Tunnel));
    }

    public static CaptureManager? Instance { get; private set; }

    /// <summary>
    /// Read at both press and release, so an override must give the same key for both.
    /// </summary>
    protected virtual Key captureKey => DEFAULT_CAPTURE_KEY;

    /// <summary>A key that is held repeats; it takes one picture.</summary>
    private void OnKeyDown(object? sender, KeyEventArgs e)
    {
        if (e.Key != captureKey || _isKeyDown)
            return;
        _isKeyDown = true;
        Capture();
    }

    /// <summary>
    /// Letting go of another key changes nothing.
    /// </summary>
    private void OnKeyUp(object? sender, KeyEventArgs e) => _isKeyDown &= e.Key != captureKey;

    private void Capture()
    {
        var stamp = UtilsDateFormat.GetTimestampFromUnixEpoch(Clock.UtcNow);
        // A picture with the same name is overwritten.
        var file = Path.Combine(_screenshotPath, string.Create(CultureInfo.InvariantCulture, $"screenCapture_{Clock.Now:yyyy-MM-dd}_({stamp}).png"));
        AppLog.Info(file);

        var scaling = _window.RenderScaling;
        // A window of 800 by 600 at scaling 1.5 gives 1200 by 900 pixels at 144 dpi, so it fills
        // the picture in full sharpness.
        using var picture = new RenderTargetBitmap(PixelSize.FromSize(_window.ClientSize, scaling), new Vector(96, 96) * scaling);
        picture.Render(_window);
        using var stream = File.Create(file);
        picture.Save(stream, PngBitmapEncoderOptions.Default);
    }
}
