/*
 * Lists the alert types in rows and lets the user add or delete one. Every load passes through
 * Refresh, which runs LoadAsync under a single Latest, replaces _types and rebuilds the rows.
 * CreateAsync and DeleteAsync do not touch the rows themselves: they save to the server and call
 * Refresh once that has succeeded.
 */
namespace Tovin.Social;

/// <summary>The types of alert, each with the way to its usual recipients, and a field for one of the user's own.</summary>
public partial class MenuAlertDefaults : Menu
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _load;
    private IReadOnlyList<AlertType> _types = AlertTypes.ALL;

    public MenuAlertDefaults()
    {
        InitializeComponent();
        _load = new Latest(lifetime);
        _addButton.Click += (_, _) => Run(CreateAsync);
        _addButton.PressOnEnter(_newAlertInput);
        _notice.ShowLoading(lifetime);
        Refresh();
    }

    public override bool showsNavBar => true;

    public override LeaveQuestion? leaveQuestion => string.IsNullOrWhiteSpace(_newAlertInput.inputField.Text) ? null : LeaveQuestion.form;

    private void Refresh()
    {
        // A save can finish after the menu has ended, and its Refresh must then start no load.
        if (!lifetime.hasEnded)
            _load.Run(LoadAsync);
    }

    /// <summary>Without an answer the types that were known stay, at first the built-in ones.</summary>
    private async Task LoadAsync(CancellationToken cancellation)
    {
        if (await new WebServiceApiAlertTypesList().ReadAsync(cancellation) is { } types)
        {
            // An empty answer is treated like none at all, so the built-in types are listed
            // instead of a blank page.
            _types = types.Count > 0 ? types : AlertTypes.ALL;
            _notice.Hide();
        }
        else
        {
            _notice.ShowFailure(Refresh);
        }
        // Runs after a failure too, so the known types stay usable beside the notice that offers
        // the retry.
        _rows.SetRows(_types, type => new AlertTypeRow().SetData(type, OnTypeSelected, OnTypeDelete));
    }

    private void OnTypeSelected(AlertType type) => _app.popupManager.OpenPopup<PopupAlertDefaults>().SetAlertType(type);

    private void OnTypeDelete(AlertType type) => _app.popupManager
        .Confirm(L.Get("MenuAlertDefaults_DeleteType_Title"), type.DisplayName(), L.Get("MenuAlertDefaults_Delete"), () => Run(() => DeleteAsync(type)))
        .SetDestructive();

    private async Task DeleteAsync(AlertType type)
    {
        if (await _app.SaveAsync(new WebServiceApiAlertTypeDelete(type.Id)))
            Refresh();
    }

    private async Task CreateAsync()
    {
        // The name is trimmed before its length is tested: " Fire " is sent as "Fire", and three
        // spaces send nothing.
        if (!_form.IsEnabled || _newAlertInput.inputField.Text?.Trim() is not { Length: > 0 } label)
            return;
        _statusLabel.Hide();
        var sign = new FailureSign(lifetime, _statusLabel) { form = _form, title = label, refusals = [(409, "MenuAlertDefaults_Error_Cap")] };
        if (!await _app.SaveAsync(new WebServiceApiAlertTypeCreate(label), sign))
            return;
        // Emptied only after success, so a refused name stays for correction. The empty field also
        // stops leaveQuestion from asking.
        _newAlertInput.SetInputText("");
        Refresh();
    }
}
