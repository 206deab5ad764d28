/*
 * Is the screen of the account's Countdown, which holds the real state; this class keeps no time
 * of its own. Field, dial and quick picks all meet in SetDuration, and the buttons call Countdown,
 * whose onChanged leads back to OnStateChanged and ShowState. ShowState ends in FollowTime, which
 * redraws the time and, while the countdown runs in sight, starts CountOn. That method redraws at
 * the next change of digits and then sets itself up again.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.VisualTree;
using FluentIcons.Common;
using static Tovin.Ambiances.Countdown;
using Pick = Avalonia.Controls.Primitives.ToggleButton;

namespace Tovin.Ambiances;

/// <summary>Sets, starts and shows the countdown.</summary>
public partial class MenuWidgetTimeTimer : MenuWidgetBase
{
    private const double LeastDial = 150;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Countdown _countdown;
    /// <summary>
    /// The redraws now in progress. FollowTime ends them before it starts new ones, so two chains
    /// do not run side by side.
    /// </summary>
    private Lifetime? _counting;

    public MenuWidgetTimeTimer()
    {
        InitializeComponent();
        _countdown = _app.countdown;
        GuideAnchors.Register(this, "Duration", _timeInput);
        GuideAnchors.Register(this, "Start", _startButton, _pauseButton, _stopButton);

        _timeInput.SetAccessibleLabel("Accessibility_TimerDial");
        _timeInput.SetPickerTitle("Accessibility_TimerDial");
        _timeInput.InitTime(FullSeconds, showSeconds: true, showHours: true);
        _timeInput.SetRange(0, FullSeconds);
        // A change by field or dial passes no pick, which unchecks all the quick picks.
        _timeInput.onTimeChanged += seconds => SetDuration(seconds);
        _visualTimer.onTimeChanged += seconds => SetDuration(seconds);

        _startButton.Click += (_, _) => _countdown.Start(_timeInput.timeInSecond);
        _pauseButton.Click += (_, _) => _countdown.TogglePause();
        _stopButton.Click += (_, _) => OnStopClicked();
        _finishDismissButton.Click += (_, _) => OnStopClicked();
        _directionButton.Click += (_, _) => OnDirectionToggleClicked();
        _colorButton.Click += (_, _) => TimerPreferences.PickColor(ShowLook);
        _settingsButton.Click += (_, _) => _app.menuManager.Open<MenuTimeTimerSettings>();

        _countdown.onChanged.Listen(lifetime, OnStateChanged);
        _app.menuManager.onCurrentChanged.Listen(lifetime, FollowTime);
        // The subscription hangs on the window class and not on this control, so it has to be tied
        // to the lifetime or it would outlive the screen.
        lifetime.Keep(Window.WindowStateProperty.Changed.AddClassHandler<Window>((_, _) => FollowTime()));
        // The dial's room depends on the visible page, on the run buttons and on the part beside
        // or below the dial, so a change in one of them measures it again.
        _parts.EffectiveViewportChanged += (_, _) => FitDial();
        _runButtons.SizeChanged += (_, _) => FitDial();
        _parts.Children[1].SizeChanged += (_, _) => FitDial();
        ShowLook();
        ShowState();
    }

    /// <summary>
    /// The first arm that fits wins, so those with zeros come before the general ones: 45 gives "45
    /// s", 300 "5 min", 90 "1:30", 3600 "1 h", 3900 "1 h 05" and 3725 "1:02:05".
    /// </summary>
    public static string ShortForm(int seconds) => (seconds / 3600, seconds / 60 % 60, seconds % 60) switch
    {
        (0, 0, var s) => $"{s} s",
        (0, var m, 0) => $"{m} min",
        (0, var m, var s) => $"{m}:{s:00}",
        (var h, 0, 0) => $"{h} h",
        (var h, var m, 0) => $"{h} h {m:00}",
        var (h, m, s) => $"{h}:{m:00}:{s:00}",
    };

    public override void Activation()
    {
        base.Activation();
        ShowLook();
        FollowTime();
        _countdown.RingMissedEnd();
    }

    private void OnStopClicked()
    {
        // Comes before Stop, whose signal redraws the screen as Idle, and Idle shows what the
        // field holds. The user thus gets back the duration of the last start.
        SetDuration(_countdown.durationAtStart);
        _countdown.Stop();
    }

    private void OnDirectionToggleClicked()
    {
        TimerPreferences.fillClockwise = !TimerPreferences.fillClockwise;
        ShowLook();
    }

    private void SetDuration(float seconds, Pick? from = null)
    {
        _timeInput.SetTime(OrFull(seconds)); // field and dial always tell the same
        // Also checks the clicked pick again, as a second click on it would otherwise switch it
        // off.
        foreach (var pick in _quickPicksRoot.Children.Cast<Pick>())
            pick.IsChecked = pick == from;
        ShowTime();
    }

    /// <summary>Beside its digits the dial takes the room that there is. Above them it gets smaller, to keep them and the word for a pause in sight.</summary>
    private void FitDial()
    {
        // Without a scrolling page around it there is nothing to measure; a later layout event
        // tries again.
        if (_parts.FindAncestorOfType<ScrollViewer>() is not { Content: Control { Margin: var covered } } page)
            return;
        var room = page.Bounds.Height - covered.Top - covered.Bottom - _parts.RowSpacing;
        var isBeside = _parts.ColumnDefinitions.Count > 0;
        // The lowest line that must stay in sight: the word for a pause if it shows, otherwise the
        // digits.
        var lastLine = _visualPause.IsVisible ? _visualPause.Bounds : _digits.Bounds;
        // With a room of 500 and a last line that ends at 120, a dial above its digits may take
        // 380, or VisualTimer.Side if that is less. Beside them it may take all 500. It is not
        // pressed below 150.
        _visualTimer.MaxHeight = Math.Max(LeastDial, isBeside ? room : Math.Min(VisualTimer.Side, room - lastLine.Bottom));
    }

    private void ShowLook()
    {
        var clockwise = TimerPreferences.fillClockwise;
        _visualTimer.SetLook(clockwise, TimerPreferences.color);
        Look.SetIcon(_directionButton, clockwise ? Symbol.ArrowRotateClockwise : Symbol.ArrowRotateCounterclockwise);
        TextLocalisation.SetTipId(_directionButton, clockwise ? "MenuWidgetTimeTimer_Clockwise" : "MenuWidgetTimeTimer_CounterClockwise");
    }

    /// <summary>The button that had the keyboard has gone: the one that leads on takes it.</summary>
    private void OnStateChanged()
    {
        // Runs even when another screen is open, so that this one is right on return. Focus and
        // announcement are left to the current screen.
        ShowState();
        if (_app.menuManager.currentMenu != this)
            return;
        var next = _countdown.state switch { State.Idle => _startButton, State.Finished => _finishDismissButton, _ => _pauseButton };
        // An open popup keeps the keyboard. The button can take the focus because ShowState has
        // made it visible.
        if (_app.popupManager.topPopup == null)
            next.Focus();
        if (_countdown.state != State.Finished)
            return;
        _visualFinish.BringIntoView();
        AccessibilityManager.Announce(L.Get("MenuWidgetTimeTimer_Finished"));
    }

    private void ShowState()
    {
        var state = _countdown.state;
        _startButton.IsVisible = _visualInstructions.IsVisible = state == State.Idle;
        _runButtons.IsVisible = state is State.Running or State.Paused;
        _visualPause.IsVisible = state == State.Paused;
        _visualFinish.IsVisible = state == State.Finished;
        _visualTimer.isLocked = state != State.Idle;
        Look.SetIcon(_pauseButton, state == State.Paused ? Symbol.Play : Symbol.Pause);
        TextLocalisation.SetId(_pauseButton, state == State.Paused ? "MenuWidgetTimeTimer_Resume" : "MenuWidgetTimeTimer_Pause");
        // Start has put its duration into the preferences, so the picks are made anew whenever the
        // timer is idle again.
        if (state == State.Idle)
            ShowQuickPicks();
        FollowTime();
    }

    private void ShowQuickPicks()
    {
        _quickPicksRoot.Children.Clear();
        foreach (var seconds in TimerPreferences.lastDurations)
        {
            var pick = new Pick { Classes = { "pick" }, Content = ShortForm(seconds) };
            AccessibleElement.Ensure(pick).runtimeLabel = AccessibilityLabels.SpokenDuration(seconds);
            pick.Click += (_, _) => SetDuration(seconds, pick);
            _quickPicksRoot.Children.Add(pick);
        }
        _quickPicksRoot.IsVisible = _quickPicksRoot.Children.Count > 0;
    }

    /// <summary>The disc moves by a tenth of a degree a second: it is drawn when the digits change, and only while it can be seen.</summary>
    private void FollowTime()
    {
        // Called on changes of state, screen and window. The time is drawn once in any case, so a
        // paused or finished timer is right too; the chain goes on only for a running one that can
        // be seen.
        _counting?.End();
        ShowTime();
        if (_countdown.state == State.Running && _app.menuManager.currentMenu == this && _app.shell.window.WindowState != WindowState.Minimized)
            CountOn(_counting = lifetime.CreateChild());
    }

    private void CountOn(Lifetime counting)
    {
        _visualTimer.PulseNearEnd(counting);
        // With 12.3 seconds left the next redraw comes in 0.3 seconds, with exactly 12 in a whole
        // one. The least wait of a millisecond keeps a tiny remainder from becoming a wait of
        // zero.
        var untilNextDigit = _countdown.remaining % 1 is > 0 and var part ? part : 1;
        counting.Once(TimeSpan.FromSeconds(Math.Max(untilNextDigit, 0.001)), () =>
        {
            ShowTime();
            // Uses the same lifetime, so ending _counting stops the whole chain.
            CountOn(counting);
        });
    }

    private void ShowTime()
    {
        // An idle countdown has 0 remaining, so the duration set in the field is shown instead.
        var seconds = _countdown.state == State.Idle ? _timeInput.timeInSecond : _countdown.remaining;
        _visualTimer.Show(seconds, _countdown.state == State.Running);
        _timerLabel.Show(seconds);
    }
}
