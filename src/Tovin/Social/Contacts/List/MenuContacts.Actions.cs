/*
 * Sends the changes that the user makes to a link, and opens the screens and popups that go with
 * them. Accept is posted at once, while decline, cancel, block and delete ask first; all five end
 * in PostAction, which saves, reloads the list and refreshes the badges. Before block and delete,
 * DescribeEndAsync reads the accepted links to say whose alerts would stop. OnOpenDetailClicked
 * hands handlers from here to the card, so its buttons take the same paths.
 */
using Tovin.Notifications;

namespace Tovin.Social;

// What the rows, the card and the add button do. A change runs to its end, and tells of its failure, even when the screen has gone.
public partial class MenuContacts
{
    private void OnAcceptClicked(Relationship link) => PostAction(new WebServiceApiRelationshipAccept(link.Id), link);

    private void OnDeclineClicked(Relationship link) =>
        ConfirmThen(link, "MenuContacts_Action_Decline", new WebServiceApiRelationshipDecline(link.Id));

    private void OnCancelClicked(Relationship link) =>
        ConfirmThen(link, "MenuContacts_Action_Cancel", new WebServiceApiRelationshipDelete(link.Id));

    private void OnBlockClicked(Relationship link) =>
        ConfirmEnd(link, "MenuContacts_Action_Block", new WebServiceApiRelationshipBlock(link.Id), "MenuContacts_Block_Body");

    private void OnDeleteClicked(Relationship link) =>
        ConfirmEnd(link, "MenuContacts_Action_Delete", new WebServiceApiRelationshipDelete(link.Id), "MenuContacts_Delete_Body");

    private void ConfirmThen(Relationship link, string titleId, WebServiceBase request) =>
        _app.popupManager.Confirm(L.Get(titleId), link.OtherUserName(_userId), null, () => PostAction(request, link));

    private void ConfirmEnd(Relationship link, string titleId, WebServiceBase request, string consequenceId) => _question.Run(async cancellation =>
    {
        // Null means that the links could not be read, so nothing is asked and nothing ended. An
        // empty text means that no alerts stop; the question is then asked without that sentence,
        // and TrimEnd takes off the space left over.
        if (await DescribeEndAsync(link, cancellation) is not { } alerts)
        {
            _app.TellSocialError();
            return;
        }
        var title = L.Get(titleId);
        var body = $"{link.OtherUserName(_userId)}\n\n{L.Get(consequenceId)} {alerts}".TrimEnd();
        _app.popupManager.Confirm(title, body, title, () => PostAction(request, link)).SetDestructive();
    });

    /// <summary>
    /// Which alerts end with all links to somebody: nobody may go on counting on them. None without an answer, because a question that
    /// hides it must not be asked.
    /// </summary>
    private async Task<string?> DescribeEndAsync(Relationship link, CancellationToken cancellation = default)
    {
        var accepted = await _app.LoadQuietlyAsync(() => WebServiceApiRelationshipsList.AllAsync(Relationship.STATUS_ACCEPTED, cancellation));
        // Looks at all accepted referent links with this person, not only at the given one. One in
        // each direction gives both sentences, two in the same direction give one through
        // Distinct, and none gives an empty text.
        var ending = accepted?.FindAll(one => one.IsReferent() && one.OtherUserId(_userId) == link.OtherUserId(_userId));
        var textIds = ending?.Select(one => one.IsOutgoing(_userId) ? "MenuContacts_End_OwnAlerts" : "MenuContacts_End_TheirAlerts").Distinct();
        return textIds == null ? null : string.Join(' ', textIds.Select(L.Get));
    }

    private void PostAction(WebServiceBase request, Relationship link) => Run(async () =>
    {
        // Only a successful save removes the row at once; the refresh below runs in either case,
        // so after a refusal too the list follows the server.
        if (await _app.SaveAsync(request, new() { refusals = [(409, null)] })) // answered already: the list will show how
            RemoveRow(link);
        InitAndRefresh();
        SocialPendingBadge.RefreshAll();
        NavBarUnreadBadge.RefreshAll();
    });

    private void OnOpenDetailClicked(Relationship link)
    {
        var card = _app.popupManager.OpenPopup<PopupContactDetail>();
        card.SetData(link, _userId, OnChatClicked, OnAddReferentClicked, OnBlockClicked, OnDeleteClicked);
        card.SetOnCategoriesSaved(OnCategoriesSaved);
        card.SetOnRemoveReferent(OnRemoveReferentClicked);
        card.SetOnReport(OnReportClicked);
    }

    /// <summary>
    /// The card has already put the new ids into the link, so they are there for BuildRows before
    /// InitAndRefresh is called.
    /// </summary>
    private void OnCategoriesSaved(Relationship link)
    {
        BuildRows();
        InitAndRefresh();
    }

    /// <summary>
    /// Only an accepted link passes a block action along with the report; for the others it is
    /// null.
    /// </summary>
    private void OnReportClicked(Relationship link) => ReportFlow.ForUser(
        link.OtherUserId(_userId),
        link.OtherUserName(_userId),
        link.IsAccepted() ? () => PostAction(new WebServiceApiRelationshipBlock(link.Id), link) : null,
        () => DescribeEndAsync(link));

    private void OnRemoveReferentClicked(Relationship link) => _question.Run(
        cancellation => MenuReferents.ConfirmRemoveReferentAsync(MenuReferents.IdOf(link), link.OtherUserDisplayName(_userId), InitAndRefresh, cancellation));

    private void OnAddReferentClicked(Relationship link)
    {
        if (link.OtherUserId(_userId) is not (> 0 and var otherId))
            return;
        _app.popupManager.Confirm(
            L.Get("MenuContacts_AddReferent_Confirm_Title"),
            string.Format(L.Get("MenuContacts_AddReferent_Confirm_Body"), link.OtherUserName(_userId)),
            L.Get("MenuContacts_AddReferent_Confirm_Send"),
            () => Run(() => RequestReferentAsync(otherId)));
    }

    private async Task RequestReferentAsync(int otherId)
    {
        var request = new WebServiceApiRelationshipCreate(otherId, Relationship.TYPE_REFERENT);
        // A 429 gets its own text. After a failure the success message and the refresh are both
        // skipped.
        if (!await _app.SaveAsync(request, new() { refusals = [(429, "MenuAddFriend_Error_TooMany")] }))
            return;
        _app.popupManager.Tell(null, L.Get(request.successLocKey));
        InitAndRefresh();
    }

    private void OnChatClicked(Relationship link)
    {
        if (link.OtherUserId(_userId) is > 0 and var otherId)
            Run(() => StartDiscussionAsync(otherId, link.OtherUserDisplayName(_userId)));
    }

    private async Task StartDiscussionAsync(int otherId, string? name)
    {
        var group = await _app.LoadQuietlyAsync(() => new WebServiceApiGroupDirect(otherId).ReadAsync(closing));
        // The order matters: a failed read is told even when the user has moved on, but a group
        // that arrives late opens nothing. A group without a positive conversation id leads to its
        // sheet, as there is no chat to open.
        if (group == null)
            _app.TellSocialError();
        else if (_app.menuManager.currentMenu != this)
            return; // the user has gone elsewhere meanwhile
        else if (group.ConversationId is not (> 0 and int conversationId))
            _app.menuManager.Open<MenuGroupDetail>(sheet => sheet.SetGroupId(group.Id));
        else
            _app.menuManager.Open<MenuConversationDetail>(chat =>
            {
                chat.SetConversationId(conversationId);
                chat.SetPeerUserId(otherId);
                chat.SetPeerName(name);
            });
    }

    private void OnAddFriendClicked()
    {
        // The chosen tab decides: the emergency tab starts the invitation of a referent, an
        // assignable category passes its id on to the request screen, and everything else opens
        // that screen without a category.
        if (SelectedKind == MAIN_TAB_EMERGENCY)
            ReferentInviteFlow.Start(Refresh);
        else if (SelectedCategory is { IsAssignable: true } shelf)
            _app.menuManager.Open<MenuRelationshipRequest>(screen => screen.SetCategoryContext(shelf.Id, shelf.DisplayName, Refresh));
        else
            _app.menuManager.Open<MenuRelationshipRequest>();
    }
}
