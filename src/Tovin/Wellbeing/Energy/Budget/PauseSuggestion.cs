/*
 * Compares the energy spent so far today with evenly spaced marks, and fires one notification when
 * a new mark is passed. The check runs once the account has loaded, then every minute and on
 * calendar events. The number of marks already reported is kept in PlayerPrefs together with its
 * day, so a restart does not repeat a suggestion.
 */
using System.Globalization;
using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.Guides;
using Tovin.Notifications;

namespace Tovin.Wellbeing;

/// <summary>Suggests a pause each time another share of the day's energy is spent.</summary>
public sealed class PauseSuggestion : IAccountData
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly string _shownKey;

    public PauseSuggestion(Account account)
    {
        _shownKey = account.KeyOf("Notif_PauseSuggestion_Shown");
        account.onLoaded.Listen(account.lifetime, () =>
        {
            _app.calendarManager.onCalendarEventAction.Listen(account.lifetime, CheckPauseSuggestion);
            _app.onMinute.Listen(account.lifetime, CheckPauseSuggestion);
            CheckPauseSuggestion();
        });
    }

    public Task LoadAsync() => Task.CompletedTask;

    public void Forget()
    {
        PlayerPrefs.DeleteKey(_shownKey);
        PlayerPrefsExt.SetDirty();
    }

    /// <summary>It can wait a minute for a guide or a popup to end.</summary>
    public void CheckPauseSuggestion()
    {
        var (wanted, max) = (_app.userManager.energySettings.pauseRemindersPerDay, _app.userManager.energySettings.maxPerDay);
        if (wanted <= 0 || max <= 0 || !_app.shell.mayInterrupt)
            return;
        // Nothing has been stored yet at this point, so a suggestion held back here is still due
        // at the next check.
        if (!_app.notificationsManager.notices.isReady || _app.guideRunner.hasTheFloor || _app.popupManager.topPopup != null)
            return;
        var today = _app.calendarManager.GetItemsForDay(Clock.Now) ?? [];
        // An event counts in full from its start, and one that gives energy does not lower the
        // sum.
        var spent = -today.Where(item => item.startDateWithOverride <= Clock.Now).Sum(item => Math.Min(0, item.effectiveEnergy));
        // With 3 reminders and 100 a day, the marks lie at 25, 50 and 75: 50 spent gives 2, and
        // 100 would give 4 but is capped at 3.
        var due = Math.Min(wanted, spent * (wanted + 1) / max);
        var day = Clock.Now.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        // A missing entry or one from another day counts as 0, which starts the count anew each
        // day.
        var shown = PlayerPrefs.GetString(_shownKey).Split(':') is [var shownDay, var count] && shownDay == day ? ParseTools.ParseIntSafe(count) : 0;
        if (due <= shown)
            return;
        // Stores the mark reached, not a count of notices: a jump from 0 to 2 fires once.
        PlayerPrefs.SetString(_shownKey, $"{day}:{due}");
        PlayerPrefsExt.SetDirty();
        _app.notificationsManager.Fire(
            NotificationsManager.Type.PauseSuggestion, L.Get("Notification_PauseSuggestion_Title"), L.Get("Notification_PauseSuggestion_Body"));
    }
}
