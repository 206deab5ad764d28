/*
 * Checks the undo history by running small commands against a watcher allocated under one id.
 * xUnit builds a new instance of the class for a test, so the watcher is allocated before the test
 * body and freed by Dispose afterwards. Commands and listener write into one shared list: a bare
 * name for a first run, "+", "-" or "x" before it for redo, undo or removal, and "!" for a
 * notification. The order of that list is therefore the order of the calls.
 */
using Tovin.Toolbox.Commands;

namespace Tovin.Toolbox.Tests.Commands;

public sealed class CommandWatcherTests : ICommandExecuted, IDisposable
{
    private const string Id = "history under test";

    private readonly CommandWatcher _watcher = CommandWatcher.Allocate(Id);
    private readonly List<string> _events = [];

    public CommandWatcherTests() => _watcher.AddListener(this);

    void ICommandExecuted.HasDoneCommand() => _events.Add("!");

    public void Dispose() => CommandWatcher.Free(Id);

    [Fact]
    public void ANewCommandDropsWhatWasUndone()
    {
        _watcher.Undo();
        Run("A", "B", "C");
        _watcher.Redo();
        _watcher.Undo();
        _watcher.Undo();
        _watcher.Redo();
        Assert.Equal(("B", "C"), (_watcher.GetUndoName(), _watcher.GetRedoName()));
        _watcher.Undo();
        Run("D");
        Assert.False(_watcher.CanRedo());
        _watcher.ClearHistory();

        // The first Undo and the Redo had nothing to act on and left no trace. Running D drops B
        // and C without an "x", while ClearHistory tells A and D of their removal and then
        // notifies once.
        Assert.Equal("A ! B ! C ! -C ! -B ! +B ! -B ! D ! xA xD !", string.Join(' ', _events));
        Assert.Throws<ArgumentOutOfRangeException>(_watcher.GetUndoName);
    }

    [Fact]
    public void ClearingCommandsKeepsThePlaceInTheHistory()
    {
        var commands = Run("A", "B", "C", "D");
        _watcher.Undo();
        _watcher.Undo();
        _events.Clear();
        // Two undos leave the place between B and C. Removing those two, in any order and with an
        // unknown id among them, must leave A next to undo and D next to redo, with one
        // notification.
        _watcher.ClearCommands([commands[2].nCommandId, commands[1].nCommandId, 99]);

        Assert.Equal([-1, 0, 1, 2], commands.Select(command => command.nCommandId));
        Assert.Equal(("A", "D", 2), (_watcher.GetUndoName(), _watcher.GetRedoName(), _watcher.GetCommandsCount()));
        Assert.Equal(["!"], _events);
    }

    [Fact]
    public void WhatDidNothingOrFailedIsNotRecordedAndWhatIsFinalIsNotUndone()
    {
        using var errors = new ErrorRecorder();
        Assert.False(new Command("idle", _events).Execute());
        Assert.False(new Command("broken", _events).Execute());
        Run("final");
        _watcher.Undo();
        CommandWatcher.Free("unknown");

        Assert.Equal(["idle", "final", "!"], _events);
        Assert.Collection(errors, line => Assert.Contains("out of order", line), line => Assert.EndsWith("CommandWatcher unknown doesn't exist", line));
    }

    private Command[] Run(params string[] names)
    {
        var commands = Array.ConvertAll(names, name => new Command(name, _events));
        Assert.All(commands, command => Assert.True(command.Execute()));
        return commands;
    }

    private sealed class Command(string name, List<string> events) : BaseCommand(Id)
    {
        public override string GetName() => name;

        public override bool Do(bool isRedo)
        {
            // For "broken" the throw happens while the argument is evaluated, so nothing is added.
            events.Add(name == "broken" ? throw new InvalidOperationException("out of order") : isRedo ? "+" + name : name);
            return name != "idle";
        }

        public override bool CanUndo() => name != "final";

        public override void Undo() => events.Add("-" + name);

        public override void OnRemovedFromHistory() => events.Add("x" + name);
    }
}
