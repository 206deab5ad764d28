using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>The event that an order speaks of, as the agenda shows it.</summary>
sealed partial record MeantEvent(int Id, string Title, EventTimes Times, bool IsOwn)
{
    /// <summary>They stand in many titles and tell none from another.</summary>
    private static readonly HashSet<string> SmallWords =
    [
        "le", "la", "les", "un", "une", "de", "du", "des", "au", "aux", "en", "et", "ou", "ce", "cet", "cette", "ces", "mon", "ma", "mes", "ton", "ta",
        "son", "sa",
        "je", "tu", "me", "ai", "est", "que", "qui", "pas", "par", "sur", "pour", "dans", "avec", "chez", "vous", "point", "points", "energie",
    ];

    /// <summary>
    /// Of the events on the day that is named, the one whose title shares most words with the order, then the nearest.
    /// Energy is told of what has begun; what shall move or go is rather still to come.
    /// </summary>
    public static MeantEvent? Of(Order order, List<EventAnswer> events, UserTime user)
    {
        var (words, isEnergy, now) = (WordsOf(order.Rest), order.Action == PendingAction.LogEnergy, user.Now);
        var day = order.When.Days.Find(one => order.Action != PendingAction.Update || When.IsOrigin(one.Words));
        var ranked = events.Select(Shown).Where(one => day is null || day.Fits(DateOnly.FromDateTime(one.Times.ClockIn(user.Zone))))
            .GroupBy(one => one.Title)
            .Select(alike => (Events: alike, Shared: WordsOf(Wording.Of(alike.Key)).Intersect(words).ToHashSet()))
            .Where(title => title.Shared.Count > 0)
            .SelectMany(title => title.Events, (title, one) => (title.Shared, Event: one))
            .OrderByDescending(one => one.Shared.Count)
            .ThenByDescending(one => isEnergy ? one.Event.Times.Start <= now : one.Event.IsOwn)
            .ThenByDescending(one => isEnergy || one.Event.Times.End > now)
            .ThenBy(one => (one.Event.Times.Start - now).Duration())
            .ToList();
        if (ranked is not [var best, ..])
            return null;
        // "Le cours d'anglais" must not take the user's "Cours de yoga" away because "TD Anglais" comes from a feed.
        return ranked.Find(one => !isEnergy && !one.Event.IsOwn && one.Shared.Count == best.Shared.Count && !one.Shared.SetEquals(best.Shared)).Event
            ?? best.Event;
    }

    private static MeantEvent Shown(EventAnswer one) => new(one.Id, one.GetShownWords().Title!, one.GetShownTimes(), one.ExternalId is null);

    /// <summary>Singular and plural are one word.</summary>
    private static HashSet<string> WordsOf(Wording text) =>
        [.. Word().Matches(text.Plain).Select(word => word.Value).Where(word => !SmallWords.Contains(word)).Select(word => word.TrimEnd('s'))];

    [GeneratedRegex(@"\w{2,}")]
    private static partial Regex Word();
}
