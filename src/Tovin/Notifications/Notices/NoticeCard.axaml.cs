using Avalonia.Controls;
using FluentIcons.Common;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Notifications;

/// <summary>A notice at the top of the window. One shows at a time: urgent ones first, then the newest.</summary>
public partial class NoticeCard : Border
{
    private static readonly TimeSpan ReadingTime = TimeSpan.FromSeconds(10);

    private bool _isUrgent;

    public NoticeCard() => InitializeComponent();

    protected override Type StyleKeyOverride => typeof(Border);

    public static void Show(Shell shell, Notice notice, Lifetime shown)
    {
        var card = new NoticeCard();
        card.Fill(notice);
        card._close.Click += (_, _) => shown.End();
        shell.root.notices.Children.Add(card);
        shown.OnEnd(() => card.Leave(shell));
        ShowFirst(shell.root);
        AccessibilityManager.Announce($"{notice.title}. {notice.body}");
        if (!notice.isUrgent)
            card.EndOnceSeen(shell, shown);
    }

    private static void ShowFirst(RootPanel root)
    {
        var cards = root.notices.Children.OfType<NoticeCard>().ToList();
        var first = cards.FindLast(card => card._isUrgent) ?? cards.LastOrDefault();
        cards.ForEach(card => card.IsVisible = card == first);
        root.RefreshSpoken();
    }

    private void Fill(Notice notice)
    {
        (_title.Text, _body.Text, _isUrgent) = (notice.title, notice.body, notice.isUrgent);
        BorderBrush = UISkinManager.GetBrush(_isUrgent ? SkinColorDefinitions.Alert : SkinColorDefinitions.Palette1_300);
        Look.SetIcon(_open, _isUrgent ? Symbol.PersonAlert : Symbol.Alert);
        _open.Classes.Set("destructive", _isUrgent);
        AccessibleElement.Ensure(_open).runtimeLabel = $"{notice.title}. {notice.body}";
        _open.Click += (_, _) => notice.onClicked();
    }

    /// <summary>It goes when it has stood for a while before the user's eyes, and never from under the pointer or the keyboard.</summary>
    private void EndOnceSeen(Shell shell, Lifetime shown)
    {
        var wasSeen = IsSeen();
        shown.Every(ReadingTime, () =>
        {
            if (wasSeen && IsSeen() && !IsPointerOver && !IsKeyboardFocusWithin)
                shown.End();
            wasSeen = IsSeen();
        });

        bool IsSeen() => IsVisible && shell.window.IsActive;
    }

    private void Leave(Shell shell)
    {
        if (IsKeyboardFocusWithin && shell.popups.topPopup is { } popup)
            popup.TakeFocus();
        else if (IsKeyboardFocusWithin)
            shell.menus.currentMenu?.Focus();
        shell.root.notices.Children.Remove(this);
        ShowFirst(shell.root);
    }
}
