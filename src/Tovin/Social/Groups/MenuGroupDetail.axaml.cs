/*
 * Shows a group that its opener names by SetGroupId, followed if need be by SetDirect or
 * SetOpenedFromConversation. Activation then empties the former state, renders, and starts
 * FetchAsync, which renders again with what it has read and looks up the mute state last. What may
 * be done follows from the user's own entry in _members, so a chat of two, which loads no members,
 * offers no group actions. Leaving and deleting both go through PartAsync, which closes the
 * group's screens after success.
 */
using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>One group with its members and what the user's role allows. For a chat of two: the name and the notifications alone.</summary>
public partial class MenuGroupDetail : Menu
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _fetch;
    private int _groupId;
    private bool _isDirect;
    private string? _directTitle;
    private Group? _group;
    private List<GroupMember> _members = [];

    /// <summary>Given by the chat that has opened the sheet.</summary>
    private Action<bool>? _onMuteChanged;

    /// <summary>It was given its group since it last loaded; coming back from another screen loads nothing.</summary>
    private bool _isFresh;

    public MenuGroupDetail()
    {
        InitializeComponent();
        _fetch = new Latest(lifetime);
        _chatButton.Click += (_, _) => _app.menuManager.Open<MenuConversationDetail>(chat => chat.SetConversationId(conversationId));
        // The group is there whenever this button shows, as RenderActions hides it without one.
        // After a rename OnGroupChanged reads the group again.
        _editButton.Click += (_, _) => _app.menuManager.Open<MenuGroupCreate>(screen => screen.SetEditGroup(_group!, OnGroupChanged));
        _addMemberButton.Click += (_, _) => OnAddMemberClicked();
        _leaveButton.Click += (_, _) => OnLeaveClicked();
        _deleteButton.Click += (_, _) => OnDeleteClicked();
        // The switch is the reverse of what is saved: on means notifications come, so muted is
        // false.
        _muteToggle.OnUserChange(isOn => Run(() => SetMuteAsync(conversationId, !isOn)));
    }

    public override bool showsNavBar => true;

    /// <summary>
    /// Gives 0 when the group is not loaded or has no chat, so callers need only test for above 0.
    /// </summary>
    private int conversationId => _group?.ConversationId ?? 0;

    /// <summary>Comes before the other settings.</summary>
    public void SetGroupId(int groupId) => (_groupId, _isFresh, _isDirect, _directTitle, _onMuteChanged) = (groupId, true, false, null, null);

    /// <summary>
    /// Has to follow SetGroupId, which sets both of these fields back.
    /// </summary>
    public void SetDirect(string? peerName) => (_isDirect, _directTitle) = (true, peerName);

    public void SetOpenedFromConversation(Action<bool> onMuteChanged) => _onMuteChanged = onMuteChanged;

    public override void Activation()
    {
        base.Activation();
        if (!_isFresh)
            return;
        (_isFresh, _group, _members, _muteCard.IsVisible) = (false, null, [], false);
        _failure.Hide();
        // With group and members just emptied, this hides the header, the member list and the
        // action buttons, so nothing of the former group shows while the new one loads.
        Render();
        OnGroupChanged();
    }

    private void OnGroupChanged() => _fetch.Run(FetchAsync);

    private async Task FetchAsync(CancellationToken cancellation)
    {
        var (group, members) = await _app.LoadQuietlyAsync(async () =>
        {
            // The members call starts before the group is awaited, so the two run side by side. A
            // chat of two skips it.
            var listing = _isDirect ? null : new WebServiceApiGroupMembersList(_groupId).ReadAsync(cancellation);
            var read = await new WebServiceApiGroupGet(_groupId).ReadAsync(cancellation);
            // Null members mean a failed read, an empty list means there are none to show. A
            // direct chat gives the empty list and so does not count as a failure below.
            return (read, read == null ? null : listing == null ? [] : await listing);
        });
        (_group, _members) = (group ?? _group, members ?? _members);
        // A part that failed has kept its former value, so after a failed reload the old group or
        // members stay visible along with the failure notice.
        Render();
        if (group == null || members == null)
            _failure.ShowFailure(OnGroupChanged);
        else
            _failure.Hide();
        // The mute card was hidden in Activation and appears only once the conversation is found,
        // so the switch never shows a guessed state.
        if (conversationId > 0 && await Conversation.FindAsync(conversationId, cancellation) is { } conversation)
            ApplyMuteState(conversation.Muted);
    }

    private void Render()
    {
        RenderHeader();
        _membersSection.IsVisible = _members.Count > 0;
        _rows.SetRows(_members, MakeRow);
        RenderActions(_members.Find(member => member.UserId == _app.account.userId));
    }

    private void RenderHeader()
    {
        // The peer's name given by the chat wins over the group's own name; null or empty falls
        // back to the latter.
        var title = string.IsNullOrEmpty(_directTitle) ? _group?.Name : _directTitle;
        _top.TitleId = _isDirect ? "MenuConversation_Title" : "MenuGroupDetail_Title";
        (_header.IsVisible, _nameLabel.Text) = (_group != null, title);
        _typeBadge.IsVisible = !_isDirect;
        TextLocalisation.SetId(_typeBadge, _group?.LocKeyForType());
        _teacherLabel.IsVisible = !string.IsNullOrEmpty(_group?.ResponsibleTeacherName);
        _teacherLabel.Text = L.Get("MenuGroupDetail_Teacher_Label").Replace("{0}", _group?.ResponsibleTeacherName);
    }

    private void RenderActions(GroupMember? self)
    {
        // A sheet opened from the chat has the mute callback set, and a button back into that chat
        // would be pointless there.
        _chatButton.IsVisible = _onMuteChanged == null && conversationId > 0;
        _editButton.IsVisible = self is { CanModerate: true } && _group != null;
        _addMemberButton.IsVisible = self is { CanModerate: true };
        _deleteButton.IsVisible = self is { IsOwner: true };
        // An owner gets the delete button instead of this one. When the user is not in the list,
        // self is null and both stay hidden.
        _leaveButton.IsVisible = self is { IsOwner: false };
    }

    private GroupMemberRow MakeRow(GroupMember member)
    {
        var row = new GroupMemberRow();
        row.SetData(member, member.UserId == _app.account.userId ? null : tapped => PopupContactDetail.OpenForUser(tapped.UserId, tapped.DisplayName));
        return row;
    }

    /// <summary>The switch says whether notifications come.</summary>
    private void ApplyMuteState(bool muted)
    {
        _muteCard.IsVisible = true;
        TextLocalisation.SetId(_muteToggle, _isDirect ? "MenuGroupDetail_Mute_Label_Direct" : "MenuGroupDetail_Mute_Label");
        _muteToggle.SetValue(!muted);
    }

    private async Task SetMuteAsync(int id, bool muted)
    {
        // Taken before the await, because SetGroupId may clear or replace the callback while the
        // save runs.
        var tellChat = _onMuteChanged;
        if (await Conversation.SaveMuteAsync(id, muted) is not { } isMuted)
            return;
        tellChat?.Invoke(isMuted);
        // The sheet may show another group by now, whose switch must not take this result.
        if (id == conversationId)
            ApplyMuteState(isMuted);
    }

    private void OnAddMemberClicked() => _app.menuManager.Open<MenuRelationshipRequest>(screen =>
        screen.SetGroupContext(_groupId, OnGroupChanged, _group?.Type == Group.TYPE_FRIENDS, _members.ConvertAll(member => member.UserId)));

    private void OnLeaveClicked()
    {
        // Built before the question is asked, so the answer applies to the group shown at that
        // time even if _groupId changes meanwhile.
        var call = new WebServiceApiGroupMemberRemove(_groupId, _app.account.userId);
        _app.popupManager.Confirm(L.Get("MenuGroupDetail_Leave_Confirm_Title"), _group?.Name, L.Get("MenuGroupDetail_Leave"), Leave).SetDestructive();

        void Leave() => Run(() => PartAsync(call, _leaveButton, "MenuGroupDetail_Leave"));
    }

    private void OnDeleteClicked()
    {
        var call = new WebServiceApiGroupDelete(_groupId);
        var body = (_group == null ? "" : $"{_group.Name}\n\n") + L.Get("MenuGroupDetail_Delete_Confirm_Body");
        _app.popupManager.Confirm(L.Get("MenuGroupDetail_Delete_Confirm_Title"), body, L.Get("MenuGroupDetail_Delete"), Delete).SetDestructive();

        void Delete() => Run(() => PartAsync(call, _deleteButton, "MenuGroupDetail_Delete"));
    }

    /// <summary>Leaves or deletes the group. Its screens close then, even when the sheet was closed meanwhile.</summary>
    private async Task PartAsync(WebServiceApiBase call, Button button, string actionId)
    {
        if (await _app.SaveAsync(call, new() { form = button, title = L.Get(actionId) }))
            await CloseGroupScreensAsync();
    }

    private async Task CloseGroupScreensAsync()
    {
        var menus = _app.menuManager;
        // Goes back while a group sheet or chat is on top: sheet over chat over the group list
        // takes two steps. It also stops when a step leaves the same screen on top, which would
        // otherwise loop without end.
        for (Menu? closed = null; menus.currentMenu is MenuGroupDetail or MenuConversationDetail && menus.currentMenu != closed;)
        {
            closed = menus.currentMenu;
            await menus.GoBackOneTimeAsync();
        }
    }
}
