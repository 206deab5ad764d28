/*
 * Loads the sent alerts and the alert types side by side, then makes one row for each alert,
 * naming it by matching its type key. Only a missing list of alerts counts as a failure, with a
 * retry through LoadAsync.
 */
namespace Tovin.Social;

/// <summary>The alerts that the user has sent, and how many people each has reached.</summary>
public partial class MenuAlertHistory : Menu
{
    public MenuAlertHistory()
    {
        InitializeComponent();
        Run(LoadAsync);
    }

    public override bool showsNavBar => true;

    private static ReferentRow MakeRow(Alert alert, List<AlertType> types)
    {
        // A key that is not among the types, for instance of a deleted one, falls back to the text
        // id made from the key.
        var name = types.Find(type => type.Key == alert.Type)?.DisplayName() ?? L.Get(AlertTypes.LocKey(alert.Type));
        return new ReferentRow().SetData(
            $"{name} · {UtilsDateFormat.GetShortDayAndTime(alert.CreatedAt).Replace(' ', '\u00a0')}",
            string.Format(L.Get("MenuAlertHistory_RowSummary"), alert.DeliveredCount, alert.TotalCount));
    }

    private async Task LoadAsync()
    {
        _notice.ShowLoading(lifetime);
        var asked = new WebServiceApiAlertTypesList().ReadAsync(closing); // an alert holds only the key of its type
        var alerts = (await new WebServiceApiAlertsList().ReadAsync(closing))?.items;
        // Without an answer the list is empty and MakeRow uses its fallback for every name.
        var types = await asked ?? [];
        if (alerts == null)
        {
            _notice.ShowFailure(() => Run(LoadAsync));
            return;
        }
        _notice.Show(alerts.Count == 0 ? "MenuAlertHistory_Empty" : null);
        _rows.SetRows(alerts, alert => MakeRow(alert, types));
    }
}
