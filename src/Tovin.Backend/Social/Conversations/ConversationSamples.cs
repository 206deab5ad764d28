/*
 * Fills the sample chats with messages and then sets the counters and read marks that posting
 * would have kept. It reads members and groups from the context's Local views, so their samples
 * must be tracked by the same context before AddAsync runs. Weave repeats scripted exchanges over
 * past days, Say turns lines into messages, and AddAsync saves them all before it works out the
 * marks, which need the ids.
 */
namespace Tovin.Backend;

/// <summary>Three months of Léa's chats, woven from short exchanges. A line is "pseudo: text".</summary>
static class ConversationSamples
{
    /// <summary>
    /// Each inner array is one exchange, kept together and replayed in turn. With nine exchanges
    /// and 54 turns, each one appears six times.
    /// </summary>
    private static readonly string[][] WithHugo =
    [
        ["hugo: Tu manges au RU ce midi ?", "lea: Oui, mais tôt, avant le bruit", "hugo: 11h45 devant l’entrée ?", "lea: Parfait 👍"],
        ["lea: Tu as compris l’exercice 3 ?", "hugo: À moitié. On le regarde ensemble ?", "lea: Je veux bien. À la BU ?", "hugo: Je réserve une salle"],
        ["hugo: Ça va, toi ?", "lea: Un peu vidée, la journée était longue", "hugo: Repose-toi, pas besoin de répondre", "lea: Merci 💛"],
        ["lea: J’ai fini mon polar", "hugo: Alors, c’était le voisin ?", "lea: Je ne dirai rien", "hugo: Bon, tu me le prêtes 😄"],
        ["hugo: J’ai raté le bus, tu me gardes une place ?", "lea: Au fond, près de la porte", "hugo: Tu me sauves", "lea: Ça commence dans 5 minutes"],
        ["lea: Tu peux m’envoyer tes notes ?", "hugo: Oui, ce soir. Elles sont un peu en désordre", "lea: Pas grave", "hugo: C’est parti par mail"],
        ["hugo: Piscine vendredi ?", "lea: Comme d’habitude, 17h", "hugo: Cette fois je pense à mon bonnet", "lea: On verra 🏊"],
        ["lea: Mon exposé est passé !", "hugo: Bravo 🎉 Ça s’est bien passé ?", "lea: J’ai tremblé au début, après ça allait", "hugo: Je savais que tu y arriverais"],
        ["hugo: On marche un peu après le cours ?", "lea: Oui, côté parc, c’est plus calme", "hugo: Je t’attends en bas", "lea: J’arrive"],
    ];

    /// <summary>
    /// With five exchanges and 23 turns, the last turn uses index 2 (22 % 5), so the first
    /// exchange, said once more for today, does not follow itself.
    /// </summary>
    private static readonly string[][] AmongFriends =
    [
        ["ines: Soirée jeux chez moi, ça vous dit ?", "hugo: Toujours", "lea: On sera combien ?", "ines: Juste nous cinq", "karim.saidi: J’apporte un gâteau"],
        ["jade.lefort: Quelqu’un a vu mon écharpe ?", "karim.saidi: La verte ? En salle B12", "jade.lefort: Ouf, merci", "hugo: Encore 😄", "lea: Je te la prends"],
        ["hugo: Ciné cette semaine ?", "lea: Une séance calme, alors", "jade.lefort: Le matin il n’y a personne", "ines: Ça me va", "hugo: Je regarde les horaires"],
        ["karim.saidi: Qui révise à la BU ?", "ines: Moi, au deuxième", "lea: Je vous rejoins", "jade.lefort: Gardez-moi une chaise", "karim.saidi: C’est fait"],
        ["lea: Le ciel est superbe, regardez dehors", "ines: Oh oui 🌅", "hugo: Je n’ai pas de fenêtre", "jade.lefort: Léa fera une photo", "lea: Déjà faite 📷"],
    ];

    private static readonly string[][] Announcements =
    [
        ["camille: Bonjour à tous. Les diapositives du dernier cours sont en ligne."],
        ["camille: Le prochain TD a lieu en salle B12. Pensez à votre calculatrice."],
        ["camille: Ma permanence de jeudi est maintenue, de 14h à 16h, sans rendez-vous."],
        ["camille: Le corrigé des exercices est disponible. Nous le reprendrons ensemble."],
        ["camille: Pour la semaine prochaine, lisez le chapitre suivant du manuel."],
        ["camille: Merci pour vos exposés. Chacun recevra un retour par écrit."],
        ["camille: La bibliothèque propose un atelier de recherche documentaire mardi midi."],
    ];

    /// <summary>
    /// Léa has not answered these, so their number is also her unread count in this chat.
    /// </summary>
    private static readonly string[] HugosLast =
        ["hugo: Coucou ! On déjeune toujours ensemble ?", "hugo: J’ai trouvé un coin tranquille", "hugo: Dis-moi quand tu peux 🙂"];

    public static async Task AddAsync(Samples samples)
    {
        var (db, lea, now) = (samples.Db, samples.Account("lea"), samples.Now);
        // Léa's own seat in a chat of two, recognised by its PeerId. First throws if no such seat
        // is tracked yet.
        var direct = db.Members.Local.First(seat => seat.AccountId == lea.Id && seat.PeerId is not null);
        var year = ChatOf(GroupSamples.Class);
        // Takes the same path as a real question, so the class chat needs a teacher or staff
        // member, or this throws. The chat and its seats are saved on return.
        var question = await samples.Get<MessagePosts>().OpenPrivateAsync(year, lea.Id);
        // Moved back by four days, because OpenPrivateAsync stamps the present time and the
        // question below is dated by this value.
        question.CreatedAt = now.AddDays(-4);
        List<Message> messages =
        [
            .. Weave(samples, direct.Conversation, WithHugo, times: 54),
            .. Say(samples, direct.Conversation, now.AddMinutes(-12), HugosLast),
            .. Weave(samples, ChatOf(GroupSamples.Friends), AmongFriends, times: 23),
            .. Say(samples, ChatOf(GroupSamples.Friends), now.AddMinutes(-30), AmongFriends[0]),
            .. Weave(samples, year, Announcements, times: 24),
            .. Say(samples, year, now.AddHours(-3), "camille: L’examen de statistiques durera deux heures. Une feuille de notes est autorisée."),
            .. Say(samples, question, question.CreatedAt, "lea: Bonjour, est-ce que je peux passer l’examen dans une salle calme ?"),
            .. Say(samples, question, question.CreatedAt.AddHours(2), "camille: Bonjour Léa, oui, bien sûr. Je réserve la salle B04 pour vous."),
        ];
        // The second to last message is Léa's question. The mark makes it show up in the class
        // chat for her as well. The index counts on the two single-line Say calls staying at the
        // end of the list.
        messages[^2].PostedInId = year.Id;
        // Read marks and message lists go by id, so the messages are added in order of time across
        // all chats.
        db.AddRange(messages.OrderBy(message => message.CreatedAt));
        await db.SaveChangesAsync();

        // Groups keep the order of the list, where each chat's messages run from old to new. Last
        // is therefore the newest one, which a new entry above must not break.
        foreach (var chat in messages.GroupBy(message => message.Conversation!))
        {
            (chat.Key.MessageCount, chat.Key.UpdatedAt) = (chat.Count(), chat.Last().CreatedAt);
            foreach (var seat in chat.Key.Members)
            {
                // Léa has Hugo's three lines and the latest announcement unread; everybody else
                // has read everything.
                seat.UnreadCount = seat == direct ? HugosLast.Length : chat.Key == year && seat.AccountId == lea.Id ? 1 : 0;
                // The mark is the last message before the unread ones: with three unread, the
                // fourth from the end. With none unread, SkipLast drops nothing and the mark is
                // the newest message.
                seat.ReadId = chat.SkipLast(seat.UnreadCount).Last().Id;
            }
        }
        await db.SaveChangesAsync();

        Conversation ChatOf(string name) => db.Groups.Local.First(group => group.Name == name).Chat;
    }

    /// <summary>The exchanges in turn, spread over the ninety days before yesterday.</summary>
    private static IEnumerable<Message> Weave(Samples samples, Conversation chat, string[][] exchanges, int times)
    {
        var random = Samples.Random(exchanges[0][0]);
        // Integer division spreads the turns: of 54, turn 0 falls on day -92 and turn 53 on day -4
        // (53 * 90 / 54 = 88). With no more than 90 turns each gets a day of its own, which keeps
        // the messages in order. The random minutes, 540 to 1139, start an exchange between 9:00
        // and 18:59.
        return Enumerable.Range(0, times).SelectMany(turn => Say(
            samples,
            chat,
            Days.Start(samples.Today.AddDays(-92 + (turn * 90 / times))).AddMinutes(random.Next(9 * 60, 19 * 60)),
            exchanges[turn % exchanges.Length]));
    }

    /// <summary>
    /// The split stops at the first separator, so the text itself may contain ": ". Lines are two
    /// minutes apart: three lines from twelve minutes ago fall at -12, -10 and -8.
    /// </summary>
    private static IEnumerable<Message> Say(Samples samples, Conversation chat, DateTime from, params string[] lines) =>
        lines.Select(line => line.Split(": ", 2)).Select((line, place) =>
            new Message { Conversation = chat, AccountId = samples.Account(line[0]).Id, Content = line[1], CreatedAt = from.AddMinutes(place * 2) });
}
