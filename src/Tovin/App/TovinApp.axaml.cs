using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.ApplicationLifetimes;
using Avalonia.Markup.Xaml;
using Avalonia.Media;
using Avalonia.Threading;

namespace Tovin.App;

public class TovinApp : Application
{
    /// <summary>How long a closed window's last changes may take on their way to the server.</summary>
    private static readonly TimeSpan LastCallsPatience = TimeSpan.FromSeconds(5);

    private readonly List<PosixSignalRegistration> _signals = [];

    public override void Initialize() => AvaloniaXamlLoader.Load(this);

    public override void OnFrameworkInitializationCompleted()
    {
        if (ApplicationLifetime is IClassicDesktopStyleApplicationLifetime desktop)
            Start(desktop);
        base.OnFrameworkInitializationCompleted();
    }

    /// <summary>Makes the window with the whole program behind it, once the packaged texts are loaded. No screen is open yet.</summary>
    internal static MainWindow CreateWindow()
    {
        TextsSync.ApplyCachedBundle();
        L.RestoreLanguage();
        var window = new MainWindow();
        FrameClock.Attach(window);
        SystemSettings.Watch(window);
        MobileKeyboardWatcher.Watch(window);
        LostPaste.Watch(window);
        new StorageNotice().Watch(new AppManager(new Shell(window, window.root)));
        return window;
    }

    protected virtual void Start(IClassicDesktopStyleApplicationLifetime desktop)
    {
        UnexpectedErrors.Install();
        PrepareFont();
        Task.WhenAll(Program.dataFolder, Program.packagedFiles).GetAwaiter().GetResult();
        InterfaceSounds.ListenToButtons();
        if (OperatingSystem.IsLinux())
            new SpokenKeys(new LinuxKeyListener()).Watch();
        desktop.MainWindow = CreateWindow();
        WindowMemory.Attach(desktop.MainWindow);
        desktop.Exit += (_, _) => ShutDown(LastCallsPatience);
        foreach (var signal in new[] { PosixSignal.SIGTERM, PosixSignal.SIGINT })
            _signals.Add(PosixSignalRegistration.Create(signal, context => Quit(context, desktop)));
        var app = AppManager.instance!;
        QueryWarmUp.AddTo(app);
        new MemoryTidying().Watch(app.lifetime, app.menuManager.onCurrentChanged, app.popupManager.onTopChanged, app.onMinute);
        app.Start();
    }

    /// <summary>The window has gone; what it had still to save is saved first.</summary>
    internal static void ShutDown(TimeSpan lastCallsPatience)
    {
        AppManager.instance?.EndAccount();
        var patience = new CancellationTokenSource(lastCallsPatience, TimeProvider.System);
        AwaitCalls();
        if (ProgramCopy.number > 1 && AppManager.instance is { } app)
        {
            app.Run(app.authManager.EndAtServerAsync);
            AwaitCalls();
        }
        AppManager.instance?.ShutDown();
        ProgramCopy.Release();
        LocalServer.Stop();

        void AwaitCalls()
        {
            while ((WebServiceBase.isAnyRunning || Connection.current.isChecking) && !patience.IsCancellationRequested)
            {
                Dispatcher.UIThread.RunJobs();
                Thread.Sleep(5);
            }
        }
    }

    /// <summary>Has the font read on a worker while the window is made.</summary>
    private void PrepareFont()
    {
        var (fonts, typeface) = (FontManager.Current, new Typeface((FontFamily)this.FindResource("ProgramFont")!));
        Task.Run(() => fonts.TryGetGlyphTypeface(typeface, out _));
    }

    /// <summary>Told to end, the program ends as if its window had been closed: nothing typed is lost.</summary>
    private static void Quit(PosixSignalContext context, IClassicDesktopStyleApplicationLifetime desktop)
    {
        context.Cancel = true;
        Dispatcher.UIThread.Post(() => desktop.Shutdown());
    }
}
