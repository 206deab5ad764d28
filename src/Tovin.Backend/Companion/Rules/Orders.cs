/*
 * Turns a message into one reply: either an action with the sentence that proposes it, or a
 * question about what is lacking. AnswerAsync takes the orders one by one and hands each to the
 * method for its action, after looking up the event meant unless a new one is to be created. A
 * reply without an action counts as a question, which is how AnswerAsync tells the two apart.
 * Times are worked out on the user's clock, by different rules for new and for moved events.
 */
namespace Tovin.Backend;

/// <summary>Answers an order with a proposal, or with a question when something is missing. It never changes the agenda itself.</summary>
sealed class Orders(EventReader reader)
{
    /// <summary>Where an event is looked for that shall move or go.</summary>
    private const int DaysBack = 31;
    private const int DaysAhead = 366;

    private static readonly TimeSpan UsualLength = TimeSpan.FromHours(1);

    /// <summary>Null when the message holds no order.</summary>
    public async Task<CompanionReply?> AnswerAsync(Account account, CompanionSession session, Wording message, UserTime user)
    {
        var (today, say) = (user.Today, session.Sentences);
        CompanionReply? question = null;
        // The first order of each action counts; a second creation in the same message is dropped.
        foreach (var order in message.Split().SelectMany(sentence => Order.In(sentence, today)).DistinctBy(order => order.Action))
        {
            var reply = order.Action switch
            {
                PendingAction.Create => ProposeNew(order, say, user),
                PendingAction.LogEnergy => ProposeEnergy(order, await FindAsync(order, session.Period), account, say, user),
                _ => ProposeChange(order, await FindAsync(order, new(today.AddDays(-DaysBack), today.AddDays(DaysAhead))), say, user),
            };
            if (reply.Action is not null)
                return reply;
            // The first question is kept, but an unsure order may only propose, not ask. So the
            // result is also null when every order lacks something and none is sure.
            question ??= order.IsSure ? reply : null;
        }
        return question;

        async Task<MeantEvent?> FindAsync(Order order, Period period) =>
            MeantEvent.Of(order, await reader.ReadAsync(account.Id, period.First, period.Last), user);
    }

    private static CompanionReply ProposeNew(Order order, Sentences say, UserTime user)
    {
        if (TimesOfNew(order.When, user) is not { } times)
            return new(say.AskFor(order.When is { Times: [], Day.Next: not null } ? "hour" : "when"));
        // Guarantees that the excerpt has a first character, which title[0] below relies on.
        if (!order.Rest.Plain.Any(char.IsLetterOrDigit))
            return new(say.AskFor("title"));
        var title = order.Rest.Excerpt(Limits.Name);
        title = char.ToUpperInvariant(title[0]) + title[1..];
        return new(say.Propose(order.Action, title, FrenchDates.When(times, user)),
            new(order.Action, new(title, null, times.Start, times.End)));
    }

    private static EventTimes? TimesOfNew(When when, UserTime user)
    {
        // Two times make a span only when a single character parts them. Otherwise the last time
        // not after "de" is the start, and there is no end.
        var (first, last) = when.Times switch
        {
            [] => (null, null),
            [var from, var to] when to.Words.Index == from.Words.Index + from.Words.Length + 1 => (from.Time, to.Time), // "de 14h à 16h"
            _ => (when.Times.FindLast(time => !When.IsOrigin(time.Words))?.Time, (TimeOnly?)null),
        };
        // Without a day, the hour's next occurrence is meant: at 15:00, "16h" is today, but "14h"
        // and "15h" are tomorrow. A day after "de" counts here too, unlike in a move.
        var day = when.Days is [.., var named] ? named.Next : user.Today.AddDays(first > TimeOnly.FromDateTime(user.Clock) ? 0 : 1);
        // Subtracting one TimeOnly from another goes round midnight, so 22h to 1h lasts three
        // hours.
        return first is { } time && day is not null
            ? EventTimes.At(day.Value.ToDateTime(time), last - time ?? UsualLength, allDay: false, user.Zone) : null;
    }

    private static CompanionReply ProposeChange(Order order, MeantEvent? meant, Sentences say, UserTime user)
    {
        if (meant is null)
            return new(say.AskFor("event"));
        if (!meant.IsOwn)
            return new(say.One("ask own event", meant.Title));
        var former = FrenchDates.When(meant.Times, user);
        if (order.Action == PendingAction.Delete)
            return new(say.Propose(order.Action, meant.Title, former), new(order.Action, new(meant.Title, meant.Id)));
        // A move to the times the event already has is no move, and asks for the goal again.
        return TimesOfMoved(order.When, meant.Times, user.Zone) is { } times && times != meant.Times
            ? new(say.Propose(order.Action, meant.Title, former, FrenchDates.When(times, user)),
                new(order.Action, new(meant.Title, meant.Id, times.Start, times.End)))
            : new(say.AskFor("where to", meant.Title));
    }

    /// <summary>What is not named stays: the day, the time, and always the length.</summary>
    private static EventTimes? TimesOfMoved(When when, EventTimes former, TimeZoneInfo zone)
    {
        // An event from 14:00 to 15:30 that goes "à 16h" keeps its day and ends at 17:30.
        var clock = former.ClockIn(zone);
        var day = when.Day is { } namedDay ? namedDay.Next : DateOnly.FromDateTime(clock);
        var time = !former.AllDay && when.Times.FindLast(one => !When.IsOrigin(one.Words)) is { } namedTime
            ? namedTime.Time : TimeOnly.FromDateTime(clock);
        // A day that is over, an impossible hour or an end beyond the last day gives null. So does
        // a kept hour that contradicts the part of day: 10:00 does not fit "samedi soir".
        if (day is null || time is null || (!former.AllDay && when.Day?.Holds(time.Value) == false) || former.LengthIn(zone) > EventTimes.LastDay.ToDateTime(TimeOnly.MinValue) - day.Value.ToDateTime(time.Value))
            return null;
        return EventTimes.At(day.Value.ToDateTime(time.Value), former.LengthIn(zone), former.AllDay, zone);
    }

    private static CompanionReply ProposeEnergy(Order order, MeantEvent? meant, Account account, Sentences say, UserTime user)
    {
        if (meant is null)
            return new(say.AskFor("event of period"));
        // Limited before the sentence is made, so that the words and the action carry the same
        // number: with a maximum of 5, -8 becomes -5.
        var points = Math.Clamp(order.Points, -account.EnergyMaxPerEvent, account.EnergyMaxPerEvent);
        return new(say.Propose(order.Action, meant.Title, FrenchDates.When(meant.Times, user), points),
            new(order.Action, new(meant.Title, meant.Id, EnergyPoints: points)));
    }
}
