namespace Tovin.Ui;

/// <summary>What is asked before a screen or popup is left, by whatever way, with something in it that is not saved.</summary>
/// <param name="textId">What the ids of title and body begin with.</param>
public sealed record LeaveQuestion(string textId)
{
    /// <summary>For a form that has no words of its own.</summary>
    public static LeaveQuestion form { get; } = new("PopupConfirm_LeaveProfile")
    {
        leaveId = "PopupConfirm_LeaveProfile_Valid",
        stayId = "PopupConfirm_LeaveProfile_Cancel",
    };

    /// <summary>The changes are on their way to the server, and go on without the view. They may still fail.</summary>
    public static LeaveQuestion saving { get; } = new("LeaveQuestion_Saving");

    public string leaveId { get; init; } = "LeaveQuestion_Leave";

    public string stayId { get; init; } = "LeaveQuestion_Stay";

    /// <summary>For what is also kept on this computer and offered again: it is not lost with the window.</summary>
    public bool outlastsWindow { get; init; }

    /// <summary>What else the answer to stay does.</summary>
    public Action? stay { get; init; }

    /// <summary>Forgets what the user gives up, just before the view goes.</summary>
    public Action? discard { get; init; }
}
