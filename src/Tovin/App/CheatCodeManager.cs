using Tovin.Calendar;

namespace Tovin.App;

/// <summary>What the developers' codes do. None of them changes data or rights.</summary>
internal sealed class CheatCodeManager : CheatCodes.ICheatCode
{
    private readonly AppManager _app;
    private readonly (string Code, Action Do)[] _codes;

    private CheatCodeManager(AppManager app)
    {
        _app = app;
        _codes =
        [
            ("tovfr", () => L.SetLanguage(SystemLanguage.French)),
            ("toven", () => L.SetLanguage(SystemLanguage.English)),
            ("tovfam", () => L.SetLanguage(SystemLanguage.Russian)),
            ("tovsize", ToggleSize),
            ("tovmood", AskForMood),
            ("tovlog", Toggle<LogConsole>),
            ("tovfps", Toggle<ShowFrameRate>),
        ];
        var codes = new CheatCodes(app.shell.window, app.lifetime);
        codes.m_sCodeList.AddRange(_codes.Select(entry => entry.Code));
        codes.AddCheatCodeCbk(this);
    }

    public static void AddTo(AppManager app)
    {
        if (!AppManager.IS_QUARN_BUILD)
            app.Add(new CheatCodeManager(app));
    }

    public void OnCheatCode(int nCode) => _codes[nCode].Do();

    private void ToggleSize()
    {
        Toggle<ShowSize>();
        Toggle<GCMemory>();
    }

    private void Toggle<T>() where T : OverlayLabel, new()
    {
        var overlays = _app.shell.root.Children;
        if (overlays.OfType<T>().FirstOrDefault() is { } shown)
            overlays.Remove(shown);
        else
            overlays.Add(new T());
    }

    private void AskForMood()
    {
        if (_app.account.userId > 0 && !_app.popupManager.popupRoot.Children.OfType<PopupDayMoodCheck>().Any(popup => popup.isOpen))
            _app.popupManager.OpenPopup<PopupDayMoodCheck>().Init((_app.menuManager.currentMenu as MenuAgenda)?.currentViewedDate ?? Clock.Now);
    }
}
