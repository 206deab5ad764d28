namespace Tovin.Ui;

/// <summary>A screen or popup, as something that is left.</summary>
public interface IView
{
    Lifetime lifetime { get; }

    /// <summary>What is asked before the user leaves; none while nothing would be lost.</summary>
    LeaveQuestion? leaveQuestion { get; }
}
