/*
 * Hosts the root panel inside a transform that scales the whole interface. The zoom lives in the
 * preferences: a zoom key changes the stored value, and `ApplyZoom` reads it back, as it does at
 * the start. Keys and the mouse's back button that mean "back" go to `BackKey`, whose answer
 * decides whether the event counts as handled.
 */
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Media;
using Avalonia.Threading;

namespace Tovin.App;

/// <summary>The window: the root panel under the user's zoom.</summary>
public class MainWindow : Window
{
    internal const string ZoomKey = "Canvas_Scaler_UserZoom";
    private const double SmallestZoom = 0.8;
    private const double LargestZoom = 1.6;
    private const double ZoomStep = 0.1;

    private readonly LayoutTransformControl _zoomed = new();

    public MainWindow()
    {
        Title = "Tovin";
        Width = 430;
        Height = 900;
        MinWidth = 360;
        MinHeight = 640;
        WindowStartupLocation = WindowStartupLocation.CenterScreen;
        // Bound to the resource rather than read once, so the background follows when "Bkg"
        // changes.
        this[!BackgroundProperty] = new Avalonia.Markup.Xaml.MarkupExtensions.DynamicResourceExtension("Bkg");
        _zoomed.Child = root;
        Content = _zoomed;
        ApplyZoom();
        // Tunnelling lets the window see the press before the control under the pointer does.
        AddHandler(PointerPressedEvent, OnBackButton, RoutingStrategies.Tunnel);
        Dispatcher.UIThread.Post(ShowIcon, DispatcherPriority.Background); // the first picture does not wait for it
    }

    public RootPanel root { get; } = new();

    protected override AutomationPeer OnCreateAutomationPeer() =>
        OperatingSystem.IsLinux() ? new SpokenWindow(this) : base.OnCreateAutomationPeer();

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        if (e.Handled)
            return;
        // With Ctrl held only the zoom keys are tried, so Ctrl+Escape does not go back.
        if (e.KeyModifiers.HasFlag(KeyModifiers.Control))
            e.Handled = !e.KeyModifiers.HasFlag(KeyModifiers.Alt) && OnZoomKey(e); // both together are AltGr on Windows, which writes "@"
        else if (e.Key is Key.Escape or Key.BrowserBack)
            e.Handled = BackKey.Press(mayMinimise: e.Key != Key.Escape);
    }

    private void OnBackButton(object? sender, PointerPressedEventArgs e)
    {
        if (e.Properties.PointerUpdateKind == PointerUpdateKind.XButton1Pressed)
            e.Handled = BackKey.Press(mayMinimise: true);
    }

    private void ShowIcon()
    {
        using var file = PackagedFiles.Open("Tovin.ico");
        Icon = new WindowIcon(file);
    }

    private bool OnZoomKey(KeyEventArgs e)
    {
        // Starts from the stored zoom, or from 1 when none has been saved.
        var zoom = (double)PlayerPrefs.GetFloat(ZoomKey, 1);
        switch (e)
        {
            case { Key: Key.OemPlus or Key.Add } or { KeySymbol: "+" }:
                zoom += ZoomStep;
                break;
            case { Key: Key.OemMinus or Key.Subtract } or { KeySymbol: "-" }:
            case { Key: Key.D6, KeySymbol: null }: // the minus of a French keyboard, where the system tells no symbol with Ctrl
                zoom -= ZoomStep;
                break;
            case { Key: Key.D0 or Key.NumPad0 }:
                zoom = 1;
                break;
            default:
                return false;
        }
        // Rounding to one decimal keeps repeated steps from gathering float errors. At 1.6 another
        // plus gives 1.7, which is clamped to 1.6, and the key still counts as handled.
        PlayerPrefs.SetFloat(ZoomKey, (float)Math.Round(Math.Clamp(zoom, SmallestZoom, LargestZoom), 1));
        PlayerPrefsExt.SetDirty();
        ApplyZoom();
        return true;
    }

    private void ApplyZoom()
    {
        // Clamped again on reading, since the stored value need not have come from `OnZoomKey`.
        var zoom = Math.Clamp((double)PlayerPrefs.GetFloat(ZoomKey, 1), SmallestZoom, LargestZoom);
        // A zoom within 0.01 of 1 drops the transform altogether; the tolerance absorbs float
        // inaccuracy.
        _zoomed.LayoutTransform = Math.Abs(zoom - 1) < 0.01 ? null : new ScaleTransform(zoom, zoom);
    }
}
