using System.Globalization;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>A day that a sentence names, perhaps with a part of it, as in "samedi soir". "Vendredi" and "12 mars" fit many days.</summary>
sealed record NamedDay(Match Words, Func<DateOnly, bool> Fits, DateOnly Earliest)
{
    /// <summary>The next 29 February can be four years away.</summary>
    private const int DaysAhead = 4 * 366;

    /// <summary>A part of the day is no hour, but rules most hours out.</summary>
    public bool Holds(TimeOnly time) => Words.Groups["part"].Value switch
    {
        "" or "journ" => true,
        "matin" => time.Hour is >= 5 and < 12,
        "soir" => time.Hour >= 17,
        "nuit" => time.Hour is >= 21 or < 6,
        _ => time.Hour is >= 12 and < 19,
    };

    /// <summary>Null for a day that is over or does not exist.</summary>
    public DateOnly? Next => Enumerable.Range(0, DaysAhead).Select(Earliest.AddDays).Where(Fits).Cast<DateOnly?>().FirstOrDefault();
}

/// <summary>A time that a sentence names; null for one that no clock shows.</summary>
sealed record NamedTime(Match Words, TimeOnly? Time);

/// <summary>The days and times in a sentence, in their order.</summary>
sealed partial record When(List<NamedDay> Days, List<NamedTime> Times)
{
    private const string WeekDay = "(?<weekday>lundi|mardi|mercredi|jeudi|vendredi|samedi|dimanche)";
    private const string Month = "(?<name>janvier|fevrier|mars|avril|mai|juin|juillet|aout|septembre|octobre|novembre|decembre)";

    private const string PartOfDay = @"(?<part>matin|apres.midi|soir|nuit)";

    /// <summary>"Soirée jeux" is a title, "en soirée" is not.</summary>
    private const string InPartOfDay =
        @"((en|dans la|(en )?(fin|debut) de) (?<part>matin|journ|soir)ee|(en )?(fin|debut) d'(?<part>apres.midi))";

    private static readonly List<string> PlainMonths = [.. FrenchDates.Months.Select(month => Wording.Of(month).Plain)];

    public IEnumerable<Match> Words => Days.Select(day => day.Words).Concat(Times.Select(time => time.Words));

    /// <summary>Where something shall be.</summary>
    public NamedDay? Day => Days.FindLast(day => !IsOrigin(day.Words));

    public static When In(Wording sentence, DateOnly today)
    {
        var when = new When([.. DayWords().Matches(sentence.Plain).Select(words => ReadDay(words, today))], []);
        when.Times.AddRange(TimeWords().Matches(sentence.Plain).Select(words => ReadTime(words, when.Day)));
        return when;
    }

    /// <summary>Whether it stands after "de", as in "la piscine de vendredi": it then tells where something is, not where it shall go.</summary>
    public static bool IsOrigin(Match words) => words.Groups["of"].Success;

    private static NamedDay ReadDay(Match words, DateOnly today)
    {
        if (Number(words, "day") is { } number)
        {
            var (month, year) = (Number(words, "month") ?? PlainMonths.IndexOf(words.Groups["name"].Value) + 1, Number(words, "year"));
            return new(words, day => day.Day == number && day.Month == month && (year is null || day.Year == year), today);
        }
        if (words.Groups["weekday"] is { Success: true, Value: var name })
            return new(words, day => FrenchDates.WeekDays[(int)day.DayOfWeek] == name, today.AddDays(1));
        var meant = today.AddDays(words.Groups["near"].Value switch { "hier" => -1, "demain" => 1, ['a', 'p', ..] => 2, _ => 0 });
        return new(words, day => day == meant, today);
    }

    /// <summary>"8h" is in the evening when the day is named as "samedi soir".</summary>
    private static NamedTime ReadTime(Match words, NamedDay? day)
    {
        var (hour, minute) = (Number(words, "hour") ?? 12, Number(words, "minute") ?? 0);
        var isLate = words.Groups["late"].Success || (day is not null && hour < 12 && !day.Holds(new(hour, 0)) && day.Holds(new(hour + 12, 0)));
        hour += isLate && hour < 12 ? 12 : 0;
        return new(words, hour < 24 && minute < 60 ? new TimeOnly(hour, minute) : null);
    }

    private static int? Number(Match words, string name) =>
        words.Groups[name] is { Success: true, Value: var digits } ? int.Parse(digits, CultureInfo.InvariantCulture) : null;

    [GeneratedRegex(
        @"\b((?<of>de |du |d')|(pour |a |au )?(le |ce )?)"
        + $@"(({WeekDay} )?(?<day>[0-9]{{1,2}})(/(?<month>[0-9]{{1,2}})(/(?<year>[0-9]{{4}}))?|(er)? {Month}( (?<year>[0-9]{{4}}))?)"
        + $@"|{WeekDay}( prochain)?|(?<near>aujourd\W?hui|apres\W?demain|demain|hier))( (au |dans l')?{PartOfDay}| {InPartOfDay})?\b"
        + $@"|\b(((?<of>de )|pour )?cet?(te)? {PartOfDay}|{InPartOfDay})\b")]
    private static partial Regex DayWords();

    /// <summary>"Pendant 2h" and "dans 2h" are lengths.</summary>
    [GeneratedRegex(
        @"(?<!\b(pendant|dans) )\b((?<of>de )|a |vers |pour )?"
        + $@"((?<hour>[0-9]{{1,2}})( ?h(eures?)?( ?(?<minute>[0-9]{{2}})(?!/| {Month}))?|:(?<minute>[0-9]{{2}}))"
        + @"( du matin|(?<late> du soir| de l'apres.midi))?|(?<!apres.)midi)\b")]
    private static partial Regex TimeWords();
}
