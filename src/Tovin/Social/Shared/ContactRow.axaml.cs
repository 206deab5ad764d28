using Avalonia.Automation;
using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>One person in a list, with badges, mood, and the buttons that fit the link. What they do is the screen's business.</summary>
public partial class ContactRow : UserControl
{
    private Callbacks _callbacks = new();

    public ContactRow()
    {
        InitializeComponent();
        _rowButton.Click += (_, _) => _callbacks.OnOpenDetail?.Invoke(Data!);
        _acceptButton.Click += (_, _) => _callbacks.OnAccept?.Invoke(Data!);
        _declineButton.Click += (_, _) => _callbacks.OnDecline?.Invoke(Data!);
        _cancelButton.Click += (_, _) => _callbacks.OnCancel?.Invoke(Data!);
        _chatButton.Click += (_, _) => _callbacks.OnChat?.Invoke(Data!);
        _unblockButton.Click += (_, _) => _callbacks.OnUnblock?.Invoke(Data!);
    }

    /// <summary>None for a person who has no link in the program.</summary>
    public Relationship? Data { get; private set; }

    /// <param name="note">Said under the name, unless a request says who waits for whom.</param>
    public void SetData(Relationship link, int currentUserId, Callbacks callbacks, string? note = null)
    {
        (Data, _callbacks) = (link, callbacks);
        var type = link.IsEmergencyContact(currentUserId) ? link.Type : null;
        var status = link.PendingStatusLocKey(currentUserId) is { } id ? L.Get(id) : note;
        Show(link.OtherUserName(currentUserId), status, RoleBadge.Badges(type, link.OtherUserGlobalRoles, link.CategoryIds), currentUserId);
        AppManager.instance!.Run(() => _avatarImage.ShowAsync(link.OtherUserAvatarUrl(currentUserId), link.UpdatedAt));
    }

    /// <summary>An emergency contact outside the program, or somebody who was invited by mail.</summary>
    /// <param name="getsAlerts">False while the person has not answered.</param>
    public void SetExternal(string? name, string? status, bool getsAlerts)
    {
        (Data, _callbacks) = (null, new Callbacks());
        Show(name, status, RoleBadge.Badges(getsAlerts ? Relationship.TYPE_REFERENT : null, null, null), 0);
        AppManager.instance!.Run(() => _avatarImage.ShowAsync(null, default));
    }

    private void Show(string? name, string? status, IEnumerable<RoleBadge.Badge> badges, int currentUserId)
    {
        _nameLabel.Text = name;
        _statusLabel.Text = status;
        _statusLabel.IsVisible = !string.IsNullOrEmpty(status);
        _nameLine.Children.RemoveRange(1, _nameLine.Children.Count - 1);
        _nameLine.Children.AddRange(badges.Select(badge => new BadgeView(badge)));
        ApplyMood();
        SetActionsForState(currentUserId);
        Describe();
    }

    private void ApplyMood()
    {
        _moodRow.Children.Clear();
        if (MoodView.OfTalk(Data?.OtherUserCanTalk, entry => L.Get("ContactRow_Talk_" + entry.name)) is { } talk)
            _moodRow.Children.Add(talk);
        _moodRow.Children.AddRange(MoodView.OfEmotions(Data?.OtherUserEmotion?.Split(';') ?? []));
        _moodRow.IsVisible = _moodRow.Children.Count > 0;
    }

    private void SetActionsForState(int currentUserId)
    {
        _rowButton.IsVisible = _callbacks.OnOpenDetail != null;
        _acceptButton.IsVisible = _declineButton.IsVisible = Data.IsPending() && Data.IsIncoming(currentUserId);
        _cancelButton.IsVisible = Data.IsPending() && Data.IsOutgoing(currentUserId);
        _chatButton.IsVisible = Data.IsAccepted();
        _unblockButton.IsVisible = Data.IsBlocked() && _callbacks.OnUnblock != null;
        _answers.IsVisible = _answers.Children.Any(button => button.IsVisible);
    }

    /// <summary>A screen reader hears the whole row at its first stop, and at each button whom it is about.</summary>
    private void Describe()
    {
        string?[] parts =
        [
            _nameLabel.Text,
            .. _nameLine.Children.OfType<BadgeView>().Select(badge => badge.Content as string),
            _statusLabel.Text,
            .. _moodRow.Children.OfType<MoodView>().Select(mood => mood.text),
        ];
        AutomationProperties.SetName(_rowButton, string.Join(", ", parts.Where(part => !string.IsNullOrEmpty(part))));
        AccessibleElement.Ensure(_chatButton).runtimeLabel = string.Format(L.Get("MenuContacts_Action_ChatWith"), _nameLabel.Text);
        foreach (var button in _answers.Children.Where(button => button.IsVisible))
            AccessibleElement.Ensure(button).valueGetter = () => _nameLabel.Text;
    }

    /// <summary>What a screen does with the link of a row. One of them serves all its rows.</summary>
    public sealed class Callbacks
    {
        public Action<Relationship>? OnAccept { get; init; }

        public Action<Relationship>? OnDecline { get; init; }

        public Action<Relationship>? OnCancel { get; init; }

        public Action<Relationship>? OnChat { get; init; }

        public Action<Relationship>? OnOpenDetail { get; init; }

        public Action<Relationship>? OnUnblock { get; init; }
    }
}
