namespace Tovin.Toolbox.Commands;

/// <summary>Hears of every change of a command history.</summary>
public interface ICommandExecuted
{
    void HasDoneCommand();
}
