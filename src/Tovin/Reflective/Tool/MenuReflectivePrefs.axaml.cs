using Avalonia.Controls.Primitives;

namespace Tovin.Reflective;

/// <summary>Where the user says how the companion behaves, and what it may know.</summary>
public partial class MenuReflectivePrefs : Menu
{
    private const int MaxLevel = 100;

    private readonly AppManager _app = AppManager.instance!;
    private ReflectivePrefs? _server;
    private ReflectivePeriod _defaultPeriod;

    public MenuReflectivePrefs()
    {
        InitializeComponent();
        Layout.SetColumns(_address, TilePanel.ColumnsProperty, 2);
        _warmthSlider.InitSlider(0, MaxLevel, 1, "F0");
        _encouragementSlider.InitSlider(0, MaxLevel, 1, "F0");
        _periodScrollBase.InitElems(ReflectivePeriodExtensions.Tabs(), tab => _defaultPeriod = ReflectivePeriodExtensions.FromApiString(tab.id));
        // "Saved" is no longer true after any change.
        _form.AddHandler(ToggleButton.IsCheckedChangedEvent, (_, _) => _status.Hide());
        _form.AddHandler(RangeBase.ValueChangedEvent, (_, _) => _status.Hide());
        _saveButton.Click += (_, _) => OnSaveClicked();
    }

    public override bool showsNavBar => true;

    public override LeaveQuestion? leaveQuestion =>
        _server == null || editing.IsSameAs(_server) ? null : isSaving ? LeaveQuestion.saving : new LeaveQuestion("MenuReflective_Quit");

    /// <summary>Until the server has answered nothing else can be chosen: who switches back what may have arrived would leave it there unasked.</summary>
    private bool isSaving => !_form.IsEnabled;

    private ReflectivePrefs editing => new()
    {
        enabled = _enabledToggle.IsChecked == true,
        addressForm = _addressVousToggle.IsChecked == true ? ReflectiveAddressForm.Vous : ReflectiveAddressForm.Tu,
        warmth = Math.Clamp((int)_warmthSlider.Value, 0, MaxLevel),
        encouragement = Math.Clamp((int)_encouragementSlider.Value, 0, MaxLevel),
        defaultPeriod = _defaultPeriod,
        sendIndicatorSummary = _shareIndicatorsToggle.IsChecked == true,
    };

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        if (_server == null)
            Run(LoadAsync);
    }

    private async Task LoadAsync()
    {
        _notice.Hide();
        _server = await _app.LoadQuietlyAsync(() => new WebServiceApiReflectivePrefsGet().ReadAsync(closing));
        if (_server == null)
            _notice.ShowFailure(() => Run(LoadAsync));
        else
            PopulateUI(_server);
    }

    private void PopulateUI(ReflectivePrefs prefs)
    {
        _enabledToggle.SetValue(prefs.enabled);
        _addressTuToggle.SetValue(prefs.addressForm == ReflectiveAddressForm.Tu);
        _addressVousToggle.SetValue(prefs.addressForm == ReflectiveAddressForm.Vous);
        _warmthSlider.SetValue(prefs.warmth);
        _encouragementSlider.SetValue(prefs.encouragement);
        _shareIndicatorsToggle.SetValue(prefs.sendIndicatorSummary);
        _defaultPeriod = prefs.defaultPeriod;
        _periodScrollBase.SetElemSelected(_defaultPeriod.ToApiString());
        _form.IsVisible = true;
    }

    private void OnSaveClicked()
    {
        if (_server != null && !isSaving)
            _app.Run(() => SaveAsync(editing));
    }

    /// <summary>Runs to its end without the screen too: nobody must believe the sharing off when it is not.</summary>
    private async Task SaveAsync(ReflectivePrefs sent)
    {
        _form.IsEnabled = false;
        _status.Hide();
        var sign = new FailureSign(lifetime) { textId = "ReflectiveError_Generic", lateTextId = "Wellbeing_NotSaved" };
        var saved = await _app.SaveAsync(new WebServiceApiReflectivePrefsPatch(sent.ToApiDict()), sign);
        _form.IsEnabled = true;
        if (saved == null)
            return;
        _server = saved;
        PopulateUI(saved);
        _status.Show("MenuReflectivePrefs_Saved", "success");
    }
}
