/*
 * Runs an account's timer and mirrors it in the preferences, from which the constructor restores
 * it. Start leads from Idle to Running, TogglePause goes to Paused and back, OnTimerEnd leads to
 * Finished, and Stop returns to Idle. RunFor fixes the end instant and stores it, and Track hands
 * it to TimerSoundService, which reports the end through OnTimerEnd. The remaining time is worked
 * out from the clock on demand. Listeners of onChanged read the new state from the properties.
 */
using System.Globalization;
using Tovin.Accounts;
using Tovin.Notifications;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Ambiances;

/// <summary>The timer itself. It counts towards a stored instant, so it needs neither its screen nor a running program.</summary>
public sealed class Countdown : IAccountData
{
    public const float FullSeconds = 3600;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account;
    private readonly TimerSoundService _sounds;
    /// <summary>
    /// Keeps the screen awake, through a pause too: Enter ends it at Idle or Finished.
    /// </summary>
    private Lifetime? _awake;
    private DateTime _endUtc;
    private float _pausedSeconds;
    /// <summary>
    /// Set when Restore finds an end that has already passed, and settled by RingMissedEnd.
    /// </summary>
    private bool _owesEndSound;

    public Countdown(Account account)
    {
        _account = account;
        _sounds = new TimerSoundService(account.lifetime, OnTimerEnd);
        TimerPreferences.Migrate();
        Restore();
    }

    public enum State
    {
        Idle,
        Running,
        Paused,
        Finished,
    }

    public State state { get; private set; }

    public Signal onChanged { get; } = new();

    /// <summary>The seconds that were asked for at the start; 0 stands for the full hour.</summary>
    public float durationAtStart { get; private set; }

    /// <summary>
    /// With the end at 12:00:00, 11:58:30 gives 90. Past the end it stays at 0 until OnTimerEnd
    /// changes the state.
    /// </summary>
    public double remaining => state switch
    {
        State.Running => Math.Max(0, (_endUtc - Clock.UtcNow).TotalSeconds),
        State.Paused => _pausedSeconds,
        _ => 0,
    };

    private NotificationsManager notifications => _account.Get<NotificationsManager>();

    private string endKey => _account.KeyOf("timer_end_utc");

    private string pausedKey => _account.KeyOf("timer_paused_s");

    private string durationKey => _account.KeyOf("timer_dur_start_s");

    private string noticeKey => _account.KeyOf("timer_notif_id");

    private static string title => L.Get("Notification_TimerFinished_Title");

    private static string body => L.Get("Notification_TimerFinished_Body");

    public static float OrFull(float seconds) => seconds > 0 ? seconds : FullSeconds;

    public Task LoadAsync() => Task.CompletedTask;

    public void Forget() => Store();

    public void Start(float seconds)
    {
        // A finished countdown has to be put away with Stop before a new one can start.
        if (state != State.Idle)
            return;
        // Set before RunFor, whose Store writes it. It keeps a 0 as it is; OrFull turns that into
        // 3600 for the run alone.
        durationAtStart = seconds;
        TimerPreferences.PushDuration(seconds);
        RunFor(OrFull(seconds));
    }

    public void TogglePause()
    {
        if (state == State.Paused)
        {
            // The end is computed anew: 90 seconds left, resumed at 12:00:00, end at 12:01:30.
            RunFor(_pausedSeconds);
        }
        else if (state == State.Running && remaining > 0)
        {
            // Read before Enter, since in the Paused state remaining would return this very field.
            _pausedSeconds = (float)remaining;
            Halt();
            Store(() => PlayerPrefs.SetFloat(pausedKey, _pausedSeconds));
            Enter(State.Paused);
        }
    }

    /// <summary>Gives up a countdown, or puts away one that has finished.</summary>
    public void Stop()
    {
        // Halt comes before Store, here and in TogglePause, because it reads the notice's id from
        // a key that Store deletes.
        Halt();
        _sounds.Silence();
        Store();
        Enter(State.Idle);
    }

    /// <summary>An end that came while the program was closed rings when the user looks at the timer, not into the program's start.</summary>
    public void RingMissedEnd()
    {
        if (!_owesEndSound)
            return;
        _owesEndSound = false;
        // Clears the stored end, so that the next program start does not find it missed again.
        Store();
        _sounds.PlayEnd();
    }

    private void Restore()
    {
        durationAtStart = Math.Clamp(PlayerPrefs.GetFloat(durationKey), 0, FullSeconds);
        _pausedSeconds = Math.Min(PlayerPrefs.GetFloat(pausedKey), FullSeconds);
        const DateTimeStyles AsUtc = DateTimeStyles.AdjustToUniversal | DateTimeStyles.AssumeUniversal;
        // Store clears all keys before it writes, so either an end or a pause is stored. Without a
        // readable end, paused seconds above 0 mean Paused. A future end is tracked again without
        // a new notice, as the one from RunFor has its id stored.
        if (!DateTime.TryParse(PlayerPrefs.GetString(endKey), CultureInfo.InvariantCulture, AsUtc, out _endUtc))
            state = _pausedSeconds > 0 ? State.Paused : State.Idle;
        else if (_endUtc > Clock.UtcNow)
            Track();
        else
            (state, _owesEndSound) = (State.Finished, true);
    }

    private void RunFor(float seconds)
    {
        // Marked as UTC, so that the "o" format writes a "Z" and Restore reads back the same
        // instant.
        _endUtc = DateTime.SpecifyKind(Clock.UtcNow.AddSeconds(seconds), DateTimeKind.Utc);
        Store(() =>
        {
            PlayerPrefs.SetString(endKey, $"{_endUtc:o}");
            PlayerPrefs.SetInt(noticeKey, notifications.ScheduleLocal(Type.TimerFinished, title, body, _endUtc));
        });
        Track();
    }

    private void Track()
    {
        _sounds.BeginTracking(_endUtc);
        // Resuming after a pause finds the earlier lifetime still in force and keeps it.
        if (_awake is not { hasEnded: false })
            ScreenAwake.Keep(_awake = _account.lifetime.CreateChild());
        Enter(State.Running);
    }

    private void Halt()
    {
        _sounds.EndTracking();
        notifications.CancelScheduled(PlayerPrefs.GetInt(noticeKey));
    }

    private void OnTimerEnd()
    {
        // Forgotten at once, so that a restart does not report this end a second time.
        Store();
        Enter(State.Finished);
        notifications.ShowDueNotices(); // after the computer's sleep it would lag behind the sound
        // The timer's own screen shows the finish itself, so the popup is for users who are
        // elsewhere.
        if (_app.menuManager.currentMenu is not MenuWidgetTimeTimer)
            notifications.FirePopupOnly(Type.TimerFinished, title, body);
    }

    private void Enter(State next)
    {
        // Set before the signal is raised, because listeners read the state from here.
        state = next;
        if (next is State.Idle or State.Finished)
            _awake?.End();
        onChanged.Raise();
    }

    /// <param name="write">Writes the countdown in progress; without one nothing stays stored.</param>
    private void Store(Action? write = null)
    {
        foreach (var key in new[] { endKey, pausedKey, durationKey, noticeKey })
            PlayerPrefs.DeleteKey(key);
        if (write != null)
        {
            write();
            PlayerPrefs.SetFloat(durationKey, durationAtStart);
        }
        PlayerPrefs.Save();
    }
}
