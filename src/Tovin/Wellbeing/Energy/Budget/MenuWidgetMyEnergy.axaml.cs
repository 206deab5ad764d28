using Avalonia;
using Avalonia.Controls;
using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>
/// The energy budget. Another energy of a day is tried out in the user's settings before it is saved, but only while this
/// screen is on top: however it is left, all others see what the server has.
/// </summary>
public partial class MenuWidgetMyEnergy : MenuWidgetBase
{
    private static readonly TimeSpan PreviewDelay = TimeSpan.FromSeconds(0.3);

    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account;
    private readonly Latest _preview;

    /// <summary>What the server has.</summary>
    private UserEnergySettings _saved = new();

    /// <summary>The same as the form holds it, which moves into its ranges what lies outside.</summary>
    private UserEnergySettings? _untouched;

    /// <summary>What this screen has last put into the user's settings.</summary>
    private UserEnergySettings? _inForce;

    /// <summary>What the user has last asked to save, until it is answered.</summary>
    private UserEnergySettings? _toSave;

    public MenuWidgetMyEnergy()
    {
        InitializeComponent();
        (_account, _preview) = (_app.account, new Latest(lifetime));
        GuideAnchors.Register(this, "Save", _saveButton);
        _form.onEdited += OnEdited;
        _form.onMaxPerDayChanged += () => _preview.After(PreviewDelay, Preview);
        _saveButton.Click += (_, _) => OnSaveClicked();
        _app.userManager.onEnergySettingsUpdated.Listen(lifetime, TakeSettings);
        _app.menuManager.onCurrentChanged.Listen(lifetime, Preview);
        TakeSettings();
    }

    public override LeaveQuestion? leaveQuestion =>
        !hasEdits ? null : _toSave != null ? LeaveQuestion.saving : new LeaveQuestion("PopupConfirm_QuitEnergySettings");

    private bool hasEdits => _untouched != null && (_form.isTyping || _form.values != _untouched);

    public override void Desactivation()
    {
        base.Desactivation();
        PutInForce(_saved);
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property != BoundsProperty)
            return;
        var place = Layout.GetShape(this) == WindowShape.Roomy ? _context : _content;
        if (_today.Parent == place)
            return;
        ((Panel)_today.Parent!).Children.Remove(_today);
        place.Children.Insert(0, _today);
    }

    /// <summary>Settings that do not come from this screen come from the server. They replace nothing that the user has changed.</summary>
    private void TakeSettings()
    {
        var settings = _app.userManager.energySettings;
        if (settings == _inForce)
            return;
        (_saved, _inForce) = (settings with { }, settings with { });
        _today.IsVisible = _form.IsVisible = settings.isKnown;
        _notice.Hide();
        if (!settings.isKnown)
        {
            _notice.ShowFailure(() => Run(_app.userManager.FetchUserDataAsync), "MenuWidgetMyEnergy_Unknown");
        }
        else if (hasEdits)
        {
            _untouched = _saved;
            RefreshSaveButton();
        }
        else
        {
            _status.Hide();
            _form.Show(_saved);
            _untouched = _form.values;
        }
    }

    private void OnEdited()
    {
        if (_toSave == null)
            _status.Hide();
        RefreshSaveButton();
    }

    private void RefreshSaveButton() => _saveButton.ShowOnlyIf(hasEdits, this);

    private void Preview() => PutInForce(_app.menuManager.currentMenu == this && hasEdits ? _form.values : _saved);

    private void PutInForce(UserEnergySettings settings)
    {
        if (_account.hasEnded || settings == _inForce)
            return;
        _inForce = settings;
        _app.userManager.UpdateEnergySettings(settings);
    }

    private void OnSaveClicked()
    {
        _form.Commit();
        var isSaving = _toSave != null;
        _toSave = _form.values;
        if (!isSaving)
            _app.Run(SaveAsync);
    }

    /// <summary>One call at a time, so that an older budget never arrives last. Runs to its end without the screen too.</summary>
    private async Task SaveAsync()
    {
        _status.Show("MenuWidgetMyEnergy_Saving", "info");
        while (_toSave is { } sent)
        {
            var sign = new FailureSign(lifetime, _status) { title = L.Get("Widget_MyEnergy"), lateTextId = "Wellbeing_NotSaved" };
            var isTaken = false;
            await _app.SaveInBackgroundAsync(SendAsync(), sign);
            if (_toSave == sent)
                _toSave = null;
            if (isTaken)
                OnSaved(sent);

            async Task<bool> SendAsync() => (isTaken = await _app.userManager.SaveEnergySettingsAsync(sent)) || _toSave != sent; // the newer one tells
        }
    }

    private void OnSaved(UserEnergySettings sent)
    {
        _saved = _untouched = sent;
        Preview();
        OnEdited();
        if (!hasEdits)
            _status.Show("MenuWidgetMyEnergy_Saved", "success");
    }
}
