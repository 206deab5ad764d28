using System.Globalization;
using Tovin.Guides;
using Tovin.Wellbeing;

namespace Tovin.App;

/// <summary>Asks once a day how the user feels, when he or she comes to the home screen and nothing else wants attention.</summary>
public sealed class DailyMoodQuestion
{
    /// <summary>Whoever comes in order to press something, the alert button for one, gets there first.</summary>
    private static readonly TimeSpan Delay = TimeSpan.FromSeconds(0.6);

    private readonly AppManager _app = AppManager.instance!;
    private readonly Menu _home;
    private readonly Latest _wait;
    private readonly string _key;

    public DailyMoodQuestion(Menu home)
    {
        (_home, _wait, _key) = (home, new Latest(home.lifetime), _app.account.KeyOf("mood_question_day"));
        _app.menuManager.onMenuReady.Listen(home.lifetime, AskSoon);
        _app.popupManager.onTopChanged.Listen(home.lifetime, AskSoon);
        _app.shell.onWindowActivated.Listen(home.lifetime, AskSoon); // the window may stay open for days
    }

    private static string today => Clock.Now.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    private void AskSoon()
    {
        if (_app.shell.mayInterrupt && PlayerPrefs.GetString(_key) != today)
            _wait.After(Delay, Ask);
    }

    private void Ask()
    {
        if (_app.menuManager.currentMenu != _home || _app.menuManager.isInTransition || _app.popupManager.topPopup != null)
            return;
        if (_app.guideRunner.hasTheFloor)
        {
            AskSoon();
            return;
        }
        PlayerPrefs.SetString(_key, today);
        PlayerPrefsExt.SetDirty();
        var popup = _app.popupManager.OpenPopup<PopupEmotion>();
        popup.ShowQuestion(string.Format(L.Get("MenuHome_MoodQuestion"), _app.userManager.profile.addressedAs));
        popup.ClearSelection();
    }
}
