/*
 * Lets the user edit a set of consents against _server, the last state known from the server.
 * FetchAsync fills _server and the toggles when the menu opens; what is being edited is read back
 * from the toggles whenever it is needed. Saving sends only the differences, and on success the
 * sent state becomes _server. Both ways pass the result on to the user manager, whose listeners
 * hear of it.
 */
namespace Tovin.Wellbeing;

/// <summary>Where the user says, for each indicator, whether the server may work it out.</summary>
public partial class MenuWellnessConsent : Menu
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Dictionary<string, ToggleButton> _toggles = [];
    /// <summary>
    /// Null until a fetch succeeds; as long as it is, there are no unsaved changes and the card is
    /// not shown by FetchAsync.
    /// </summary>
    private WellnessConsent? _server;

    public MenuWellnessConsent()
    {
        InitializeComponent();
        foreach (var name in WellnessConsent.AllNames)
            AddToggle(name);
        _saveButton.Click += (_, _) => OnSaveClicked();
    }

    public override bool showsNavBar => true;

    /// <summary>
    /// Changes still count as unsaved during a save, because _server is replaced only after the
    /// answer; hence the second case.
    /// </summary>
    public override LeaveQuestion? leaveQuestion =>
        !HasUnsavedChanges() ? null : isSaving ? LeaveQuestion.saving : new LeaveQuestion("MenuWellnessConsent_QuitConfirm");

    /// <summary>Until the server has answered nothing else can be chosen: who switches back what may have arrived would leave it there unasked.</summary>
    private bool isSaving => !_card.IsEnabled;

    private WellnessConsent editing => new(_toggles.ToDictionary(row => row.Key, object? (row) => row.Value.IsChecked == true));

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        // Fetches only while nothing is known, so that opening the menu again does not overwrite
        // toggles the user has changed.
        if (_server == null)
            Run(FetchAsync);
    }

    private void AddToggle(string name)
    {
        var toggle = _toggles[name] = new ToggleButton();
        TextLocalisation.SetId(toggle, IndicatorTexts.IndicatorLocKey(name));
        TextLocalisation.SetDetailId(toggle, "MenuWellnessConsent_Explain_" + name);
        toggle.OnUserChange(_ =>
        {
            _statusLabel.Hide(); // "saved" would no longer be true
            RefreshSaveButton();
        });
        _rows.Children.Add(toggle);
    }

    /// <summary>
    /// After a failure _server is null, so both the retry in the notice and the next opening can
    /// fetch again.
    /// </summary>
    private async Task FetchAsync()
    {
        _notice.Hide();
        _server = await _app.LoadQuietlyAsync(() => new WebServiceApiWellnessConsentGet().ReadAsync(closing));
        if (_server == null)
        {
            _notice.ShowFailure(() => Run(FetchAsync));
            return;
        }
        foreach (var (name, toggle) in _toggles)
            toggle.SetValue(_server.IsEnabled(name));
        _card.IsVisible = true;
        _app.userManager.UpdateWellnessConsent(_server);
    }

    private void OnSaveClicked()
    {
        if (!isSaving && HasUnsavedChanges())
            _app.Run(() => SaveAsync(editing.DiffAgainst(_server), editing));
    }

    /// <summary>Runs to its end without the screen too: nobody must believe a consent withdrawn that is not.</summary>
    private async Task SaveAsync(Dictionary<string, bool> diff, WellnessConsent sent)
    {
        // Disabling the card is also what makes isSaving true, which blocks a second save and
        // keeps the toggles equal to what was sent.
        _card.IsEnabled = false;
        _statusLabel.Hide();
        var sign = new FailureSign(lifetime, _statusLabel) { title = L.Get("MenuWellnessConsent_Title"), lateTextId = "Wellbeing_NotSaved" };
        var isSaved = await _app.SaveAsync(new WebServiceApiWellnessConsentPatch(diff), sign);
        _card.IsEnabled = true;
        // The toggles and _server keep their difference, so the save button stays for another try.
        if (!isSaved)
            return;
        _server = sent;
        _app.userManager.UpdateWellnessConsent(sent);
        // Has to come after _server is replaced; before that the differences would still be there
        // and the button would stay.
        RefreshSaveButton();
        _statusLabel.Show("MenuWellnessConsent_Saved", "success");
    }

    private bool HasUnsavedChanges() => _server != null && editing.DiffAgainst(_server).Count > 0;

    private void RefreshSaveButton() => _saveButton.ShowOnlyIf(HasUnsavedChanges(), this);
}
