/*
 * Turns a click on a row into the request that fits the screen's purpose. OnAddClicked chooses the
 * path, and each path sends through SendAsync, which guards against a second click with _adding.
 * After a success the screen closes, at once through Finish or, for a link request, after a pause
 * to read the status line.
 */
namespace Tovin.Social;

// What the button of a row does. One thing at a time, and after a success nothing more: the screen is about to go.
public partial class MenuRelationshipRequest
{
    private static readonly TimeSpan TimeToRead = TimeSpan.FromSeconds(1.2);

    private bool _adding;

    private void OnAddClicked(UserSearchResult hit)
    {
        if (_adding)
            return;
        // In a category search, a hit from the directory has no contact entry to file, so it falls
        // through to a friend request.
        Run(() => _purpose switch
        {
            Purpose.Category when _contacts.Find(contact => contact.Hit == hit) is { } contact => FileInCategoryAsync(contact),
            Purpose.GroupMember => AddMemberAsync(hit),
            Purpose.Referent => SendRequestAsync(hit, Relationship.TYPE_REFERENT),
            _ => SendRequestAsync(hit, Relationship.TYPE_FRIEND),
        });
    }

    private async Task SendRequestAsync(UserSearchResult hit, string type)
    {
        var request = new WebServiceApiRelationshipCreate(hit.Id, type);
        if (!await SendAsync(request, (400, "MenuAddFriend_Error_Self"), (429, "MenuAddFriend_Error_TooMany")))
            return;
        _statusLine.Show(request.successLocKey, "success");
        // A friend request made from a category search has filed nothing, so _onAdded is not
        // called for it.
        if (_purpose == Purpose.Referent)
            _onAdded?.Invoke();
        await Task.Delay(TimeToRead, Clock.provider, closing);
        Back();
    }

    private async Task AddMemberAsync(UserSearchResult hit)
    {
        if (await SendAsync(new WebServiceApiGroupMemberAdd(_groupId, hit.Id), (403, "MenuGroupDetail_AddMember_NotContact")))
            Finish();
    }

    private async Task FileInCategoryAsync(ContactEntry contact)
    {
        // The request replaces all categories, so the old ones go along: 2 and 5 with 7 added
        // sends 2, 5, 7.
        if (await SendAsync(new WebServiceApiRelationshipSetCategories(contact.RelationshipId, contact.CategoryIds.Union([_categoryId]))))
            Finish();
    }

    private void Finish()
    {
        _onAdded?.Invoke();
        Back();
    }

    private async Task<bool> SendAsync(WebServiceBase request, params (int, string?)[] refusals)
    {
        _adding = true;
        // Success leaves _adding true until Activation; a failure sets it back, so the user can
        // try again.
        return _adding = await _app.SaveAsync(request, new(lifetime, _statusLine) { refusals = refusals });
    }
}
