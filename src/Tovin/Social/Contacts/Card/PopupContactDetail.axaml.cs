/*
 * Shows one person in a popup, either from a Relationship through SetData or from a bare user id
 * through SetUser. Both set the fields first, then ShowActions picks the buttons by the state of
 * the link, and the profile and the categories are read from the server in separate loads, each
 * able to fail and be tried again without the other. The handlers for most clicks come from the
 * caller; CloseThen closes the card before it calls one. Ticked categories are compared with
 * _savedCategoryIds, which decides on the save button and on the question before leaving.
 */
using Avalonia.Automation;

namespace Tovin.Social;

/// <summary>The card of another person: who and how they are, and what the user can do about the link with them.</summary>
public partial class PopupContactDetail : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly List<Func<Task<bool>>> _failedLoads = [];
    private Relationship? _relationship;
    private int _otherUserId;
    private bool _isReferent;
    /// <summary>
    /// The category ids that the server is taken to hold, among those offered in the rows; the
    /// measure for unsaved changes.
    /// </summary>
    private HashSet<int> _savedCategoryIds = [];
    private Action<Relationship>? _onChat, _onAddReferent, _onRemoveReferent, _onBlock, _onDelete, _onReport, _onCategoriesSaved;

    public PopupContactDetail()
    {
        InitializeComponent();
        _moodLabel.Text = string.Format(L.Get("PopupContactDetail_MoodFormat"), "").TrimEnd();
        _chatButton.Click += (_, _) => CloseThen(_onChat);
        // _isReferent is read at the click, as SetData sets it only after the constructor.
        _referentButton.Click += (_, _) => CloseThen(_isReferent ? _onRemoveReferent : _onAddReferent);
        _blockButton.Click += (_, _) => CloseThen(_onBlock);
        _deleteButton.Click += (_, _) => CloseThen(_onDelete);
        _reportButton.Click += (_, _) => OnReportClicked();
        _saveCategoriesButton.Click += (_, _) => Run(SaveCategoriesAsync);
    }

    /// <summary>
    /// Compared as sets, so a tick that is set and taken away again raises no question.
    /// </summary>
    public override LeaveQuestion? leaveQuestion => _savedCategoryIds.SetEquals(SelectedCategoryIds) ? null : LeaveQuestion.form;

    private List<int> SelectedCategoryIds =>
        [.. _categoriesParent.Children.OfType<SelectableFriendRow>().Where(row => row is { IsSelected: true, UserId: > 0 }).Select(row => row.UserId)];

    /// <summary>Shows somebody met in a chat or a group, who can only be reported from here. The user has no card.</summary>
    public static void OpenForUser(int userId, string? displayName)
    {
        var app = AppManager.instance!;
        if (userId > 0 && userId != app.userManager.userId)
            app.popupManager.OpenPopup<PopupContactDetail>().SetUser(userId, displayName);
    }

    public void SetUser(int userId, string? displayName)
    {
        _otherUserId = userId;
        ShowName(RelationshipExtensions.NameOrNumber(displayName, userId));
        ShowActions();
        Load(FetchProfileAsync);
    }

    public void SetData(
        Relationship link, int currentUserId,
        Action<Relationship> onChat, Action<Relationship> onAddReferent, Action<Relationship> onBlock, Action<Relationship> onDelete)
    {
        (_relationship, _otherUserId, _isReferent) = (link, link.OtherUserId(currentUserId), link.IsEmergencyContact(currentUserId));
        (_onChat, _onAddReferent, _onBlock, _onDelete) = (onChat, onAddReferent, onBlock, onDelete);
        var status = link.PendingStatusLocKey(currentUserId) ?? (_isReferent ? "PopupContactDetail_IsEmergencyContact" : null);
        TextLocalisation.SetId(_statusLabel, status);
        _statusLabel.IsVisible = status != null;
        ShowName(link.OtherUserName(currentUserId));
        ApplyRoleBadge(link.OtherUserGlobalRoles);
        ShowActions();
        if (_otherUserId > 0)
            Load(FetchProfileAsync);
        if (link.IsAccepted())
            Load(() => LoadCategoriesAsync(link));
    }

    public void SetOnCategoriesSaved(Action<Relationship> onSaved) => _onCategoriesSaved = onSaved;

    public void SetOnRemoveReferent(Action<Relationship> onRemove) => _onRemoveReferent = onRemove;

    public void SetOnReport(Action<Relationship> onReport) => _onReport = onReport;

    private void ShowName(string name)
    {
        _nameLabel.Text = name;
        AutomationProperties.SetName(this, name);
    }

    private void ShowActions()
    {
        // Of the five buttons switched here, an accepted link shows all, a pending one from the
        // other person only block, a blocked one delete and report, no link only report, and a
        // request that the user has sent none.
        var isAsking = _relationship.IsPending() && _relationship.IsIncoming(_app.userManager.userId); // who is only declined can ask again
        _chatButton.IsVisible = _referentButton.IsVisible = _relationship.IsAccepted();
        _blockButton.IsVisible = _relationship.IsAccepted() || isAsking;
        _deleteButton.IsVisible = _relationship.IsAccepted() || _relationship.IsBlocked();
        _reportButton.IsVisible = _deleteButton.IsVisible || _relationship == null;
        TextLocalisation.SetId(_referentButton, _isReferent ? "PopupContactDetail_RemoveReferent" : "PopupContactDetail_AddReferent");
        if (_chatButton.IsVisible)
            return;
        Foot = null;
        TakeFocus();
    }

    private void ApplyRoleBadge(string?[] roles)
    {
        _roleBadge.Child = RoleBadge.Label(roles) is { } label ? new BadgeView(new RoleBadge.Badge(label, RoleBadge.SKIN_ACCOUNT_ROLE)) : null;
        _roleBadge.IsVisible = _roleBadge.Child != null;
    }

    /// <summary>A part of the card that has not come must not pass for one that the person has left empty.</summary>
    private void Load(Func<Task<bool>> load) => Run(async () =>
    {
        if (await load())
            return;
        _failedLoads.Add(load);
        _notice.ShowFailure(LoadAgain);
    });

    private void LoadAgain()
    {
        // Copied and cleared before the loads start, because a load that fails again adds itself
        // to _failedLoads.
        var loads = _failedLoads.ToList();
        _failedLoads.Clear();
        _notice.Hide();
        loads.ForEach(Load);
    }

    private async Task<bool> FetchProfileAsync()
    {
        var call = new WebServiceApiUserPublicProfile(_otherUserId);
        // A refusal with 403 or 404 counts as done, so the card keeps what it shows and offers no
        // second try.
        if (await call.ReadAsync(closing) is not { } profile)
            return call.errorCode is 403 or 404; // not everybody's profile may be seen
        if (!string.IsNullOrEmpty(profile.DisplayName))
            ShowName(profile.DisplayName);
        ApplyRoleBadge(profile.GlobalRoles);
        _talkSection.Child = MoodView.OfTalk(profile.CanTalk, entry => string.Format(L.Get("PopupContactDetail_TalkFormat"), L.Get(entry.label)));
        _talkSection.IsVisible = _talkSection.Child != null;
        _moodSection.Children.AddRange(MoodView.OfEmotions(profile.EmotionArray));
        _moodSection.IsVisible = _moodSection.Children.Count > 1;
        await _avatarImage.ShowAsync(profile.AvatarUrl, profile.UpdatedAt);
        return true;
    }

    /// <summary>What the list behind the card has read stands there at once: coming late, it would push another button under the pointer.</summary>
    private async Task<bool> LoadCategoriesAsync(Relationship link)
    {
        // The rows are offered twice: first from the cache, then from the server's answer, which
        // rebuilds them only if ids, names or order differ.
        ShowCategories(link, ContactCategoryCache.all);
        if (await new WebServiceApiContactCategoriesList().ReadAsync(closing) is not { } categories)
            return false;
        ShowCategories(link, categories);
        return true;
    }

    /// <summary>What the user has ticked meanwhile stays.</summary>
    private void ShowCategories(Relationship link, IEnumerable<ContactCategory> categories)
    {
        var shown = _categoriesParent.Children.OfType<SelectableFriendRow>().ToList();
        var offered = categories.Where(category => category.IsAssignable).ToList();
        if (offered.Select(category => (category.Id, category.DisplayName)).SequenceEqual(shown.Select(row => (row.UserId, row.Toggle.Content as string))))
            return;
        _categoriesParent.Children.Clear();
        foreach (var category in offered)
        {
            var row = new SelectableFriendRow();
            // A tick in a former row wins over the link. With link ids 3 and 5, cached rows 3 and
            // 5, and 5 unticked by the user, an answer of 3, 5 and 7 gives 3 ticked, 5 still
            // unticked, and 7 unticked because the link lacks it.
            row.SetData(category.Id, category.DisplayName, shown.Find(former => former.UserId == category.Id)?.IsSelected ?? link.CategoryIds.Contains(category.Id));
            row.Toggle.IsCheckedChanged += (_, _) => ShowSaveButton();
            _categoriesParent.Children.Add(row);
        }
        _categoriesSection.IsVisible = offered.Count > 0;
        // Only offered ids count: with link ids 3 and 9 and only 3 and 5 offered, this is 3. Were
        // 9 kept, no choice of ticks could equal the set, and the save button would not go away.
        _savedCategoryIds = [.. offered.Select(category => category.Id).Where(link.CategoryIds.Contains)];
        ShowSaveButton();
    }

    private void ShowSaveButton() => _saveCategoriesButton.IsVisible = !_savedCategoryIds.SetEquals(SelectedCategoryIds);

    private async Task SaveCategoriesAsync()
    {
        var (link, ids) = (_relationship!, SelectedCategoryIds);
        // After a failure the card stays open with its ticks, for another try.
        if (!await _app.SaveAsync(new WebServiceApiRelationshipSetCategories(link.Id, ids), new() { form = this, title = L.Get("PopupContactDetail_SaveCategories") }))
            return;
        // This is the caller's own object, so the callback finds the new ids in it.
        // _savedCategoryIds must follow before CloseThen, or leaveQuestion would still see unsaved
        // changes.
        link.CategoryIds = ids;
        _savedCategoryIds = [.. ids];
        CloseThen(_onCategoriesSaved);
    }

    private void OnReportClicked()
    {
        // Without a link CloseThen only closes the card, as its handlers need a Relationship, so
        // the report by user id is started below.
        CloseThen(_onReport); // somebody without a link has no categories, and so no question comes first
        if (_relationship == null)
            ReportFlow.ForUser(_otherUserId, _nameLabel.Text);
    }

    /// <summary>
    /// Runs the action only once the card may be left and has closed; without a link or a handler
    /// nothing follows the closing.
    /// </summary>
    private void CloseThen(Action<Relationship>? action) => _app.popupManager.Leave([this], () =>
    {
        ClosePopup();
        if (_relationship != null)
            action?.Invoke(_relationship);
    });
}
