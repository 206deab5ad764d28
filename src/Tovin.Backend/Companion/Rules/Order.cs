using System.Globalization;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>A sentence that may ask for a change of the agenda, taken apart.</summary>
/// <param name="Rest">The sentence without the order, its days and its times: a title, or words of one.</param>
/// <param name="IsSure">It can hardly be anything but an order. Else it is one only when the agenda has something that fits.</param>
sealed partial record Order(string Action, When When, Wording Rest, bool IsSure, int Points = 0)
{
    /// <summary>The orders that a sentence can be read as, the likelier first.</summary>
    public static IEnumerable<Order> In(Wording sentence, DateOnly today)
    {
        var when = When.In(sentence, today);
        var rest = sentence.Without(when.Words.Concat(Courtesies().Matches(sentence.Plain)));
        if (Verb().Match(rest.Plain) is { Success: true } verb && !IsParticiple(sentence, verb))
        {
            var action = verb.Groups["create"].Success ? PendingAction.Create : verb.Groups["move"].Success ? PendingAction.Update : PendingAction.Delete;
            var beginsWithImperative = !verb.Groups["lead"].Success && !rest.Plain[..verb.Index].Any(char.IsLetter);
            yield return new(action, when, rest.Without([verb]), IsSure: beginsWithImperative || verb.Groups["request"].Success);
        }
        if (EnergyWords().IsMatch(rest.Plain) && Number().Matches(rest.Plain).MaxBy(number => number.Groups["unit"].Success) is { } number)
        {
            var points = int.Parse(number.Groups["digits"].Value, CultureInfo.InvariantCulture);
            yield return new(
                PendingAction.LogEnergy, when, rest.Without([number]), number.Groups["unit"].Success, Gains().IsMatch(rest.Plain) ? points : -points);
        }
    }

    /// <summary>"Le cours est annulé" tells something; without its accent it would be an order.</summary>
    private static bool IsParticiple(Wording sentence, Match verb) => verb.Index > 0 && sentence.Text[verb.Index + verb.Length - 1] is 'é' or 'É';

    /// <summary>An imperative that is not denied, or an infinitive after a request or a wish.</summary>
    [GeneratedRegex(
        @"\b(?<lead>((?<request>(est-ce que )?(tu peux|vous pouvez|peux.tu|pouvez.vous|pourrais.tu|pourriez.vous))|je veux|je voudrais|j'aimerais) +(m'|me )?)?"
        + @"(?<!\bne |\bn')((?<create>ajoute|rajoute|cree|planifie|prevoi(?=[sr])s?|prevoye)|(?<move>deplace|decale|reporte)|supprime|annule|enleve)"
        + @"(?(lead)r?|z?)\b(?! pas\b)(.moi\b)?( +une?\b)?")]
    private static partial Regex Verb();

    [GeneratedRegex(@"\b(s'il (te|vous) plait|stp|svp|merci|bonjour|(a|dans|de|sur) (mon |l')(agenda|calendrier))\b")]
    private static partial Regex Courtesies();

    [GeneratedRegex(@"\b(energie|points?)\b")]
    private static partial Regex EnergyWords();

    [GeneratedRegex(@"\b(?<digits>[0-9]{1,9})(?<unit> ?points?)?\b")]
    private static partial Regex Number();

    [GeneratedRegex(@"\b(re)?(gagne|recupere)")]
    private static partial Regex Gains();
}
