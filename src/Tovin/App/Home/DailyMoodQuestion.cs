using System.Globalization;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.VisualTree;
using Tovin.Calendar;
using Tovin.Guides;
using Tovin.Social;
using Tovin.Wellbeing;

namespace Tovin.App;

/// <summary>Asks once a day how the user feels, when he or she comes to the home screen and nothing else wants attention.</summary>
public sealed class DailyMoodQuestion
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Menu _home;
    private readonly Latest _wait;
    private readonly string _key;

    public DailyMoodQuestion(Menu home)
    {
        (_home, _wait, _key) = (home, new Latest(home.lifetime), _app.account.KeyOf("mood_question_day"));
        _app.menuManager.onMenuReady.Listen(home.lifetime, AskSoon);
        _app.popupManager.onTopChanged.Listen(home.lifetime, OnTopChanged);
        _app.shell.onWindowActivated.Listen(home.lifetime, AskSoon); // the window may stay open for days
        home.AddHandler(InputElement.PointerMovedEvent, (_, _) => AskSoon(), RoutingStrategies.Tunnel);
        home.AddHandler(InputElement.KeyDownEvent, (_, _) => AskSoon(), RoutingStrategies.Tunnel);
    }

    /// <summary>Kept as a moment: after a journey it may lie on another day, as the answer does at the server.</summary>
    private bool isSettled => CalendarTime.TryParse(PlayerPrefs.GetString(_key), out var moment) && CalendarTime.ToLocal(moment).Date == Clock.Now.Date;

    private bool isAtAlertButton => _home.FindDescendantOfType<ContactsOnBottom>() is { IsPointerOver: true } or { IsKeyboardFocusWithin: true };

    /// <summary>Who has reached for an alert is left in peace that day.</summary>
    private void OnTopChanged()
    {
        if (_app.popupManager.topPopup is PopupAlert)
            SettleToday();
        else
            AskSoon();
    }

    private void SettleToday()
    {
        _wait.Stop();
        PlayerPrefs.SetString(_key, Clock.UtcNow.ToString("o", CultureInfo.InvariantCulture));
        PlayerPrefsExt.SetDirty();
    }

    private void AskSoon()
    {
        if (_app.shell.mayInterrupt && !isSettled)
            _wait.After(Hands.Pause, Ask);
    }

    private void Ask()
    {
        if (_app.menuManager.currentMenu != _home || _app.menuManager.isInTransition || _app.popupManager.topPopup != null)
            return;
        if (_app.guideRunner.hasTheFloor || isAtAlertButton)
        {
            AskSoon();
            return;
        }
        SettleToday();
        var popup = _app.popupManager.Interrupt<PopupEmotion>();
        popup.ShowQuestion(string.Format(L.Get("MenuHome_MoodQuestion"), _app.userManager.profile.addressedAs));
        popup.ClearSelection();
        popup.onValidPopup += SettleToday; // midnight may have passed since
    }
}
