/*
 * Keeps the undo and redo history of executed commands, with one separate history per id in a
 * shared table. BaseCommand.Execute finds its watcher through Get and, once Do has succeeded,
 * hands itself to Record. Undo and Redo then move the current index along the list, and a newly
 * recorded command cuts off whatever still waited behind that index. Allocate has to come before
 * the first Execute, or the command runs without being recorded.
 */
using Tovin.Foundation;

namespace Tovin.Toolbox.Commands;

/// <summary>One linear history of commands, found by its id.</summary>
public sealed class CommandWatcher
{
    private static readonly Dictionary<string, CommandWatcher> _Instances = [];

    private readonly InterfaceDelegate<ICommandExecuted> IDCommandExecuted = new();
    private readonly List<BaseCommand> commands = [];

    /// <summary>The command that an undo would revert. Those behind it wait for a redo.</summary>
    private int nCurrentCommandIndex = -1;

    private CommandWatcher()
    {
    }

    /// <summary>The watcher of this id, which is made when there is none.</summary>
    public static CommandWatcher Allocate(string uID) => Get(uID) ?? (_Instances[uID] = new CommandWatcher());

    public static CommandWatcher? Get(string uID) => _Instances.GetValueOrDefault(uID);

    /// <summary>
    /// A command executed under this id afterwards still runs but is not recorded, since Get finds
    /// nothing. OnRemovedFromHistory is not called here.
    /// </summary>
    public static void Free(string uID)
    {
        if (!_Instances.Remove(uID))
            AppLog.Error($"CommandWatcher {uID} doesn't exist");
    }

    public void AddListener(ICommandExecuted commandExecutedInterface) => IDCommandExecuted.AddListener(commandExecutedInterface);

    public void RemoveListener(ICommandExecuted commandExecutedInterface) => IDCommandExecuted.RemoveListener(commandExecutedInterface);

    public int GetCommandsCount() => commands.Count;

    public bool CanUndo() => nCurrentCommandIndex >= 0 && commands[nCurrentCommandIndex].CanUndo();

    public bool CanRedo() => nCurrentCommandIndex < commands.Count - 1 && commands[nCurrentCommandIndex + 1].CanRedo();

    /// <summary>
    /// Needs a current command: at index -1 the list throws, so ask CanUndo first.
    /// </summary>
    public string GetUndoName() => commands[nCurrentCommandIndex].GetName();

    public string GetRedoName() => commands[nCurrentCommandIndex + 1].GetName();

    public void Undo()
    {
        if (!CanUndo())
            return;
        commands[nCurrentCommandIndex].Undo();
        nCurrentCommandIndex--;
        Notify();
    }

    public void Redo()
    {
        if (!CanRedo())
            return;
        // Calls Do and not Execute, which would record the command anew and cut off the commands
        // that still wait for a redo.
        commands[++nCurrentCommandIndex].Do(isRedo: true);
        Notify();
    }

    /// <summary>Forgets the first command with this id, without undoing it.</summary>
    public void ClearCommand(int nCommandId, bool triggerDelegate)
    {
        var index = commands.FindIndex(command => command.nCommandId == nCommandId);
        if (index >= 0)
        {
            commands.RemoveAt(index);
            // Keeps the index on the same command: with 2 current, removing entry 0 makes it 1.
            // When the current entry itself goes, the one before it becomes current.
            if (index <= nCurrentCommandIndex)
                nCurrentCommandIndex--;
        }
        if (triggerDelegate)
            Notify();
    }

    public void ClearCommands(int[] commandIdList)
    {
        foreach (var id in commandIdList)
            ClearCommand(id, triggerDelegate: false);
        Notify();
    }

    public void ClearHistory()
    {
        foreach (var command in commands)
            command.OnRemovedFromHistory();
        commands.Clear();
        nCurrentCommandIndex = -1;
        Notify();
    }

    internal void Record(BaseCommand command)
    {
        // The id is the index before the increment: -1 for the first command of an empty history,
        // 0 for the next. The cut below starts at the new index, so with 3 commands and index 0,
        // entries 1 and 2 go and the new command becomes entry 1.
        command.nCommandId = nCurrentCommandIndex++;
        commands.RemoveRange(nCurrentCommandIndex, commands.Count - nCurrentCommandIndex);
        commands.Add(command);
        Notify();
    }

    private void Notify()
    {
        foreach (var listener in IDCommandExecuted)
            listener.HasDoneCommand();
    }
}
