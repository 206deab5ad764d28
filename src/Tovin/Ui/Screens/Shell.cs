using Avalonia.Controls;
using Avalonia.Threading;

namespace Tovin.Ui;

/// <summary>The window's screens, popups and busy lock, for the shared controls, which know nothing of the application.</summary>
public sealed class Shell
{
    private PopupInfo? _errorMessage;
    private bool _isAskedToClose;

    public Shell(Window window, RootPanel root)
    {
        current = this;
        this.window = window;
        this.root = root;
        hands = new Hands(window);
        front = new WindowFront(window);
        menus = new MenuManager(root.menus, root.navBar, lifetime);
        popups = new PopupManager(root.popups, root.backdrop, menus, hands, lifetime);
        busyLock = new BusyLock(popups, lifetime);
        accessibility = new AccessibilityManager(root, lifetime);
        focusKeeper = new FocusKeeper(this);
        var doubleClicks = new DoubleClickGuard(root);
        foreach (var change in new[] { popups.onTopChanged, menus.onCurrentChanged })
        {
            change.Listen(lifetime, doubleClicks.OnViewChanged);
            change.Listen(lifetime, root.RefreshSpoken);
            change.Listen(lifetime, ReorderableList.CommitActive); // whoever goes elsewhere has finished
        }
        window.Activated += (_, _) => onWindowActivated.Raise();
        window.Closing += (_, e) => e.Cancel |= !e.IsProgrammatic && AskBeforeClosing();
        window.PropertyChanged += (_, change) =>
        {
            if (change.OldValue is WindowState.Minimized || change.NewValue is WindowState.Minimized)
                onMinimizedChanged.Raise();
        };
        UnexpectedErrors.onReported.Listen(lifetime, TellError);
    }

    /// <summary>None before the window exists and after it has closed.</summary>
    public static Shell? current { get; private set; }

    /// <summary>The stay of the person who is signed in: what was done for somebody who has left is told to nobody.</summary>
    public Lifetime visit { get; set; } = new();

    /// <summary>Ends with the window.</summary>
    public Lifetime lifetime { get; } = new();

    public Window window { get; }

    public RootPanel root { get; }

    public WindowFront front { get; }

    public MenuManager menus { get; }

    public PopupManager popups { get; }

    public BusyLock busyLock { get; }

    public AccessibilityManager accessibility { get; }

    internal FocusKeeper focusKeeper { get; }

    internal Hands hands { get; }

    /// <summary>The user has come back to the window. The computer may have slept, and things may have changed on another one.</summary>
    public Signal onWindowActivated { get; } = new();

    public bool isMinimized => window.WindowState == WindowState.Minimized;

    /// <summary>The window has been put away, or brought back.</summary>
    public Signal onMinimizedChanged { get; } = new();

    /// <summary>Whether the program may speak up unasked, with the daily question or a pause. Tests and the gallery switch it off.</summary>
    public bool mayInterrupt { get; set; } = true;

    /// <summary>Set while a guide lies over the window: the back key leaves it, and nothing under it.</summary>
    public Action? leaveGuide { get; set; }

    private IEnumerable<IView> openViews => [.. popups.openPopups, .. menus.openMenus];

    /// <summary>Does something once, as soon as the screens and popups allow it, unless the answer is ended before.</summary>
    /// <param name="changes">What else the condition depends on.</param>
    public Lifetime When(Lifetime owner, Func<bool> isFree, Action action, params Signal[] changes) =>
        When(owner, isFree, () => TimeSpan.Zero, action, changes);

    /// <summary>The same for what nobody has asked for: it also waits until keys and pointer rest.</summary>
    public Lifetime WhenAtRest(Lifetime owner, Func<bool> isFree, Action action) => When(owner, isFree, () => hands.untilRest, action);

    private Lifetime When(Lifetime owner, Func<bool> isFree, Func<TimeSpan> delay, Action action, params Signal[] changes)
    {
        var wait = owner.CreateChild();
        var rest = new Latest(wait);
        foreach (var change in changes.Append(popups.onTopChanged))
            change.Listen(wait, TrySoon);
        menus.onMenuReady.Listen(wait, TrySoon);
        Try();
        return wait;

        void TrySoon() => Dispatcher.UIThread.Post(Try); // a popup that closes may open the next one

        void Try()
        {
            if (wait.hasEnded || !isFree())
                return;
            if (delay() is { Ticks: > 0 } left)
            {
                rest.After(left, Try);
                return;
            }
            wait.End();
            action();
        }
    }

    /// <summary>Leaves all that is open, once the user agrees to lose what is not saved there.</summary>
    public void LeaveAll(Action leave) => popups.Leave(FindLosing(_ => true), leave);

    /// <summary>Something that was saved has no answer yet: who waits for it may go on, and sees that it is still on its way.</summary>
    public void SetChecking(bool isChecking)
    {
        busyLock.SetChecking(isChecking);
        root.pendingSign.IsVisible = isChecking;
    }

    /// <summary>The words in all open forms that are not kept anywhere yet.</summary>
    public string ReadUnsaved() =>
        string.Join("\n\n", openViews.Where(view => view.leaveQuestion is { outlastsWindow: false }).OfType<Control>().Select(view => view.ReadFields()).Where(words => words != ""));

    /// <summary>Ends every screen and popup but the busy lock. The screens stay to be seen until the next one has come.</summary>
    public void EndViews()
    {
        ReorderableList.CommitActive();
        menus.End(); // first, so that none answers the closing of a popup with the next one
        popups.CloseAll();
    }

    public void End()
    {
        lifetime.End();
        current = null;
    }

    /// <summary>The views in which something would be lost; else the lock, for what is saved without a view.</summary>
    private List<IView> FindLosing(Func<LeaveQuestion, bool> counts)
    {
        var views = openViews.Where(view => view.leaveQuestion is { } question && counts(question)).ToList();
        return views.Count > 0 || busyLock.leaveQuestion == null ? views : [busyLock];
    }

    /// <summary>True when the window stays open for a question. Its answer may close it.</summary>
    private bool AskBeforeClosing()
    {
        var losing = FindLosing(question => !question.outlastsWindow);
        if (losing.Count == 0)
            return false;
        front.Activate();
        if (!_isAskedToClose)
        {
            _isAskedToClose = true;
            popups.Leave(losing, () => Dispatcher.UIThread.Post(window.Close), () => _isAskedToClose = false);
        }
        return true;
    }

    /// <summary>One message at a time: a fault that repeats must not bury the screen.</summary>
    private void TellError()
    {
        if (_errorMessage != null)
            return;
        _errorMessage = popups.TellUnasked(L.Get("UnexpectedError_Title"), L.Get("UnexpectedError_Body"));
        _errorMessage.onClosed += () => _errorMessage = null;
    }
}
