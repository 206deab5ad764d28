using Avalonia;
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.VisualTree;

namespace Tovin;

/// <summary>The base of every screen. A covered screen stays alive; only a closed one ends.</summary>
public class Menu : UserControl, IView
{
    private IInputElement? _leftFocus;

    public Menu()
    {
        Focusable = true;
        IsTabStop = false;
        AutomationProperties.SetControlTypeOverride(this, AutomationControlType.Pane);
        if (this is ITextLocalizer localizer)
            L.AddTextLocalizerListener(localizer, lifetime);
    }

    public MenuId m_menuId { get; internal set; }

    /// <summary>Root screens replace the whole stack; the others lie over it and slide back out.</summary>
    public virtual bool isRoot => false;

    public virtual bool showsNavBar => false;

    /// <summary>What lies under the navigation bar fades into this colour.</summary>
    public virtual UISkinDefinition.SkinColorDefinitions pageColor => UISkinDefinition.SkinColorDefinitions.Bkg;

    /// <summary>False for a picture that goes on beneath the navigation bar.</summary>
    public virtual bool fadesUnderNavBar => true;

    public virtual LeaveQuestion? leaveQuestion => null;

    /// <summary>Takes what the screen subscribes to or starts, and ends it when the screen closes.</summary>
    public Lifetime lifetime { get; } = new();

    /// <summary>Cancelled when the screen closes.</summary>
    protected CancellationToken closing => lifetime.closing;

    /// <summary>Runs a routine of this screen; an error in it is logged and told, never fatal.</summary>
    protected void Run(Func<Task> routine) => lifetime.Run(routine);

    public virtual void Back()
    {
        if (!isRoot)
            Shell.current?.menus.Close(this);
    }

    /// <summary>What Escape does: the top bar's back button when there is a usable one, else <see cref="Back"/>.</summary>
    public virtual void OnNativeBack()
    {
        if (MenuWidget_Top.FindIn(this)?.TryBack() != true)
            Back();
    }

    /// <summary>Another screen covers this one.</summary>
    internal void LeaveFocus() => _leftFocus = TopLevel.GetTopLevel(this)?.FocusManager?.GetFocusedElement();

    /// <summary>A screen reader says the name whenever the keyboard comes into the screen.</summary>
    internal void NameByTitle()
    {
        UpdateLayout(); // before it there is no title
        if (FindTitle() is { } title)
            this[!AutomationProperties.NameProperty] = title[!TextBlock.TextProperty];
    }

    /// <summary>Takes the keyboard: where it was before another screen covered this one, else at the top.</summary>
    internal void TakeFocus() => (_leftFocus is Visual { IsEffectivelyVisible: true } ? _leftFocus : this).Focus(NavigationMethod.Unspecified);

    /// <summary>Has a screen reader say which screen has come while the keyboard stays on the navigation bar.</summary>
    internal void TellTitle() => AccessibilityManager.Announce(FindTitle()?.Text, nameof(Menu));

    /// <summary>The opening has begun.</summary>
    public virtual void OnMenuStartOpening()
    {
    }

    /// <summary>The screen is on top and nothing moves any more.</summary>
    public virtual void OnMenuReady()
    {
    }

    /// <summary>The screen was closed or replaced.</summary>
    public virtual void OnMenuLeft()
    {
    }

    /// <summary>The screen becomes the current one: at its opening and each time the one above it closes.</summary>
    public virtual void Activation()
    {
    }

    /// <summary>The screen is going for good: the moment to save what must not be lost.</summary>
    public virtual void Desactivation()
    {
    }

    /// <summary>Once, however the screen goes: by itself, with its account or with the window.</summary>
    internal void End()
    {
        if (lifetime.hasEnded)
            return;
        IsHitTestVisible = false;
        UnexpectedErrors.Guard(Desactivation);
        lifetime.End();
        Shell.current?.busyLock.Unlock(this);
    }

    private TextBlock? FindTitle() =>
        this.GetVisualDescendants().OfType<TextBlock>().FirstOrDefault(text => AutomationProperties.GetHeadingLevel(text) == 1);
}
