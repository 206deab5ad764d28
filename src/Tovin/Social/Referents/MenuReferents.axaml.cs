namespace Tovin.Social;

/// <summary>Who gets the user's alerts, and who has been asked to.</summary>
public partial class MenuReferents : Menu
{
    /// <summary>What the id of a contact begins with who uses the program; the id of the link follows.</summary>
    private const string LinkPrefix = "rel_";

    private readonly Latest _load;
    private readonly Latest _question;

    public MenuReferents()
    {
        InitializeComponent();
        (_load, _question) = (new Latest(lifetime), new Latest(lifetime));
        _inviteButton.Click += (_, _) => ReferentInviteFlow.Start(Refresh);
        GuideAnchors.Register(this, "Invite", _inviteButton);
        app.shell.onWindowActivated.Listen(lifetime, Refresh); // an invitation by mail may have been accepted meanwhile
        SocialPushes.FollowContacts(lifetime, Refresh);
        _notice.ShowLoading(lifetime);
        Refresh();
    }

    public override bool showsNavBar => true;

    /// <summary>The id under which somebody with this link is an emergency contact.</summary>
    public static string IdOf(Relationship link) => LinkPrefix + link.Id;

    private static AppManager app => AppManager.instance!;

    public static string PendingLabel() => L.Get("MenuReferents_Pending");

    /// <summary>Asks, and then removes an emergency contact, even if the screen closes meanwhile.</summary>
    /// <param name="onDone">Runs after a failure too.</param>
    public static async Task ConfirmRemoveReferentAsync(string? referentId, string? name, Action? onDone, CancellationToken cancellation)
    {
        if (string.IsNullOrEmpty(referentId))
            return;
        var isLink = referentId.StartsWith(LinkPrefix, StringComparison.Ordinal);
        if ((isLink ? await app.LoadQuietlyAsync(() => IsLastLinkAsync(referentId, cancellation)) : false) is not { } isLast)
        {
            app.TellSocialError(); // a question that may hide the end of the contact must not be asked
            return;
        }
        var body = string.Format(L.Get("MenuReferents_Delete_BodyNotified"), name).Trim() + (isLast ? $" {L.Get("MenuReferents_Delete_LastLink")}" : "");
        app.popupManager.Confirm(L.Get("MenuReferents_Delete_Title"), body, L.Get("MenuReferents_Delete_Confirm"), Remove).SetDestructive();

        void Remove() => app.Run(() => RemoveReferentAsync(referentId, onDone));
    }

    public void Refresh()
    {
        if (!lifetime.hasEnded)
            _load.Run(LoadAsync);
    }

    /// <summary>Whether the two are no contacts in any other way; none when that cannot be told.</summary>
    private static async Task<bool?> IsLastLinkAsync(string referentId, CancellationToken cancellation)
    {
        var byPerson = (await WebServiceApiRelationshipsList.AllAsync(Relationship.STATUS_ACCEPTED, cancellation))?
            .ToLookup(link => link.OtherUserId(app.userManager.userId));
        return byPerson?.Any(links => links.Select(IdOf).SequenceEqual([referentId]));
    }

    private static async Task RemoveReferentAsync(string id, Action? onDone)
    {
        await app.SaveAsync(new WebServiceApiReferentDelete(id), new() { title = L.Get("MenuReferents_Delete_Confirm"), textId = "MenuReferents_Delete_Error" });
        onDone?.Invoke();
    }

    private void AskToRemove(Referent referent) =>
        _question.Run(cancellation => ConfirmRemoveReferentAsync(referent.Id, referent.Name, Refresh, cancellation));

    /// <summary>One name for each person whom the user has asked.</summary>
    private static IEnumerable<string?> OutgoingReferentRequests(List<Relationship> pending, int me) => pending
        .Where(link => link.IsReferent() && link.IsOutgoing(me)).DistinctBy(link => link.OtherUserId(me)).Select(link => link.OtherUserName(me));

    private async Task LoadAsync(CancellationToken cancellation)
    {
        var referents = new WebServiceApiReferentsList().ReadAsync(cancellation);
        var pending = WebServiceApiRelationshipsList.AllAsync(Relationship.STATUS_PENDING, cancellation);
        var invites = new WebServiceApiReferentInvitesList().ReadAsync(cancellation);
        await Task.WhenAll(referents, pending, invites);
        if (await referents is not { } contacts)
        {
            _notice.ShowFailure(Refresh);
            return;
        }
        var asked = OutgoingReferentRequests(await pending ?? [], app.userManager.userId)
            .Concat((await invites ?? []).Where(invite => invite.IsPending).Select(invite => invite.Name));
        List<(string? Name, string Role, Action? Remove)> rows =
        [
            .. contacts.Select(one => (one.Name, one.Subtitle(), (Action?)(() => AskToRemove(one)))),
            .. asked.Select(name => (name, PendingLabel(), (Action?)null)),
        ];
        _notice.Hide();
        _empty.IsVisible = rows.Count == 0;
        _rows.SetRows(rows, row => new ReferentRow().SetData(row.Name, row.Role, row.Remove));
    }
}
