using System.Text.RegularExpressions;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A first synthesis, made of the user's own words only. What speaks of dying or self-harm is never among them: a program must not keep it as a wish or a plan.</summary>
static partial class SynthesisDraft
{
    /// <summary>It is not stored, and never longer than what can be saved.</summary>
    public static async Task<Synthesis> WriteAsync(Database db, CompanionSession session, DateTime now)
    {
        var messages = await db.CompanionMessages.Where(message => message.SessionId == session.Id && message.Kind == CompanionMessageKind.Talk)
            .OrderBy(message => message.Id).Select(message => message.Content).ToListAsync();
        var body = string.Join("\n\n", messages.Where(message => !SelfHarm.IsIn(Wording.Of(message))).Select(message => message.Trim())).Cut(Synthesis.MaxLength);
        var (text, label) = (Wording.Of(body), FrenchDates.Label(session.Period));
        return new()
        {
            AccountId = session.AccountId,
            SessionId = session.Id,
            Title = session.Sentences.One("synthesis title", label),
            PeriodLabel = label,
            Body = body,
            Lists = new([.. Topic.In(text).Select(topic => topic.Label)], SentencesWith(Wishes()), SentencesWith(Resolutions())),
            CreatedAt = now,
        };

        List<string> SentencesWith(Regex words) => [.. text.Split().Where(one => words.IsMatch(one.Plain)).Select(one => one.Text).Distinct()];
    }

    [GeneratedRegex(@"\b(j'aimerais|je voudrais|besoin d[e'])")]
    private static partial Regex Wishes();

    /// <summary>"Je vais bien" resolves nothing.</summary>
    [GeneratedRegex(@"\b(je vais(?! (tres |plutot |un peu )?(bien|mal|mieux)\W*($|,))|je retiens|j'ai compris)\b")]
    private static partial Regex Resolutions();
}
