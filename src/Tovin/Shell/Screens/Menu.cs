using Avalonia.Controls;

namespace Tovin;

/// <summary>The base of every screen. A covered screen stays alive; only a closed one ends.</summary>
public class Menu : UserControl
{
    private readonly Routines _routines = new();

    public MenuId m_menuId { get; internal set; }

    /// <summary>Root screens replace the whole stack; the others lie over it and slide back out.</summary>
    public virtual bool isRoot => false;

    public virtual bool showsNavBar => false;

    /// <summary>Cancelled when the screen closes.</summary>
    protected CancellationToken closing => _routines.closing;

    /// <summary>Runs a routine of this screen; an error in it is logged and told, never fatal.</summary>
    protected void Run(Func<Task> routine) => _routines.Run(routine);

    public void Open() => AppManager.instance?.menuManager.Show(this);

    public virtual void Back()
    {
        if (!isRoot)
            AppManager.instance?.menuManager.Close(this);
    }

    /// <summary>What Escape does: the top bar's back button when there is a usable one, else <see cref="Back"/>.</summary>
    public virtual void OnNativeBack()
    {
        if (MenuWidget_Top.FindIn(this)?.TryBack() != true)
            Back();
    }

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

    /// <summary>The screen has gone for good. Overrides unsubscribe here and call the base last.</summary>
    public virtual void Desactivation()
    {
        _routines.End();
        AppManager.instance?.ReleaseOwner(this);
    }
}
