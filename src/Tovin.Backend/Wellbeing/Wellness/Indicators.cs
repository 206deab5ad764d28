namespace Tovin.Backend;

/// <summary>
/// Works out the indicators from what lies before now. Report, garden and companion all take their figures from here,
/// so none of them ever sees an indicator without consent.
/// </summary>
sealed class Indicators(Database db, History history, TimeProvider time)
{
    private readonly DateTime _now = time.GetUtcNow().UtcDateTime;

    /// <summary>The indicators with consent, by name and in their order.</summary>
    /// <param name="zone">Where the user is, and with it the days.</param>
    public async Task<OrderedDictionary<string, Figures>> ReadAsync(Account account, Period period, TimeZoneInfo zone, bool byCategory = false)
    {
        var events = await history.ReadEventsAsync(account.Id, period, zone);
        var uses = await history.ReadUsesAsync(account.Id, period, zone, _now);
        var indicators = new OrderedDictionary<string, Figures>();
        foreach (var name in await db.GetConsentAsync(account.Id))
        {
            indicators[name] = name switch
            {
                Indicator.ActivityType => CountHours(period, events, await history.ReadTagNamesAsync(account.Id, byCategory)),
                Indicator.ActivityQuality => CountThumbs(period, events),
                Indicator.Feelings => CountFeelings(period, uses, await history.ReadEmotionsBeforeAsync(account.Id, period, zone)),
                Indicator.Energy => CountEnergy(period, events, account, zone),
                Indicator.Usage => CountOpenings(period, uses),
                _ => CountTasks(period, events, await history.ReadTicksAsync(account.Id, period)),
            };
        }
        return indicators;
    }

    /// <summary>An event with several tags is shared evenly among them.</summary>
    private Figures CountHours(Period period, List<ShownEvent> events, Dictionary<string, string> tagNames)
    {
        var figures = new Figures(period);
        foreach (var alike in events.Where(one => !one.Times.AllDay && one.Times.End > one.Times.Start && one.Times.End <= _now).GroupBy(one => one.Tags))
        {
            var names = alike.Key.Split(',').Select(tagNames.GetValueOrDefault).OfType<string>().DefaultIfEmpty(Indicator.Uncategorized).ToList();
            foreach (var one in alike)
            {
                foreach (var name in names)
                    figures.Add(one.Day, name, (one.Times.End - one.Times.Start).TotalHours / names.Count);
            }
        }
        return figures;
    }

    private Figures CountThumbs(Period period, List<ShownEvent> events)
    {
        var figures = new Figures(period, [Indicator.Up, Indicator.Down]);
        foreach (var one in events.Where(one => one.Thumb is not null && one.Times.Start <= _now))
            figures.Add(one.Day, one.Thumb!, 1);
        return figures;
    }

    /// <summary>The program only tells changes, so a day on which it was used without one carries the last choice on.</summary>
    private static Figures CountFeelings(Period period, List<Use> uses, string? last)
    {
        var figures = new Figures(period, Indicator.Emotions.Keys);
        foreach (var day in uses.GroupBy(use => use.Day, use => use.Emotions))
        {
            var choices = day.OfType<string>().DefaultIfEmpty(last ?? "").ToList();
            foreach (var emotion in choices.SelectMany(choice => choice.Split(';')).Distinct().Where(Indicator.Emotions.ContainsKey))
                figures.Add(day.Key, emotion, 1);
            last = choices[^1];
        }
        return figures;
    }

    private Figures CountEnergy(Period period, List<ShownEvent> events, Account account, TimeZoneInfo zone)
    {
        var figures = new Figures(period, [Indicator.Above, Indicator.Below]);
        foreach (var day in events.Where(one => one.Energy != 0 && one.Times.Start <= _now).GroupBy(one => one.Day))
        {
            var midnight = day.Key.ToDateTime(TimeOnly.MinValue);
            var hours = Math.Min(24, (Days.Clock(_now, zone) - midnight).TotalHours);
            var above = EnergyCurve.HoursAbove(account, day.Select(one => ((Days.Clock(one.Times.End, zone) - midnight).TotalHours, one.Energy)), hours);
            figures.Add(day.Key, Indicator.Above, above);
            figures.Add(day.Key, Indicator.Below, hours - above);
        }
        return figures;
    }

    private static Figures CountOpenings(Period period, List<Use> uses)
    {
        var figures = new Figures(period);
        foreach (var use in uses.Where(use => !string.IsNullOrEmpty(use.Widget)))
            figures.Add(use.Day, use.Widget!, 1);
        return figures;
    }

    /// <summary>A task is due at the end of its event. A tick counts at once; an open task counts only when it is too late.</summary>
    private Figures CountTasks(Period period, List<ShownEvent> events, ILookup<int, DateTime?> ticks)
    {
        var figures = new Figures(period, [Indicator.Due, Indicator.Done]);
        foreach (var one in events.Where(one => ticks.Contains(one.Id)))
        {
            foreach (var tick in ticks[one.Id].Where(tick => tick is not null || one.Times.End <= _now))
            {
                figures.Add(one.Day, Indicator.Due, 1);
                figures.Add(one.Day, Indicator.Done, tick <= one.Times.End ? 1 : 0);
            }
        }
        return figures;
    }
}
