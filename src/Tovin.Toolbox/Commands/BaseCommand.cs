using Tovin.Foundation;

namespace Tovin.Toolbox.Commands;

/// <summary>An action that can be undone. It enters the history of its watcher when it is executed.</summary>
public abstract class BaseCommand(string commandWatcherID)
{
    /// <summary>The position the history stood at when the command was recorded.</summary>
    public int nCommandId { get; internal set; } = -1;

    public string commandWatcherID { get; } = commandWatcherID;

    /// <summary>False when the command did nothing or failed; it is not recorded then.</summary>
    public bool Execute()
    {
        try
        {
            if (!Do(isRedo: false))
                return false;
        }
        catch (Exception exception)
        {
            AppLog.Error($"Command {DebugInfos()} failed", exception);
            return false;
        }
        CommandWatcher.Get(commandWatcherID)?.Record(this);
        return true;
    }

    /// <summary>The text shown for undo and redo.</summary>
    public abstract string GetName();

    /// <summary>False when there was nothing to do.</summary>
    public abstract bool Do(bool isRedo);

    public abstract void Undo();

    public virtual bool CanUndo() => true;

    public virtual bool CanRedo() => true;

    /// <summary>Called only when the whole history is cleared.</summary>
    public virtual void OnRemovedFromHistory()
    {
    }

    public virtual string DebugInfos() => GetType().Name;
}
