/*
 * Lists the voices of the catalog, then those that only the speech service knows, and lets the
 * user choose, download, update or delete them. BuildListAsync fills the rows once, after service
 * and catalog are ready; from then on the events of the rows drive everything. _currentVoice is a
 * pending choice that reaches the preferences only on OK, whereas downloads and deletions take
 * effect at once. _activeDownloads holds a lifetime for each running download by voice id, and
 * with the row's state it decides what a click on the row's button does.
 */
using static Tovin.Voice.VoiceCatalog;
using static Tovin.Voice.VoiceRowView;

namespace Tovin.Voice;

/// <summary>Chooses the voice that speaks for the user, and downloads, updates and deletes the voices of this computer.</summary>
public partial class PopupVoices : Popup
{
    private const double Megabyte = 1_000_000;

    private readonly TovinTTSService _speech = AppManager.instance!.ttsService;
    private readonly VoiceCatalog _catalog = new();
    private readonly List<VoiceRowView> _rows = [];
    private readonly Dictionary<string, Lifetime> _activeDownloads = [];
    private readonly Speaker _speaker;
    private string? _currentVoice;

    public PopupVoices()
    {
        InitializeComponent();
        _speaker = new Speaker(lifetime);
        _okButton.Click += (_, _) => OnOkClicked();
        _fallbackButton.Click += (_, _) => Shell.current!.popups.OpenPopup<PopupFallbackVoice>();
        Run(BuildListAsync);
    }

    public event Action? onValidPopup;

    /// <summary>A click beside the popup must not throw away a download.</summary>
    protected override void OnBackgroundClicked()
    {
        if (_activeDownloads.Count == 0)
            ClosePopup();
    }

    private static string BuildLabelFromManifest(ManifestVoice voice) =>
        TovinTTSService.BuildLabel(TovinTTSService.ParseGender(voice.gender), voice.displayIndex);

    private static RowState MapStatusToRowState(Status status) => status switch
    {
        Status.Downloaded => RowState.Downloaded,
        Status.Updatable => RowState.Updatable,
        _ => RowState.Available,
    };

    private async Task BuildListAsync()
    {
        await _speech.StartAsync().WaitAsync(closing);
        await _catalog.RefreshAsync(closing);
        _loadingSpinner.IsVisible = false;
        _catalog.BuildEntries().ForEach(AddCatalogRow);
        // Needs the catalog rows to be there already, since their ids are what is left out.
        // ConvertAll copies those ids, so the loop may add to _rows while it runs.
        foreach (var voice in _speech.voices.ExceptBy(_rows.ConvertAll(row => row.id), voice => voice.id))
            AddLocalOnlyRow(voice);
        _emptyState.IsVisible = _rows.Count == 0;

        // Without a choice that still holds, the voice that speaks in its place is marked.
        var speaking = _speech.GetVoiceById(TovinTTSService.chosenVoiceId)?.id;
        // False sorts before true, so the speaking voice comes first if its row is downloaded;
        // otherwise the sort keeps list order and the first downloaded row wins. With rows a, b, c
        // downloaded and c speaking, c is marked; with none speaking, a. Without a downloaded row
        // the choice is null.
        SetCurrentVoice(_rows.Where(row => row.isDownloaded).OrderBy(row => row.id != speaking).FirstOrDefault()?.id);
    }

    private void AddCatalogRow(CatalogEntry entry)
    {
        var isRemote = IsRemoteEngine(ResolveEngine(entry.voice));
        var row = AddRow(entry.voice.id, BuildLabelFromManifest(entry.voice), MapStatusToRowState(entry.status));
        // Shows at least 1, so that a small voice does not read as nothing: 300,000 bytes round to
        // 0 and show as 1, 63,400,000 show as 63.
        var size = string.Format(L.Get("VoiceRowView_Size"), Math.Max(1, Math.Round(entry.totalSize / Megabyte)));
        row.SetDetail(entry.voice.languageCode, isRemote ? L.Get("VoiceRowView_Server") : size);
        row.SetCloudBadgeVisible(isRemote);
        _speech.RegisterEdgeVoice(entry.voice);
    }

    private void AddLocalOnlyRow(TovinTTSService.TTSVoiceEntry voice)
    {
        var row = AddRow(voice.id, _speech.GetDisplayLabel(voice), RowState.Downloaded);
        row.SetDetail(voice.language, voice.isRemote ? L.Get("VoiceRowView_Server") : null);
        row.SetCloudBadgeVisible(voice.isRemote);
    }

    private VoiceRowView AddRow(string id, string label, RowState state)
    {
        var row = new VoiceRowView();
        row.Bind(id, label, state, nameof(PopupVoices));
        row.onToggleChanged += OnToggleChanged;
        row.onStateButtonClicked += OnStateButtonClicked;
        _rows.Add(row);
        _toggleGroup.Children.Add(row);
        return row;
    }

    private void SetCurrentVoice(string? voiceId)
    {
        _currentVoice = voiceId;
        // SetSelected raises no toggle event, so marking a voice from code does not make it speak
        // its sample as a user's click does.
        _rows.ForEach(row => row.SetSelected(row.id == voiceId));
    }

    private void OnToggleChanged(VoiceRowView row, bool isOn)
    {
        if (!isOn)
            return;
        _currentVoice = row.id;
        _speaker.Say(L.Get(TovinTTSService.ChoiceTextKey), row.id);
    }

    private void OnStateButtonClicked(VoiceRowView row)
    {
        // Asked before the state, because a cancelled download stays listed while it clears up.
        // Clicks in that time end it again instead of starting a second one for the same files.
        if (_activeDownloads.TryGetValue(row.id, out var download))
            download.End();
        else if (row.state == RowState.Downloaded)
            OnDeleteClicked(row);
        else
            Run(() => DownloadAsync(row));
    }

    private void OnDeleteClicked(VoiceRowView row)
    {
        _speech.RemoveVoice(row.id);
        row.SetState(RowState.Available);
        // The deleted voice must not be saved on OK. With no choice left, OK keeps the stored key
        // untouched.
        if (_currentVoice == row.id)
            SetCurrentVoice(null);
    }

    /// <summary>A cancelled download is listed until it has cleared its files away: the next try needs their names.</summary>
    private async Task DownloadAsync(VoiceRowView row)
    {
        // Fails for a voice that only the speech service knew: after its deletion the row says
        // Available, but the catalog has nothing to download for it.
        if (_catalog.BuildEntries().Find(entry => entry.voice.id == row.id) is not { } entry)
        {
            AppLog.Warning("[PopupVoices] no catalog entry for " + row.id);
            row.ShowProblem("PopupVoices_NotOffered");
            return;
        }
        if (VisualCRuntime.isMissing())
        {
            SayWhereRuntimeIs();
            return;
        }
        // Either Available or Updatable here, so an update that fails or is cancelled shows as an
        // update again, not as a missing voice.
        var before = row.state;
        var download = _activeDownloads[row.id] = lifetime.CreateChild();
        row.SetState(RowState.Downloading);
        var (isInstalled, failureId) = await InstallAsync(entry.voice, row, download.closing);
        download.End();
        _activeDownloads.Remove(row.id);
        // The popup has closed in the meantime, so its row is left alone and nothing is announced.
        if (lifetime.hasEnded)
            return;
        // Must come before ShowProblem, because SetState hides the problem line. A failure without
        // an id just puts the row back.
        row.SetState(isInstalled ? RowState.Downloaded : before);
        if (isInstalled)
            AccessibilityManager.Announce(L.Get("PopupVoices_Installed"));
        else if (failureId != null)
            row.ShowProblem(failureId);
    }

    /// <summary>Said before somebody waits for eighty megabytes that could not speak.</summary>
    private void SayWhereRuntimeIs()
    {
        var address = VisualCRuntime.address;
        var popup = Shell.current!.popups.Tell(L.Get("PopupVoices_Runtime_Title"), string.Format(L.Get("PopupVoices_Runtime_Body"), address));
        popup.ShowVideoButton(L.Get("PopupVoices_Runtime_Get"), () => Run(() => WebLink.OpenAsync(address)));
    }

    /// <summary>A voice whose files are in place is taken into use, even when the user cancelled in the last moment.</summary>
    private async Task<(bool IsInstalled, string? FailureId)> InstallAsync(ManifestVoice voice, VoiceRowView row, CancellationToken cancel)
    {
        var downloader = new VoiceDownloader();
        var progress = new Progress<VoiceDownloader.Progress>(report =>
        {
            // Progress posts its reports, so one can arrive late. DownloadAsync ends the lifetime
            // after success too, which keeps a late report from moving the bar that SetState has
            // put back to 0.
            if (!cancel.IsCancellationRequested)
                row.SetProgress(report.totalFraction);
        });
        try
        {
            if (!await downloader.DownloadAsync(voice, progress, cancel))
                return (false, downloader.failureId);
            await _speech.ReloadVoiceFromDisk(voice.id); // adds one that is new
            return (true, null);
        }
        catch (Exception error) // the row must not stay at its progress bar, whatever a stranger's files do
        {
            AppLog.Error($"[PopupVoices] download exception for {voice.id}: {error.Message}", error);
            return (false, "PopupVoices_NotInstalled");
        }
    }

    private void OnOkClicked()
    {
        if (!string.IsNullOrEmpty(_currentVoice))
        {
            PlayerPrefs.SetString(TovinTTSService.VoiceKey, _currentVoice);
            PlayerPrefsExt.SetDirty();
        }
        onValidPopup?.Invoke();
        ClosePopup();
    }
}
