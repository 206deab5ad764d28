using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin;

/// <summary>
/// The base of every dialog: a panel over the blurred screen with title, close button, scrolled body and foot.
/// The opener configures it and subscribes to its events; it closes itself.
/// </summary>
public class Popup : ContentControl, IView
{
    public static readonly StyledProperty<string?> TitleIdProperty = AvaloniaProperty.Register<Popup, string?>(nameof(TitleId));
    public static readonly StyledProperty<string?> SubtitleIdProperty = AvaloniaProperty.Register<Popup, string?>(nameof(SubtitleId));
    public static readonly StyledProperty<object?> TabsProperty = AvaloniaProperty.Register<Popup, object?>(nameof(Tabs));
    public static readonly StyledProperty<object?> FootProperty = AvaloniaProperty.Register<Popup, object?>(nameof(Foot));
    public static readonly StyledProperty<bool> HasCloseButtonProperty = AvaloniaProperty.Register<Popup, bool>(nameof(HasCloseButton), true);
    public static readonly StyledProperty<double> PanelWidthProperty = AvaloniaProperty.Register<Popup, double>(nameof(PanelWidth), 440);

    private Button? _background;
    private Button? _close;
    private Border? _panel;
    private ScrollViewer? _body;
    private TextBlock? _title;
    private string? _titleText;
    private TextBlock? _subtitle;
    private string? _subtitleText;
    private bool _closable = true;
    private bool _dismissing;

    public Popup()
    {
        if (this is ITextLocalizer localizer)
            L.AddTextLocalizerListener(localizer, lifetime);
    }

    /// <summary>Raised once, when the popup has been closed, whatever way.</summary>
    public event Action? onClosed;

    public string? TitleId { get => GetValue(TitleIdProperty); set => SetValue(TitleIdProperty, value); }

    /// <summary>A sentence under the title. A screen reader says it when the popup opens.</summary>
    public string? SubtitleId { get => GetValue(SubtitleIdProperty); set => SetValue(SubtitleIdProperty, value); }

    /// <summary>Docked above the scrolled body.</summary>
    public object? Tabs { get => GetValue(TabsProperty); set => SetValue(TabsProperty, value); }

    /// <summary>The buttons, docked under the scrolled body.</summary>
    public object? Foot { get => GetValue(FootProperty); set => SetValue(FootProperty, value); }

    public bool HasCloseButton { get => GetValue(HasCloseButtonProperty); set => SetValue(HasCloseButtonProperty, value); }

    /// <summary>The width in a wide window: 440, forms and players 520.</summary>
    public double PanelWidth { get => GetValue(PanelWidthProperty); set => SetValue(PanelWidthProperty, value); }

    public bool isOpen { get; internal set; }

    public bool isClosable => _closable;

    internal bool usesBlur { get; set; }

    /// <summary>Nobody has asked for it, and nobody has come to it yet: the keyboard stays in a text, and presses nothing here.</summary>
    internal bool isUnasked { get; set; }

    /// <summary>It has just come, unasked: what is pressed now was meant for something else.</summary>
    internal bool isDeaf { get; set; }

    /// <summary>The panel without the backdrop.</summary>
    public Border? panel => _panel;

    /// <summary>Takes what the popup subscribes to or starts, and ends it when the popup closes.</summary>
    public Lifetime lifetime { get; } = new();

    public virtual LeaveQuestion? leaveQuestion => null;

    protected override Type StyleKeyOverride => typeof(Popup);

    protected CancellationToken closing => lifetime.closing;

    protected void Run(Func<Task> routine) => lifetime.Run(routine);

    /// <summary>A title that is no fixed text; none hides the line.</summary>
    public virtual void SetTitle(string? title)
    {
        TitleId = null;
        _titleText = title;
        ShowTitle();
    }

    /// <summary>The same for a sentence that is no fixed text; none hides the line.</summary>
    public void SetSubtitle(string? subtitle)
    {
        _subtitleText = subtitle;
        ShowSubtitle();
    }

    /// <summary>Whether the user may leave without an answer.</summary>
    public virtual void SetClosable(bool closable)
    {
        _closable = closable;
        ShowClosable();
    }

    public void ClosePopup()
    {
        if (!isOpen)
            return;
        if (_dismissing)
            InterfaceSounds.instance.PlayPopupClose();
        Shell.current?.popups.Remove(this);
    }

    /// <summary>Escape: what the close button does, else what the background does.</summary>
    public virtual void OnNativeBack()
    {
        if (IsEnabled && !isDeaf)
            Dismiss(HasCloseButton ? OnCloseClicked : OnBackgroundClicked);
    }

    /// <summary>Shows one of the pages that the tabs stand for, from its top. The tabs stay in their place.</summary>
    protected void TurnTo(Panel pages, int shown)
    {
        KeepHeight();
        if (!pages.Children[shown].IsVisible)
            _body?.ScrollToHome();
        foreach (var (index, page) in pages.Children.Index())
            page.IsVisible = index == shown;
    }

    /// <summary>Whatever comes next, the panel stays as high as all that it holds now, or as the window allows. A height of NaN ends that.</summary>
    protected void KeepHeight()
    {
        if (_panel is { Bounds.Height: > 0, Height: double.NaN })
            _panel.Height = _panel.Bounds.Height + _body!.Extent.Height - _body.Viewport.Height;
    }

    protected virtual void OnBackgroundClicked() => Leave();

    protected virtual void OnCloseClicked() => Leave();

    /// <summary>The popup has been closed, whatever way: the moment to put back or to save.</summary>
    protected virtual void OnClosed()
    {
    }

    internal void End()
    {
        UnexpectedErrors.Guard(OnClosed);
        lifetime.End();
        Shell.current?.busyLock.Unlock(this);
        UnexpectedErrors.Guard(() => onClosed?.Invoke());
    }

    /// <summary>The control that takes the keyboard when the popup opens: a form's first field, a question's quiet button.</summary>
    protected virtual IInputElement? FirstFocus() => null;

    internal void TakeFocus()
    {
        UpdateLayout(); // only what has been laid out can take the focus
        if (isUnasked)
        {
            if (Shell.current?.hands.isInText != true)
                Focus();
        }
        else if (FirstFocus()?.Focus() != true)
            (FindMainButton() ?? FindStops().FirstOrDefault() ?? this).Focus();
    }

    /// <summary>Tab leads into the popup from itself or from a text below it: the toolkit would stay there.</summary>
    internal void Enter(KeyEventArgs tab)
    {
        var stop = tab.KeyModifiers.HasFlag(KeyModifiers.Shift) ? FindStops().LastOrDefault() : FindStops().FirstOrDefault();
        tab.Handled = stop?.Focus(NavigationMethod.Tab) == true;
    }

    /// <summary>Enter in a field of one line presses the main button.</summary>
    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        if (e is { Key: Key.Tab, Handled: false } && IsFocused)
            Enter(e);
        if (e.Handled || e.Key != Key.Enter || isUnasked || FindMainButton() is not { } button)
            return;
        button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
        e.Handled = true;
    }

    protected override void OnApplyTemplate(TemplateAppliedEventArgs e)
    {
        base.OnApplyTemplate(e);
        _background = e.NameScope.Find<Button>("PART_Background")!;
        _close = e.NameScope.Find<Button>("PART_Close")!;
        _panel = e.NameScope.Find<Border>("Visual")!;
        _body = e.NameScope.Find<ScrollViewer>("PART_Scroll");
        _title = e.NameScope.Find<TextBlock>("PART_Title")!;
        _subtitle = e.NameScope.Find<TextBlock>("PART_Subtitle"); // a popup with a look of its own may have none
        if (_subtitle != null && UITextStyleManager.isLarge)
            DockPanel.SetDock(_subtitle, Dock.Bottom); // it would fill the window, and hide what it is about
        this[!AutomationProperties.NameProperty] = _title[!TextBlock.TextProperty];
        _background.Click += (_, _) => Dismiss(OnBackgroundClicked);
        _close.Click += (_, _) => Dismiss(OnCloseClicked);
        InterfaceSounds.Silence(_background);
        InterfaceSounds.Silence(_close);
        AccessibleElement.Ensure(_background).labelKey = "Accessibility_ClosePopup";
        ShowTitle();
        ShowSubtitle();
        ShowClosable();
        Fit();
    }

    protected override void OnPropertyChanged(AvaloniaPropertyChangedEventArgs change)
    {
        base.OnPropertyChanged(change);
        if (change.Property == TitleIdProperty)
            ShowTitle();
        else if (change.Property == SubtitleIdProperty)
            ShowSubtitle();
        else if (change.Property == HasCloseButtonProperty)
            ShowClosable();
        else if (change.Property == BoundsProperty || change.Property == PanelWidthProperty)
            Fit();
    }

    protected override void OnGotFocus(FocusChangedEventArgs e)
    {
        base.OnGotFocus(e);
        isUnasked &= e.Source == this;
    }

    private Button? FindMainButton() => FindStops().OfType<Button>().FirstOrDefault(button => button.Classes.Contains("primary"));

    private IEnumerable<Control> FindStops() => FocusKeeper.StopsIn(this).OrderBy(control => control == _close);

    private void Leave() => Shell.current?.popups.Leave([this], ClosePopup);

    /// <summary>The backdrop of a popup that cannot be left takes the click all the same: nothing below may get it.</summary>
    private void Dismiss(Action handler)
    {
        if (!_closable)
            return;
        _dismissing = true;
        try
        {
            handler();
        }
        finally
        {
            _dismissing = false;
        }
    }

    private void ShowTitle()
    {
        if (_title == null)
            return;
        TextLocalisation.SetId(_title, TitleId);
        if (TitleId == null)
            _title.Text = _titleText;
        _title.IsVisible = !string.IsNullOrEmpty(_title.Text);
        ShowHead();
    }

    private void ShowSubtitle()
    {
        if (_subtitle == null)
            return;
        TextLocalisation.SetId(_subtitle, SubtitleId);
        if (SubtitleId == null)
            _subtitle.Text = _subtitleText;
        _subtitle.IsVisible = !string.IsNullOrEmpty(_subtitle.Text);
    }

    private void ShowHead() => ((Control)_title!.Parent!).IsVisible = _title.IsVisible || _close!.IsVisible;

    private void ShowClosable()
    {
        if (_close == null || _background == null)
            return;
        _close.IsVisible = HasCloseButton && _closable;
        ShowHead();
        AccessibleElement.Ensure(_background).isActive = !HasCloseButton && _closable;
    }

    /// <summary>16 from the sides in portrait, a fixed width in a wide window. Large texts need nearly the whole window.</summary>
    protected virtual void Fit()
    {
        if (_panel == null || Bounds.Width <= 0)
            return;
        var (across, down) = UITextStyleManager.isLarge ? (8, 8) : (32, 80);
        _panel.Width = Math.Min(PanelWidth, Bounds.Width - across);
        _panel.MaxHeight = Math.Max(200, Bounds.Height - down);
    }
}
