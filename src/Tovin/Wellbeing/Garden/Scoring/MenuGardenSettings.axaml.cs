/*
 * Lets the user weigh the garden's criteria, choose how many days count and save both to the
 * server. FetchAsync loads catalog, settings and garden state as the menu opens, and BuildRows
 * makes a row for each criterion shown. A row writes straight into its CriterionWeight in
 * _weights; its event then rebalances the others, and Refresh draws everything again from the
 * fields and sliders. Unsaved changes are found by comparing with _savedWeights and
 * _savedWindowDays, which move only after a load or a successful save. The ambient volume goes its
 * own way and takes effect at once.
 */
namespace Tovin.Wellbeing;

/// <summary>Which criteria make the garden grow, how much each counts and over how many days; and how loud the garden is.</summary>
public partial class MenuGardenSettings : Menu, ITextLocalizer
{
    private const string NoneEnabled = "MenuGardenSettings_NoneEnabledError";
    /// <summary>
    /// On the scale from 0 to 1 that the rows take: 50 / 100 = 0.5. It is shown as long as no
    /// garden state is there.
    /// </summary>
    private const float NEUTRAL_RATIO = CriterionWeights.NEUTRAL_SCORE / 100;

    /// <summary>
    /// Their order is the order of the rows.
    /// </summary>
    private static readonly string[] VISIBLE_KEYS = ["energy.time_above_threshold", "emotions.average", "tasks.completion_ratio"];
    private static readonly TimeSpan StatusAutoHideDelay = TimeSpan.FromSeconds(3);

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _statusHiding;
    /// <summary>
    /// Empty until the first load. Its snapshot then equals the empty _savedWeights, so nothing
    /// counts as changed and Refresh can already run.
    /// </summary>
    private CriterionWeights _weights = new([], null);
    private List<Criterion> _catalog = [];
    private GardenSettings? _initialSettings;
    private GardenState? _gardenState;

    // What the server holds.
    private int?[] _savedWeights = [];
    private int _savedWindowDays = GardenSettings.DefaultWindowDays;

    /// <summary>
    /// Keeps a second press from sending again, and turns the question on leaving into the one
    /// about saving.
    /// </summary>
    private bool _isSending;

    public MenuGardenSettings()
    {
        InitializeComponent();
        _statusHiding = new Latest(lifetime);
        _saveButton.Click += (_, _) => _app.Run(() => SaveAsync(recalculates: false));
        _recalcButton.Click += (_, _) => _app.Run(() => SaveAsync(recalculates: true));
        _windowSlider.SetRange(1, GardenSettings.MaxWindowDays);
        // Starts at the value that windowChanged compares with, so an untouched menu can be left
        // without a question.
        _windowSlider.SetValue(_savedWindowDays);
        _windowSlider.OnUserChange(_ => Refresh());
        _ambientSlider.SetValue(Math.Round(AudioVolumes.Get(AudioVolumes.Channel.Ambiance) * 100));
        _ambientSlider.OnUserChange(OnAmbientVolumeChanged);
        Refresh();
    }

    public IEnumerable<CriterionWeightRow> rows => _rowsParent.Children.Cast<CriterionWeightRow>();

    /// <summary>
    /// While a save is under way the saved values are still the old ones, so the changes count as
    /// open until the answer is in.
    /// </summary>
    public override LeaveQuestion? leaveQuestion =>
        !windowChanged && !weightsChanged ? null : _isSending ? LeaveQuestion.saving : new LeaveQuestion("PopupConfirm_QuitGardenSettings");

    private int currentWindowDays => (int)Math.Round(_windowSlider.Value);

    private bool windowChanged => currentWindowDays != _savedWindowDays;

    /// <summary>
    /// Compares values, not moves: 50, 30, 20 becomes 60, 24, 16 when the first slider goes to 60,
    /// and is unchanged again once it is back at 50.
    /// </summary>
    private bool weightsChanged => !_weights.Snapshot().SequenceEqual(_savedWeights);

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        Run(FetchAsync);
    }

    public void OnLanguageChanged() => Refresh();

    private async Task FetchAsync()
    {
        _notice.Hide();
        var (catalog, settings, state) = await _app.LoadQuietlyAsync(() => ReadAllAsync(), lifetime);
        // The menu may have begun to close during the wait; nothing below may touch it then.
        closing.ThrowIfCancellationRequested();
        if (catalog == null || settings == null) // weights shown now would be nobody's, and could not be saved
        {
            _notice.ShowFailure(() => Run(FetchAsync));
            return;
        }
        (_catalog, _initialSettings, _gardenState) = (catalog.Criteria, settings, state);
        // Must come before the snapshot, since it replaces _weights. The snapshot thus holds the
        // weights already brought to 100: 40, 40, 40 from the server become 34, 33, 33, and this
        // does not count as a change by the user.
        BuildRows(settings);
        (_savedWeights, _savedWindowDays) = (_weights.Snapshot(), settings.ScoringWindowDays);
        _windowSlider.SetValue(_savedWindowDays);
        _windowRow.IsVisible = true;
        Refresh();

        async Task<(CriterionCatalog?, GardenSettings?, GardenState?)> ReadAllAsync()
        {
            // All three requests are started before the first is awaited, so they run side by
            // side.
            var criteria = new WebServiceApiCriteriaCatalog().ReadAsync(closing);
            var weights = new WebServiceApiGardenSettingsGet().ReadAsync(closing);
            var garden = new WebServiceApiGardenState().ReadAsync(closing);
            return (await criteria, await weights, await garden);
        }
    }

    private void BuildRows(GardenSettings settings)
    {
        // A key that the catalog lacks gives null and drops out here. An empty catalog is not
        // searched at all, which spares a warning for each key.
        var shown = _catalog.Count == 0 ? [] : VISIBLE_KEYS.Select(FindCriterion).OfType<Criterion>().ToList();
        // Built from the same list in the same order, which is what lets Zip pair each criterion
        // with its own weight.
        _weights = new CriterionWeights(shown.Select(criterion => criterion.Key!), settings);
        _rowsParent.Children.Clear();
        foreach (var (criterion, weight) in shown.Zip(_weights.all))
        {
            var row = new CriterionWeightRow { criterion = criterion, weight = weight };
            row.onStateChanged += OnRowStateChanged;
            _rowsParent.Children.Add(row);
        }
    }

    private Criterion? FindCriterion(string key)
    {
        // If a key is there twice, the last one counts.
        var criterion = _catalog.FindLast(one => one.Key == key);
        if (criterion == null)
            AppLog.Warning($"[MenuGardenSettings] Catalog missing criterion '{key}' — skipped. Backend must register it.");
        return criterion;
    }

    /// <summary>
    /// The row has already written the new value into its weight. Rebalancing changes the other
    /// weights too, so Refresh has to follow and show them all.
    /// </summary>
    private void OnRowStateChanged(CriterionWeightRow row, CriterionWeightRow.ChangeKind kind)
    {
        if (kind == CriterionWeightRow.ChangeKind.Toggle)
            _weights.RebalanceAfterToggle();
        else
            _weights.RebalanceAfterSlider(row.weight);
        Refresh();
        if (_weights.enabled.Count == 0)
            ShowError(NoneEnabled);
        else
            HideStatus();
    }

    /// <summary>The garden below follows while the slider moves. It is no part of what is saved.</summary>
    private void OnAmbientVolumeChanged(double percent)
    {
        // The slider counts in percent, the volume from 0 to 1: 37.4 is set as 0.37.
        AudioVolumes.Set(AudioVolumes.Channel.Ambiance, (float)Math.Round(percent) / 100);
        Refresh();
    }

    /// <summary>
    /// Can be called at any time, as it only reads the present state; before the first load there
    /// are simply no rows.
    /// </summary>
    private void Refresh()
    {
        var days = currentWindowDays;
        foreach (var row in rows)
            row.Show(CriterionLabels.Of(row.criterion, days), _gardenState?.GetCriterionScoreRatio(row.weight.Key) ?? NEUTRAL_RATIO);
        _windowLabel.Text = string.Format(L.Get(days == 1 ? "MenuGardenSettings_WindowDay" : "MenuGardenSettings_WindowDays"), days);
        _ambientLabel.Text = string.Format(L.Get("MenuGardenSettings_AmbientVolume"), Math.Round(_ambientSlider.Value));
        _gardenScoreLabel.IsVisible = _gardenState != null && _weights.all.Count > 0;
        if (_gardenState != null)
            _gardenScoreLabel.Text = string.Format(L.Get("MenuGardenSettings_CurrentScore"), _weights.ComputeLocalScore(_gardenState));

        // Other days mean other scores, which only the server can work out.
        (_recalcButton.IsVisible, _saveButton.IsVisible) = (windowChanged, weightsChanged && !windowChanged);
        // With no criterion on there are no weights to send, and ReadForm would return null.
        _recalcButton.IsEnabled = _saveButton.IsEnabled = _weights.enabled.Count > 0;
    }

    /// <summary>
    /// Both buttons send weights and days alike; recalculates only adds a fresh read of the garden
    /// state afterwards.
    /// </summary>
    private async Task SaveAsync(bool recalculates)
    {
        if (_isSending || ReadForm() is not { } settings)
            return;
        var sentWeights = _weights.Snapshot(); // what is changed from now on is not saved yet
        _isSending = true;
        var sign = new FailureSign(lifetime, _status) { title = L.Get("MenuGardenSettings_Title"), lateTextId = "Wellbeing_NotSaved" };
        var isSaved = await _app.SaveAsync(new WebServiceApiGardenSettingsPut(settings), sign);
        var state = isSaved && recalculates && !lifetime.hasEnded
            ? await _app.LoadQuietlyAsync(() => new WebServiceApiGardenState().ReadAsync(closing), lifetime)
            : null;
        // Cleared before the return below, so that a failed save can be tried again. The saved
        // values stay as they were then, and the changes still count as unsaved.
        _isSending = false;
        if (!isSaved || lifetime.hasEnded)
            return;
        (_savedWeights, _savedWindowDays, _gardenState) = (sentWeights, settings.ScoringWindowDays, state ?? _gardenState);
        if (recalculates && state == null)
            ShowError("MenuGardenSettings_NotRecalculated"); // saved all the same
        else
            ShowSuccess(recalculates ? "MenuGardenSettings_Recalculated" : "MenuWellnessConsent_Saved");
    }

    /// <summary>None, with the reason shown, when there is nothing that could be sent.</summary>
    private GardenSettings? ReadForm()
    {
        // Keys from the loaded settings and the whole catalog go along, so a criterion without a
        // row is sent with 0.
        var catalogKeys = _catalog.Select(one => one.Key);
        if (_initialSettings is { } loaded && _weights.ComputeWeightsForSave([.. loaded.CriteriaWeights.Keys, .. catalogKeys]) is { } weights)
            return new GardenSettings(null) { Enabled = loaded.Enabled, CriteriaWeights = weights, ScoringWindowDays = currentWindowDays };
        ShowError(NoneEnabled);
        return null;
    }

    private void ShowSuccess(string textId)
    {
        if (_saveButton.IsFocused || _recalcButton.IsFocused)
            Focus(); // the button is about to go
        Refresh();
        _status.Show(textId, "success");
        _statusHiding.After(StatusAutoHideDelay, _status.Hide);
    }

    private void ShowError(string textId)
    {
        // An earlier success may still have its timer running, which would hide this error too
        // soon. The error gets no timer of its own.
        _statusHiding.Stop();
        _status.Show(textId);
    }

    private void HideStatus()
    {
        _statusHiding.Stop();
        _status.Hide();
    }
}
