using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Controls.ApplicationLifetimes;
using Avalonia.Markup.Xaml;
using Avalonia.Threading;

namespace Tovin;

public class App : Application
{
    private readonly List<PosixSignalRegistration> _signals = [];

    public override void Initialize() => AvaloniaXamlLoader.Load(this);

    public override void OnFrameworkInitializationCompleted()
    {
        if (ApplicationLifetime is IClassicDesktopStyleApplicationLifetime desktop)
            Start(desktop);
        base.OnFrameworkInitializationCompleted();
    }

    private void Start(IClassicDesktopStyleApplicationLifetime desktop)
    {
        UnexpectedErrors.Install();
        L.LoadPackagedTexts();
        TextsSync.ApplyCachedBundle();
        L.RestoreLanguage();
        var window = new MainWindow();
        FrameClock.Attach(window);
        SystemSettings.Watch(window);
        InterfaceSounds.ListenToButtons();
        var app = new AppManager(window.root);
        desktop.MainWindow = window;
        desktop.Exit += (_, _) => app.ShutDown();
        foreach (var signal in new[] { PosixSignal.SIGTERM, PosixSignal.SIGINT })
            _signals.Add(PosixSignalRegistration.Create(signal, context => Quit(context, desktop)));
        app.Start();
    }

    /// <summary>Told to end, the program ends as if its window had been closed: nothing typed is lost.</summary>
    private static void Quit(PosixSignalContext context, IClassicDesktopStyleApplicationLifetime desktop)
    {
        context.Cancel = true;
        Dispatcher.UIThread.Post(() => desktop.Shutdown());
    }
}
