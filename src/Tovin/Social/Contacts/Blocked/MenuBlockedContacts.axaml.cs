/*
 * Fetches the blocked relationships whenever the screen is activated and shows one ContactRow for
 * each. A click on unblock asks for confirmation, deletes the relationship on the server and
 * fetches the list again, so the rows follow the server's answer and are not edited here.
 */
namespace Tovin.Social;

/// <summary>The people whom the user has blocked. Unblocking leaves no link: to be in contact again takes a new request.</summary>
public partial class MenuBlockedContacts : Menu
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _refreshRoutine;
    private readonly ContactRow.Callbacks _callbacks;

    public MenuBlockedContacts()
    {
        InitializeComponent();
        _refreshRoutine = new Latest(lifetime);
        _callbacks = new ContactRow.Callbacks { OnUnblock = OnUnblockClicked };
    }

    public override bool showsNavBar => true;

    public override void Activation()
    {
        base.Activation();
        Refresh();
    }

    public void Refresh() => _refreshRoutine.Run(async cancellation =>
        BuildRows(await _app.LoadQuietlyAsync(() => WebServiceApiRelationshipsList.AllAsync(Relationship.STATUS_BLOCKED, cancellation))));

    private void BuildRows(List<Relationship>? links)
    {
        // Null stands for a failed fetch and an empty list for nobody blocked; both leave no rows,
        // but the first offers Refresh as a second try.
        _rowsParent.SetRows(links ?? [], MakeRow);
        if (links == null)
            _emptyLabel.ShowFailure(Refresh);
        else
            _emptyLabel.Show(links.Count == 0 ? "MenuBlockedContacts_Empty" : null);
    }

    private ContactRow MakeRow(Relationship link)
    {
        var row = new ContactRow();
        row.SetData(link, _app.userManager.userId, _callbacks);
        return row;
    }

    private void OnUnblockClicked(Relationship link)
    {
        var action = L.Get("MenuContacts_Action_Unblock");
        var body = $"{link.OtherUserName(_app.userManager.userId)}\n\n{L.Get("MenuBlockedContacts_Unblock_Body")}";
        _app.popupManager.Confirm(action, body, action, () => Run(() => UnblockAsync(link)));
    }

    private async Task UnblockAsync(Relationship link)
    {
        // The outcome is not needed here: after a failure too, Refresh shows which links are still
        // blocked.
        await _app.SaveAsync(new WebServiceApiRelationshipDelete(link.Id));
        Refresh();
    }
}
