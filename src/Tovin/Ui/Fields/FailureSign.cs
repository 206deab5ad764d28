using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>How the user learns that something was not saved.</summary>
/// <param name="view">The lifetime of the view that saves. Without it, or after its end, a message says so.</param>
/// <param name="line">The line in that view.</param>
public sealed record FailureSign(Lifetime? view = null, MessageLine? line = null)
{
    /// <summary>What a failure says that has no sentence of its own.</summary>
    public const string GeneralError = "Social_Error_Generic";

    private bool _tellsChecking;

    /// <summary>What cannot be used meanwhile: the form that is sent, or its button.</summary>
    public Control? form { get; init; }

    /// <summary>The message's title: what it is about.</summary>
    public string? title { get; init; }

    public string textId { get; init; } = GeneralError;

    /// <summary>What is said to whoever has left the view meanwhile, when the same sentence would not be understood there.</summary>
    public string? lateTextId { get; init; }

    /// <summary>Statuses that have a sentence of their own, or none, where the view shows by itself what has happened.</summary>
    public (int status, string? textId)[] refusals { get; init; } = [];

    /// <summary>The field that the refusals are about. They are said there, and the keyboard goes there.</summary>
    public SkinnedInputFieldLabel? field { get; init; }

    /// <summary>Says in the view that there is no answer yet, for whoever goes on without waiting for it.</summary>
    internal void TellChecking(bool isChecking)
    {
        if (line == null || view is { hasEnded: true } || isChecking == _tellsChecking)
            return;
        _tellsChecking = isChecking;
        if (isChecking)
            line.Show("PopupLock_Checking", "info");
        else
            line.Hide();
    }

    internal void Tell(PopupManager popups, int status)
    {
        var isRefusal = refusals.Any(refusal => refusal.status == status);
        var id = isRefusal ? refusals.First(refusal => refusal.status == status).textId : textId;
        if (id == null)
            return;
        var isLate = view is { hasEnded: true };
        if (isRefusal && field != null && !isLate)
            field.Refuse(id);
        else if (line != null && !isLate)
            line.ShowInView(id);
        else
            popups.TellUnasked(title, L.Get(isLate ? lateTextId ?? id : id));
    }
}
