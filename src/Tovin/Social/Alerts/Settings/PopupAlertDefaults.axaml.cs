/*
 * Edits which referents are ticked beforehand for one alert type. The constructor starts
 * LoadAsync, and the opener then calls SetAlertType, whose type decides the ticks, the title and
 * the key that is saved. The save button is enabled only once both lists have arrived.
 */
namespace Tovin.Social;

/// <summary>Who is ticked in advance for one type of alert.</summary>
public partial class PopupAlertDefaults : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    private AlertType _type = AlertTypes.ALL[0];
    private List<Referent> _referents = [];
    private List<string> _former = [];

    public PopupAlertDefaults()
    {
        InitializeComponent();
        _saveButton.Click += (_, _) => Run(SaveAsync);
        Run(LoadAsync);
    }

    /// <summary>
    /// SequenceEqual compares order as well, which works because both sides come from SelectedIds.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => _recipients.SelectedIds().SequenceEqual(_former) ? null : LeaveQuestion.form;

    /// <summary>
    /// Made anew at each use, so it follows the type that SetAlertType has set since the
    /// constructor ran.
    /// </summary>
    private AlertDefaultSelection selection => new(_app.account, _type.Key);

    public void SetAlertType(AlertType type)
    {
        _type = type;
        SetTitle(string.Format(L.Get("PopupAlertDefaults_TitleFormat"), type.DisplayName()));
    }

    /// <summary>Without the saved recipients there is nothing to show: saving would overwrite them unseen.</summary>
    private async Task LoadAsync()
    {
        var asked = new WebServiceApiAlertRecipientsList().ReadAsync(closing);
        var referents = await new WebServiceApiReferentsList().ReadAsync(closing);
        if (await asked is not { } defaults || referents == null)
        {
            ClosePopup();
            Tell("PopupAlert_LoadError");
        }
        else if (referents.Count == 0)
        {
            ClosePopup();
            ReferentInviteFlow.OfferToAdd();
        }
        else
        {
            _referents = referents;
            _recipients.SetData(referents, selection.PreChecked(referents, defaults));
            // Read back from the control, not taken from PreChecked, so that an untouched form
            // equals its own starting point.
            _former = _recipients.SelectedIds();
            _saveButton.IsEnabled = true;
        }
    }

    private async Task SaveAsync()
    {
        // The pattern needs at least one id, so an empty selection is never sent.
        if (_recipients.SelectedIds() is not [_, ..] ids)
        {
            Tell("PopupAlert_NoRecipientSelected");
            return;
        }
        if (!await _app.SaveAsync(new WebServiceApiAlertRecipientsSet(_type.Key, ids), new() { form = this, title = _type.DisplayName() }))
            return;
        // Takes all the listed referents, ticked or not, and only after the save has succeeded.
        selection.RememberKnown(_referents);
        ClosePopup();
    }

    private void Tell(string bodyId) => _app.popupManager.Tell(_type.DisplayName(), L.Get(bodyId));
}
