/*
 * One form serves two modes, and _editGroupId decides between them: 0 creates a group, another
 * value renames that group. ApplyMode sets the mode and its texts, and Activation loads the
 * friends to choose from only when creating. The rows write the choice into _chosenIds, which
 * SubmitAsync's create path turns into member calls after the group exists. The edit path saves
 * the name alone and then tells the caller through _onEditSaved.
 */
namespace Tovin.Social;

/// <summary>Makes a group of friends with its first members, or renames a group.</summary>
public partial class MenuGroupCreate : Menu
{
    private const int LongestName = 500;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _friendsLoad;
    /// <summary>
    /// Kept apart from the rows, which are made anew on each load, so that a choice outlives a
    /// reload.
    /// </summary>
    private readonly HashSet<int> _chosenIds = [];
    private List<int> _friendIds = [];
    private int _editGroupId;
    private string _formerName = "";
    private Action? _onEditSaved;

    public MenuGroupCreate()
    {
        InitializeComponent();
        _friendsLoad = new Latest(lifetime);
        _nameInput.inputField.MaxLength = LongestName;
        // The name is trimmed, so a text of blanks leaves the button disabled.
        _nameInput.inputField.OnUserChange(_ => _submitButton.IsEnabled = name != "");
        _submitButton.PressOnEnter(_nameInput);
        _submitButton.Click += (_, _) => Run(SubmitAsync);
        _addContactsButton.Click += (_, _) => _app.menuManager.Open(MenuId.MenuRelationshipRequest);
    }

    /// <summary>
    /// A question comes up only when something would be lost: a name that differs from the one the
    /// form began with, or at least one chosen friend.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => name == _formerName && _chosenIds.Count == 0 ? null : LeaveQuestion.form;

    private string name => _nameInput.inputField.Text?.Trim() ?? "";

    public void SetCreateMode() => ApplyMode(null, null);

    public void SetEditGroup(Group group, Action onSaved) => ApplyMode(group, onSaved);

    public override void Activation()
    {
        base.Activation();
        // The members section is hidden when editing, so its friends are not needed then.
        if (_editGroupId == 0)
            LoadFriends();
    }

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        if (IsFocused)
            _nameInput.TakeFocus();
    }

    private void ApplyMode(Group? edited, Action? onSaved)
    {
        (_editGroupId, _onEditSaved, _formerName) = (edited?.Id ?? 0, onSaved, edited?.Name ?? "");
        _top.TitleId = edited == null ? "MenuGroupCreate_Title" : "MenuGroupDetail_Edit";
        TextLocalisation.SetId(_submitButton, edited == null ? "MenuGroupCreate_Submit" : "MenuGroupDetail_Edit");
        _nameInput.inputField.Text = edited?.Name;
        _nameInput.inputField.CaretIndex = edited?.Name?.Length ?? 0;
        _membersSection.IsVisible = edited == null;
    }

    private void LoadFriends() => _friendsLoad.Run(LoadFriendsAsync);

    private async Task LoadFriendsAsync(CancellationToken cancellation)
    {
        var userId = _app.account.userId;
        // The loading notice is for a list without friends; on a later load the rows already there
        // stay in view.
        if (_friendIds.Count == 0)
            _noFriendsLabel.ShowLoading(lifetime);
        if (await PagedFetch.AllAsync((limit, offset) => new WebServiceApiMyFriendsList(limit, offset), cancellation) is not { } links)
        {
            _noFriendsLabel.ShowFailure(LoadFriends);
            return;
        }
        // Drops links without a usable user id and keeps one link for each person: other ids 5, 0,
        // 5, 8 give rows for 5 and 8.
        var friends = links.Where(link => link.OtherUserId(userId) > 0).DistinctBy(link => link.OtherUserId(userId)).ToList();
        _friendIds = friends.ConvertAll(link => link.OtherUserId(userId));
        _friendRows.SetRows(friends, link => MakeRow(link.OtherUserId(userId), link.OtherUserName(userId)));
        (_friendsCard.IsVisible, _addContactsButton.IsVisible) = (friends.Count > 0, friends.Count == 0);
        _noFriendsLabel.Show(friends.Count == 0 ? "MenuGroupCreate_NoFriends" : null);
    }

    private SelectableFriendRow MakeRow(int userId, string friendName)
    {
        var row = new SelectableFriendRow();
        row.SetData(userId, friendName, _chosenIds.Contains(userId));
        row.Toggle.OnUserChange(isOn => _ = isOn ? _chosenIds.Add(userId) : _chosenIds.Remove(userId));
        return row;
    }

    private FailureSign failureSign => new(lifetime, _statusLabel) { form = _form, title = L.Get(_top.TitleId!) };

    private Task SubmitAsync()
    {
        _statusLabel.Hide();
        return _editGroupId == 0 ? CreateAsync() : EditAsync();
    }

    private async Task CreateAsync()
    {
        // Fixes the members before the first await, in the order of the list. A chosen id that is
        // no longer among the friends falls out: friends 4, 7, 9 with 9, 4, 2 chosen give 4 and 9.
        var (chosen, failures, group) = (_friendIds.FindAll(_chosenIds.Contains), 0, default(Group));
        if (!await _app.SaveAsync(MakeAsync, failureSign))
            return;
        if (failures > 0)
            _app.popupManager.Tell(null, L.Get("MenuGroupCreate_AddMembersFailed").Replace("{0}", $"{failures}"));
        // The user may have left while the calls ran; going back now would close some other
        // screen.
        if (_app.menuManager.currentMenu != this)
            return;
        await _app.menuManager.GoBackOneTimeAsync();
        await _app.menuManager.OpenAsync<MenuGroupDetail>(sheet => sheet.SetGroupId(group!.Id));

        async Task<bool> MakeAsync()
        {
            // Members can be added only once the new group's id is known. A failed add is counted
            // but does not make the whole fail: with three chosen and one refused, failures is 1
            // and the result is still true.
            group = await new WebServiceApiGroupCreate(name, Group.TYPE_FRIENDS).ReadAsync();
            foreach (var userId in group == null ? [] : chosen)
                failures += await new WebServiceApiGroupMemberAdd(group!.Id, userId).RunAsync() ? 0 : 1;
            return group != null;
        }
    }

    private async Task EditAsync()
    {
        if (!await _app.SaveAsync(new WebServiceApiGroupPatch(_editGroupId, name), failureSign))
            return;
        // Makes leaveQuestion see the saved name as unchanged before the screen goes back.
        _formerName = name;
        _onEditSaved?.Invoke();
        Back();
    }
}
