/*
 * Leads the user through permission, recording, listening and saving in one popup. The field _take
 * and the recorded clip together decide which buttons show and where the focus goes. A start asks
 * for leave, creates the take and runs the clock once the microphone listens. The stop button and
 * the time limit end it through OnStopClicked, a lost or failed capture through OnCaptureEnded;
 * both clear _take in EndTake before they draw the buttons again.
 */
using System.Text;
using Avalonia.Input;
using static System.FormattableString;

namespace Tovin.Voice;

/// <summary>Records a message in the user's own voice, to be heard, named and saved.</summary>
public partial class PopupRecordMic : Popup
{
    /// <summary>What one system or another refuses in a file name.</summary>
    private const string Unfit = "<>:\"/\\|?*";

    /// <summary>Letters of the name that go into the file name: with four bytes each they still fit.</summary>
    private const int LongestFileName = 50;

    /// <summary>
    /// The same 10 seconds that give the capture buffer its size, so the clock and the buffer run
    /// out together.
    /// </summary>
    private static readonly TimeSpan Longest = TimeSpan.FromSeconds(RecordMic.lengthSec);

    private readonly RecordMic _mic;
    /// <summary>
    /// Set from the start until the recording ends, also while the microphone is still being
    /// opened.
    /// </summary>
    private Lifetime? _take;

    public PopupRecordMic()
    {
        InitializeComponent();
        _mic = new RecordMic(AppManager.instance!.account, lifetime);
        _mic.onCaptureEnded += OnCaptureEnded;
        _startButton.Click += (_, _) => Run(StartAsync);
        _startAgainButton.Click += (_, _) => Run(StartAsync);
        _stopButton.Click += (_, _) => OnStopClicked();
        _playButton.Click += (_, _) => _mic.Play();
        _saveButton.Click += (_, _) => Run(SaveAsync);
        _permissionsButton.Click += (_, _) => Shell.current!.popups.OpenPopup<PopupPermissions>();
        AppPermissions.onChanged.Listen(lifetime, ShowPermission);
        ShowTime(TimeSpan.Zero);
        ShowButtons();
        Run(AskFirstAsync);
    }

    /// <summary>The recording is on the disk: the name as typed, and that of its file without the ending.</summary>
    public event Action<string, string>? onSaveClicked;

    /// <summary>While the microphone listens, leaving ends that at once.</summary>
    public override LeaveQuestion? leaveQuestion => _take == null && _mic.recordedClip != null ? LeaveQuestion.form : null;

    /// <summary>
    /// Asks in the same order as ShowButtons, so that the focus goes to a button of the present
    /// state.
    /// </summary>
    protected override IInputElement FirstFocus() => _take != null ? _stopButton : _mic.recordedClip != null ? _playButton : _startButton;

    private static string ToFileName(string name)
    {
        // Counted in runes, so no surrogate pair is cut in half. At most 50 * 4 bytes, 16 for the
        // time and 4 for ".wav" make 220.
        var fit = name.EnumerateRunes().Where(letter => !Rune.IsControl(letter) && !Unfit.Contains(letter.ToString())).Take(LongestFileName);
        // The time keeps equal names apart and leaves a usable file name when no letter of the
        // typed one is fit.
        return Invariant($"{string.Concat(fit)}_{Clock.Now:yyyyMMdd_HHmmss}");
    }

    private async Task AskFirstAsync()
    {
        await Task.Yield(); // the question must lie over this popup, which is not open yet
        if (isOpen)
            await AskAsync();
    }

    private async Task<bool> AskAsync()
    {
        var isAllowed = await AppPermissions.RequestAsync(AppPermissions.Kind.Microphone);
        ShowPermission();
        return isAllowed;
    }

    private async Task StartAsync()
    {
        // Checked after the wait: meanwhile the popup may have closed, or a second click may have
        // begun a take.
        if (!await AskAsync() || !isOpen || _take != null)
            return;
        // The local copy stays with this start, while the field can be cleared or replaced during
        // the wait below.
        var take = _take = lifetime.CreateChild();
        ShowTime(TimeSpan.Zero);
        ShowButtons();
        if (await _mic.StartRecordingAsync())
            RunClock(take);
    }

    private void RunClock(Lifetime take)
    {
        // Time runs from here and not from the click, as opening the microphone may take a while.
        var start = Clock.provider.GetTimestamp();
        TextLocalisation.SetId(_hint, "PopupRecordMic_Recording");
        take.Once(Longest, () =>
        {
            // Stopping comes first: it ends the take, so no later frame can overwrite the full
            // time shown next.
            OnStopClicked();
            ShowTime(Longest);
            AccessibilityManager.Announce(L.Get("PopupRecordMic_TimeUp"));
        });
        FrameClock.Start(_ =>
        {
            if (!take.hasEnded)
                ShowTime(Clock.provider.GetElapsedTime(start));
            return !take.hasEnded;
        });
    }

    private void OnStopClicked()
    {
        // Read before StopRecording, which ends the capture and so resets isRecording. It is false
        // for a start that was cancelled, and then no message is due.
        var wasRecording = _mic.isRecording;
        // Must come before StopRecording: the end of the capture raises onCaptureEnded, and with
        // _take still set that would count as a lost microphone.
        EndTake();
        var isKept = _mic.StopRecording();
        ShowButtons();
        if (wasRecording && (!isKept || RecordMic.MeasurePeak(_mic.recordedClip) < RecordMic.Audible))
            _info.ShowInView("PopupRecordMic_NothingHeard");
    }

    /// <summary>Only a capture that nobody has stopped needs a word.</summary>
    private void OnCaptureEnded()
    {
        if (_take == null || !isOpen)
            return;
        EndTake();
        // A lost capture is not kept, so this is the length of the recording before it, or zero
        // without one.
        ShowTime(TimeSpan.FromSeconds(_mic.recordedClip?.length ?? 0));
        ShowButtons();
        // Comes before the message below, because with leave given it hides _info. Without leave
        // its own message stays.
        ShowPermission();
        if (MicrophoneAccess.isAllowed)
            _info.ShowInView("PopupRecordMic_NoMicrophone");
    }

    private void EndTake()
    {
        _take?.End();
        _take = null;
    }

    private async Task SaveAsync()
    {
        var name = _inputName.inputField.Text ?? "";
        // Made once and used for both the file and the event, since a second call could carry a
        // later time.
        var filename = ToFileName(name);
        if (!await this.WaitForAsync(() => _mic.SaveWavAsync(name, filename)))
        {
            _info.ShowInView("PopupRecordMic_NotSaved");
            return;
        }
        // Hidden only after success: a failed save can be tried again, a finished one not
        // repeated.
        _saveButton.IsVisible = false;
        this.Finish(() => onSaveClicked?.Invoke(name, filename)).Invoke();
    }

    private void ShowPermission()
    {
        _permissionsButton.IsVisible = !MicrophoneAccess.isAllowed;
        if (MicrophoneAccess.isAllowed)
            _info.Hide();
        else
            _info.ShowInView("PopupRecordMic_NotAllowed", "info");
    }

    /// <summary>
    /// A late frame may lie past the limit, so the time is capped. 3.25 seconds show as 0:03:250.
    /// </summary>
    private void ShowTime(TimeSpan time) => _body.Text = Invariant($@"0:{(time < Longest ? time : Longest):ss\:fff}");

    private void ShowButtons()
    {
        // With a take only stop shows; without one, the recorded part and save if there is a clip,
        // or else start.
        _stopButton.IsVisible = _take != null;
        _recorded.IsVisible = _saveButton.IsVisible = _take == null && _mic.recordedClip != null;
        _startButton.IsVisible = _take == null && _mic.recordedClip == null;
        _hint.IsVisible = !_recorded.IsVisible;
        TextLocalisation.SetId(_hint, _take != null ? "PopupRecordMic_Starting" : "PopupRecordMic_Hint");
        if (Shell.current!.popups.topPopup == this)
            TakeFocus(); // the button that had it is gone
    }
}
