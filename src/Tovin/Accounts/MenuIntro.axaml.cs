using Tovin.Device;
using Tovin.Foundation;

namespace Tovin;

/// <summary>The greeting. Behind it the program finds its server and signs the user in again.</summary>
public partial class MenuIntro : Menu
{
    private const double GreetingSeconds = 3;

    public MenuIntro() => InitializeComponent();

    public override bool isRoot => true;

    public override void Activation()
    {
        base.Activation();
        Run(StartAsync);
    }

    private async Task StartAsync()
    {
        var app = AppManager.instance!;
        var greeting = Task.Delay(TimeSpan.FromSeconds(GreetingSeconds), Clock.provider, closing);
        Notice? notice;
        do
        {
            notice = await WaitAsync(ReadStartupAsync);
            await greeting;
            if (notice != null)
                await ShowAsync(notice);
        }
        while (notice is { blocks: true });
        var signedIn = await WaitAsync(SignInAgainAsync);
        await greeting;
        app.menuManager.GetMenu(signedIn ? MenuId.MenuHome : MenuId.MenuLogin)?.Open();
    }

    /// <summary>Reads the start-up configuration. Answers with what the user has to know of it.</summary>
    private async Task<Notice?> ReadStartupAsync()
    {
        var config = AppManager.instance!.configManager;
        var call = new WebServiceStartup();
        await call.RunAsync(closing);
        if (!call.Read(config.Update))
            return new Notice("MenuIntro_Unreachable_Title", L.Get("MenuIntro_Unreachable_Body"), blocks: true);
        if (config.messages.maintenance is { Length: > 0 } maintenance)
            return new Notice("MenuIntro_Maintenance_Title", maintenance, blocks: true);
        if (IsOlderThan(config.mobile!.MinVersion))
            return new Notice("MenuIntro_ForceUpdate_Title", L.Get("MenuIntro_ForceUpdate_Body"), blocks: true, config.mobile.StoreUrl);
        if (IsOlderThan(config.mobile.RecommendedVersion))
            return new Notice("MenuIntro_Update_Title", L.Get("MenuIntro_Update_Body"), blocks: false, config.mobile.StoreUrl);
        return null;
    }

    private async Task<bool> SignInAgainAsync()
    {
        var app = AppManager.instance!;
        if (!await app.authManager.TryAutoLoginAsync())
            return false;
        app.Run(app.userManager.RegisterPushDeviceAsync);
        await app.PostLoginBootstrapAsync();
        return true;
    }

    /// <summary>The greeting is the sign that the program works; only what takes longer needs another one.</summary>
    private async Task<T> WaitAsync<T>(Func<Task<T>> work)
    {
        AppManager.instance!.Lock(this, true, GreetingSeconds);
        try
        {
            return await work();
        }
        finally
        {
            AppManager.instance?.Unlock(this);
        }
    }

    /// <summary>Shows a notice until it is closed. One that blocks has no other way on than its button.</summary>
    private async Task ShowAsync(Notice notice)
    {
        var popup = AppManager.instance!.popupManager.OpenPopup<PopupInfo>(PopupManager.PopupId.Info, true)!;
        var closed = new TaskCompletionSource();
        popup.onClosed += closed.SetResult;
        popup.SetTitle(L.Get(notice.titleId));
        popup.SetBody(notice.body);
        popup.SetClosable(!notice.blocks);
        if (WebLink.TryRead(notice.download, false, out _))
            popup.ShowVideoButton(L.Get("MenuIntro_Download"), () => Run(() => WebLink.OpenAsync(notice.download)));
        else if (notice.blocks)
            popup.ShowVideoButton(L.Get("MenuIntro_Retry"), popup.ClosePopup);
        await closed.Task;
    }

    private static bool IsOlderThan(string version) => version != "" && Version.CompareVersions(version, Version.GetVersionNumber()) < 0;

    private sealed record Notice(string titleId, string body, bool blocks, string download = "");
}
