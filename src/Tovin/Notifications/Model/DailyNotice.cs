namespace Tovin.Notifications;

/// <summary>What a feature tells once a day, at the time that the user has chosen. It is planned for some days, as the program may be closed by then.</summary>
public sealed record DailyNotice(NotificationsManager.Type type)
{
    /// <summary>Its sentence, given the moment at which it would come; none when there is nothing to tell.</summary>
    public required Func<DateTime, string?> describe { get; init; }

    /// <summary>Has it planned anew whenever the answer may be another one.</summary>
    public required Action<Lifetime, Action> follow { get; init; }

    /// <summary>Until then the last plan is the best there is.</summary>
    public Func<bool> isReady { get; init; } = () => true;

    /// <summary>What a click opens, about the notice's own day even when that is over, and the name under which it is stored.</summary>
    public (string name, Action<DateTime> open)? tap { get; init; }
}
