using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Media.Immutable;
using static Tovin.Social.ContactCategory;

namespace Tovin.Social;

/// <summary>One category with its colour and count, and the buttons for what can be done with it.</summary>
public partial class CategoryRow : UserControl
{
    /// <summary>For a category that has no colour of its own.</summary>
    public static readonly Color DEFAULT_COLOR = BadgeSettings.ADMIN_DEFAULT_COLOR;

    private Callbacks? _callbacks;

    public CategoryRow()
    {
        InitializeComponent();
        _upButton.Click += (_, _) => _callbacks?.OnUp(Data!);
        _downButton.Click += (_, _) => _callbacks?.OnDown(Data!);
        _renameButton.Click += (_, _) => _callbacks?.OnRename(Data!);
        _deleteButton.Click += (_, _) => _callbacks?.OnDelete(Data!);
    }

    public ISocialCategory? Data { get; private set; }

    /// <summary>Whether the row carries the mark of a badge that is switched off.</summary>
    public static bool ShowsOffIcon(ISocialCategory category) => IsColourable(category) && !category.ShowBadge;

    public void SetData(ISocialCategory category, Callbacks callbacks)
    {
        (Data, _callbacks) = (category, callbacks);
        _nameLabel.Text = category.DisplayName;
        _countLabel.Text = $"{category.Count}";
        TextLocalisation.SetId(_noticeLabel, NoticeFor(category.Kind));
        _noticeLabel.IsVisible = NoticeFor(category.Kind) != null;
        ShowSwatch(category);
        _upButton.IsVisible = _downButton.IsVisible = !category.IsAll && category.Id > 0;
        _renameButton.IsVisible = IsColourable(category);
        _deleteButton.IsVisible = !category.IsSystem;
        foreach (var button in _buttons.Children)
            AccessibleElement.Ensure(button).runtimeLabel = $"{ToolTip.GetTip(button)}, {category.DisplayName}";
    }

    public void SetMovable(bool up, bool down) => (_upButton.IsEnabled, _downButton.IsEnabled) = (up, down);

    /// <summary>The keyboard follows a row that has moved, on the same arrow as long as that leads further.</summary>
    public void FocusArrow(int step) => ((step < 0 && _upButton.IsEnabled) || !_downButton.IsEnabled ? _upButton : _downButton).Focus();

    private static bool IsColourable(ISocialCategory category) => !category.IsAll && category.Kind != KIND_PENDING;

    private static string? NoticeFor(string? kind) => kind switch
    {
        KIND_ROLE_REFERENT or KIND_EMERGENCY => "MenuContactCategories_Notice_Referents",
        KIND_PENDING => "MenuContactCategories_Notice_Pending",
        _ => null,
    };

    private void ShowSwatch(ISocialCategory category)
    {
        var color = UtilsColor.FromHTML(category.Color, DEFAULT_COLOR);
        _colorSwatch.IsVisible = IsColourable(category);
        _colorSwatch.Background = new ImmutableSolidColorBrush(color);
        _swatchOffIcon.IsVisible = ShowsOffIcon(category);
        _swatchOffIcon.Foreground = UISkinManager.GetBrush(color.Ink());
        AutomationProperties.SetHelpText(_nameLabel, ShowsOffIcon(category) ? L.Get("MenuContactCategories_BadgeOff") : null);
    }

    /// <summary>What the screen does with the category of a row.</summary>
    public sealed record Callbacks(
        Action<ISocialCategory> OnUp, Action<ISocialCategory> OnDown, Action<ISocialCategory> OnRename, Action<ISocialCategory> OnDelete);
}
