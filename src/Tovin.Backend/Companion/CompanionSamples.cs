/*
 * Builds sample talks by running the real Companion with made-up times, so the replies follow its
 * current rules. Each talk is started, then answered message by message, and the finished one gets
 * two saved syntheses.
 */
namespace Tovin.Backend;

/// <summary>Two talks of Léa, answered by the companion's own rules: last month's with its synthesis, and this week's with a proposal.</summary>
static class CompanionSamples
{
    public static async Task AddAsync(Samples samples)
    {
        // On 31 March AddMonths gives the last day of February, which still lies in the month
        // wanted.
        var lastMonth = Period.Around(samples.Today.AddMonths(-1), "month");
        // Leaves room for the messages and both syntheses, minutes apart, before the month ends.
        var evening = lastMonth.EndIn(Days.Zone).AddHours(-4);
        var closed = await TalkAsync(samples, lastMonth, evening, [
            "Ce mois-ci, les révisions ont pris beaucoup de place, surtout pour le TD de statistiques.",
            "Je dors mal la nuit avant un contrôle. J’aimerais finir mes soirées plus calmement.",
            "J’ai réussi à aller à la piscine chaque vendredi, et j’en suis fière. Je vais garder ce rendez-vous.",
        ]);
        closed.ClosedAt = closed.UpdatedAt;
        await SaveVersionAsync(samples, closed, 1, "");
        await SaveVersionAsync(samples, closed, 2, "\n\nÀ dire à Nadia : une salle calme m’aiderait pour les examens.");

        // Ten minutes back leave room for two messages at three-minute steps. The second begins
        // with "Ajoute", which Order.In reads as a sure order to create an event.
        await TalkAsync(samples, Period.Around(samples.Today, "week"), samples.Now.AddMinutes(-10), [
            "Je suis assez fatiguée cette semaine, les pauses sont trop courtes.",
            "Ajoute une sieste demain à 13h30",
        ]);
    }

    private static async Task<CompanionSession> TalkAsync(Samples samples, Period period, DateTime start, string[] messages)
    {
        var (companion, lea) = (samples.Get<Companion>(), samples.Account("lea"));
        var (session, _) = await companion.StartAsync(lea, period, Days.Zone, new(), start);
        var zoneId = samples.Get<TimeProvider>().LocalTimeZone.Id; // the samples are seen on the server's own computer
        // One after the other, since each time builds on the UpdatedAt that the call before left.
        foreach (var message in messages)
            await companion.AnswerAsync(lea, session, message, session.UpdatedAt.AddMinutes(3), zoneId);
        return session;
    }

    private static async Task SaveVersionAsync(Samples samples, CompanionSession session, int version, string added)
    {
        // Version 1 is dated ten minutes after the talk's last update and version 2 twenty. Each
        // is drafted anew and added as its own row, with the extra text at its end.
        var synthesis = await SynthesisDraft.WriteAsync(samples.Db, session, session.UpdatedAt.AddMinutes(10 * version));
        (synthesis.Version, synthesis.Body) = (version, synthesis.Body + added);
        samples.Db.Syntheses.Add(synthesis);
        await samples.Db.SaveChangesAsync();
    }
}
