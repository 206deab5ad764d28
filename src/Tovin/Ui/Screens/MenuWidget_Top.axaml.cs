using Avalonia;
using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>The top bar of a screen: back, title, and the screen's own icon buttons at the right.</summary>
public partial class MenuWidget_Top : UserControl
{
    public static readonly StyledProperty<string?> TitleIdProperty = AvaloniaProperty.Register<MenuWidget_Top, string?>(nameof(TitleId));
    public static readonly StyledProperty<object?> ActionsProperty = AvaloniaProperty.Register<MenuWidget_Top, object?>(nameof(Actions));
    public static readonly StyledProperty<bool> ShowsBackProperty = AvaloniaProperty.Register<MenuWidget_Top, bool>(nameof(ShowsBack), true);

    /// <summary>What a title needs at the usual text size; a tool's icon gives way to it.</summary>
    private const double TitleWidth = 130;

    public MenuWidget_Top()
    {
        InitializeComponent();
        _back.Click += (_, _) => GoBack();
        _title.SizeChanged += (_, _) => FitIcon();
        if (makeHelpButton != null)
            _buttons.Children.Insert(0, makeHelpButton());
    }

    /// <summary>Makes the button that stands before the screen's own. The help connects it.</summary>
    public static Func<Control>? makeHelpButton { get; set; }

    public string? TitleId { get => GetValue(TitleIdProperty); set => SetValue(TitleIdProperty, value); }

    public object? Actions { get => GetValue(ActionsProperty); set => SetValue(ActionsProperty, value); }

    public bool ShowsBack { get => GetValue(ShowsBackProperty); set => SetValue(ShowsBackProperty, value); }

    public static MenuWidget_Top? FindIn(Visual screen) => screen.GetVisualDescendants().OfType<MenuWidget_Top>().FirstOrDefault();

    /// <summary>A title that is no fixed text, such as a person's name.</summary>
    public void SetTitle(string title)
    {
        TitleId = null;
        _title.Text = title;
    }

    /// <summary>The name of a tool, and its icon in its colours.</summary>
    public void SetTool(MenuHomeViewAssets.EViewType tool)
    {
        TitleId = MenuHomeViewAssets.NameIdOf(tool);
        MenuHomeViewAssets.ShowIcon(_plate, tool);
        FitIcon();
    }

    /// <summary>Presses the back button when it is shown and usable.</summary>
    public bool TryBack()
    {
        if (!_back.IsEffectivelyVisible || !_back.IsEffectivelyEnabled)
            return false;
        GoBack();
        return true;
    }

    protected override void OnAttachedToVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnAttachedToVisualTree(e);
        this.FindAncestorOfType<MenuWidgetBase>()?.Adopt(this);
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == TitleIdProperty)
            TextLocalisation.SetId(_title, TitleId);
        else if (change.Property == ShowsBackProperty)
            ShowBack();
    }

    /// <summary>Without a way back it is the head of a root screen.</summary>
    private void ShowBack()
    {
        _back.IsVisible = ShowsBack;
        _title.Classes.Set("root", !ShowsBack);
        _bar.MinHeight = ShowsBack ? 64 : 72;
    }

    private void FitIcon()
    {
        var room = _bar.ColumnDefinitions[1].ActualWidth + _bar.ColumnDefinitions[2].ActualWidth - _plate.Width - _plate.Margin.Right;
        _plate.IsVisible = Look.GetIcon(_plate) != null && room >= TitleWidth * UITextStyleManager.scale;
    }

    private void GoBack() => this.FindAncestorOfType<Menu>()?.Back();
}
