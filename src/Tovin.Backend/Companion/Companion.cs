namespace Tovin.Backend;

/// <summary>What the companion says, with the change of the agenda that it proposes.</summary>
sealed record CompanionReply(string Text, PendingAction? Action = null);

/// <summary>Leads a talk and keeps its messages. Call it within a transaction.</summary>
sealed class Companion(Database db, Indicators indicators, Orders orders, AgendaActions actions, Referents referents)
{
    /// <summary>From here on warmth and encouragement each add their sentence.</summary>
    private const int Half = 50;

    private const int QuoteLength = 80;

    public async Task<(CompanionSession Session, CompanionMessage Greeting)> StartAsync(
        Account account, Period period, TimeZoneInfo zone, CompanionPrefs prefs, DateTime now)
    {
        var session = new CompanionSession { AccountId = account.Id, FirstDay = period.First, LastDay = period.Last, Prefs = prefs, CreatedAt = now };
        if (prefs.SendIndicatorSummary)
            session.Figures = GreetingFigures.From(await indicators.ReadAsync(account, period, zone), period, session.Sentences);
        db.CompanionSessions.Add(session);
        await db.SaveChangesAsync();
        var say = session.Sentences;
        var text = string.Join(
            GreetingFigures.Paragraph, say.One("greeting", FrenchDates.Label(period)), say.One("greeting rules"), say.One("greeting question"));
        return (session, await AddAsync(session, CompanionMessageKind.Greeting, new(text), now));
    }

    /// <summary>The first rule that fits answers: words of self-harm, an order, a topic, anything else.</summary>
    public async Task<(CompanionMessage Message, CompanionMessage Reply)> AnswerAsync(
        Account account, CompanionSession session, string content, DateTime now, string? zoneId)
    {
        session.Turns++;
        var text = Wording.Of(content);
        var help = SelfHarm.IsIn(text) ? await OfferHelpAsync(account, session.Sentences) : null;
        var order = help is null ? await orders.AnswerAsync(account, session, text, UserTime.In(zoneId, now)) : null;
        var message = await AddAsync(session, order is null ? CompanionMessageKind.Talk : CompanionMessageKind.Order, new(content), now);
        return (message, await AddAsync(session, CompanionMessageKind.Reply, help ?? order ?? Talk(session, text), now));
    }

    /// <summary>Carries a proposal out and says so. When its event is gone it is cancelled instead, and there is no message.</summary>
    public async Task<CompanionMessage?> ConfirmAsync(CompanionMessage proposal, DateTime now)
    {
        var (session, action) = (proposal.Session!, proposal.Action!);
        var isDone = await actions.TryCarryOutAsync(session.AccountId, action);
        proposal.Action = isDone ? action with { ConfirmedAt = now } : action with { CancelledAt = now };
        await db.SaveChangesAsync();
        return isDone
            ? await AddAsync(session, CompanionMessageKind.Reply, new(session.Sentences.Done(action.Action, action.Params.Title)), now) : null;
    }

    private async Task<CompanionReply> OfferHelpAsync(Account account, Sentences say)
    {
        var names = (await referents.OfAsync(account.Id)).ConvertAll(referent => referent.Name);
        var people = names.Count > 0 ? say.One("help contacts", string.Join(", ", names)) : say.One("help somebody");
        return new(string.Join(GreetingFigures.Paragraph, say.One("help"), say.One("help numbers"), people));
    }

    private static CompanionReply Talk(CompanionSession session, Wording text)
    {
        var say = session.Sentences;
        string?[] parts =
        [
            session.Prefs.Warmth >= Half ? say.One("opening") : null,
            Topic.In(text).FirstOrDefault() is { } topic ? say.One(topic.Name) : $"{say.One("echo", text.Excerpt(QuoteLength))} {say.One("question")}",
            session.Prefs.Encouragement >= Half ? say.One("ending") : null,
        ];
        return new(string.Join(' ', parts.OfType<string>()));
    }

    /// <summary>Saved one by one, so that the ids rise in the order of the talk.</summary>
    private async Task<CompanionMessage> AddAsync(CompanionSession session, CompanionMessageKind kind, CompanionReply said, DateTime now)
    {
        var message = new CompanionMessage
        {
            AccountId = session.AccountId,
            Session = session,
            Kind = kind,
            Content = said.Text,
            Action = said.Action,
            CreatedAt = now,
        };
        db.CompanionMessages.Add(message);
        session.UpdatedAt = now;
        await db.SaveChangesAsync();
        return message;
    }
}
