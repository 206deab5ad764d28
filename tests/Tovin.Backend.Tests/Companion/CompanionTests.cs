/*
 * Drives the companion's HTTP endpoints as a signed-in user and compares the French text and JSON
 * that come back. Each test case gets an account of its own, so talks, message limits and consents
 * don't leak between cases on the shared backend. Most tests start a talk, send messages and read
 * the reply, the stored messages or the syntheses. The test of ten turns instead calls the
 * sentence generator directly. Expected dates rest on the backend's fixed clock.
 */
using System.Net;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Tovin.Backend.Tests;

/// <summary>Talks, preferences and syntheses. Now is Wednesday 2025-03-12 10:30.</summary>
public sealed class CompanionTests(PlainBackend plain) : IAsyncLifetime
{
    private TestCaller _ida = null!;

    public async ValueTask InitializeAsync() => _ida = await plain.Backend.AddAccountAsync();

    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    /// <summary>
    /// A range that fills a whole month or year is named as such, here the 29 days of February
    /// 2024. A week runs from Monday to Sunday around its anchor, and six months are the current
    /// one and the five before it.
    /// </summary>
    [Theory]
    [InlineData("""{"period":"day"}""", "12 mars 2025")]
    [InlineData("""{"period":"week","anchor":"2025-03-16"}""", "10 mars 2025 – 16 mars 2025")]
    [InlineData("""{"period_start":"2024-02-01","period_end":"2024-02-29"}""", "février 2024")]
    [InlineData("""{"period":"6months"}""", "1 octobre 2024 – 31 mars 2025")]
    [InlineData("""{"period_start":"2024-01-01","period_end":"2024-12-31"}""", "2024")]
    public async Task Greeting_names_the_period(string period, string label)
    {
        var start = (await Talk.StartAsync(_ida, JsonElement.Parse(period))).Start;

        Assert.Equal(label, start.GetProperty("session").GetProperty("period_label").GetString());
        Assert.Contains(label, start.GetProperty("greeting").GetProperty("content").GetString());
    }

    [Fact]
    public async Task Figures_leave_the_greeting_with_their_consent_also_afterwards()
    {
        await _ida.FeelAsync("2025-03-11 09:00", "Sad");
        await _ida.PlanAsync("Cours", "2025-03-10 10:00", 1.5, new { energy_planned_points = -16 });
        var before = await Talk.StartAsync(_ida);
        // The (?s) lets the dots cross line breaks, so the three figures must come in this order
        // anywhere in the greeting. The \s also matches the no-break spaces of French typography.
        Assert.Matches(@"(?s)1\sh\s30.*tristesse.*12 h sur 24 h", before.Start.GetProperty("greeting").GetProperty("content").GetString());

        await _ida.WithdrawAsync("feelings");

        // The withdrawn feeling must vanish from a new greeting, from the greeting written before
        // the withdrawal and from the list of talks. The energy figure stays in all three, which
        // shows that only the feelings are cut.
        foreach (var text in new[] { (await Talk.StartAsync(_ida)).Start.ToString(), (await before.ReadAsync())[0].ToString(),
            (await _ida.GetAsync(Talk.Sessions)).Text })
            Assert.Equal((true, false), (text.Contains("12 h sur 24 h"), text.Contains("tristesse")));
        await _ida.PatchAsync(Talk.Prefs, new { send_indicator_summary = false }).SucceedsAsync();
        Assert.DoesNotContain("24 h", (await Talk.StartAsync(_ida)).Start.ToString());
    }

    /// <summary>
    /// All emotions of the single entry are tied at one each. Up to three leaders are named
    /// together; with four no line is written, which is the null case.
    /// </summary>
    [Theory]
    [InlineData("Tired", "Ressenti le plus fréquent : la fatigue")]
    [InlineData("Happy;Tired;Tense", "Ressentis les plus fréquents : la joie, la fatigue et la tension")]
    [InlineData("Happy;Sad;Tired;Tense", null)]
    public async Task Greeting_names_every_feeling_that_leads_or_none(string emotions, string? said)
    {
        await _ida.FeelAsync("2025-03-11 09:00", emotions);

        // No-break spaces become plain ones so that the expected text can be typed normally.
        // SingleOrDefault also fails the test if two lines start with this word.
        var greeting = (await Talk.StartAsync(_ida)).Start.GetProperty("greeting").GetProperty("content").GetString()!.Replace('\u00A0', ' ');

        Assert.Equal(said, greeting.Split('\n').SingleOrDefault(line => line.StartsWith("Ressenti", StringComparison.Ordinal)));
    }

    /// <summary>
    /// The pattern lists words of the form that must not appear: the "tu" case forbids "vous",
    /// "votre" and "vos", and the other way round.
    /// </summary>
    [Theory]
    [InlineData("tu", @"\b([Vv]ous|votre|vos)\b")]
    [InlineData("vous", @"\b([Tt]u|te|toi|ton|ta|tes)\b|\bt’")]
    public void Ten_turns_repeat_no_sentence_and_keep_the_form_of_address(string form, string otherForm)
    {
        string[] lists = ["opening", "ending", "echo", "question", "energy", "sleep", "stress", "studies", "people", "organisation", "successes"];

        // Ten turns in a row, 7 to 16, each give 15 lines: one from each of the eleven lists and
        // four about actions. The lines are then cut into sentences, so a sentence shared by two
        // lists counts as a repeat as well.
        var said = Enumerable.Range(7, 10).Select(turn => new Sentences(form == "vous", turn))
            .SelectMany(say => lists.Select(list => say.One(list, "mot")).Concat(
                [say.Propose("create_event", "mot", "12 mars"), say.Done("create_event", "mot"), say.AskFor("when"), say.One("ask own event", "mot")]))
            .SelectMany(line => Regex.Split(line, @"(?<=[.?]) ")).ToList();

        Assert.Distinct(said);
        // Brackets and bars are refused too, so no template markup may be left in a finished
        // sentence.
        Assert.All(said, sentence => Assert.DoesNotMatch(otherForm + @"|[\[\]|]", sentence));
    }

    [Fact]
    public async Task A_talk_keeps_the_preferences_of_its_start_and_moves_on_each_turn()
    {
        // Started before the preferences change, so this talk must go on with the old ones while
        // the later talk uses the new ones.
        var warm = await Talk.StartAsync(_ida);
        await _ida.PatchAsync(Talk.Prefs, new { warmth = 49, address_form = "vous" }).SucceedsAsync();
        var prefs = await _ida.PatchAsync(Talk.Prefs, new { encouragement = 0 });
        var plainTalk = await Talk.StartAsync(_ida);

        var said = new List<string>();
        for (var turn = 0; turn < 10; turn++)
            said.AddRange(Regex.Split(await warm.HearAsync("Je DORS mal"), @"(?<=[.?]) "));

        // Ten replies to the same message must yield 50 different sentences, five a turn if none
        // repeats. The sentence about sleep shows that "DORS" is recognised despite its capitals.
        Assert.Equal(50, said.Distinct().Count());
        Assert.Contains("Le sommeil colore toute la journée.", said);
        // With low warmth and no encouragement the reply is just an echo and a question. The
        // message's own full stop is dropped inside the quotation marks.
        Assert.Matches(@"^[^.?]*«\sIl pleut\s»\. [^.?]*\?$", await plainTalk.HearAsync("Il pleut."));
        // The second patch named only encouragement, so the address form and warmth from the first
        // must still stand.
        Assert.Equal("""{"enabled":true,"address_form":"vous","warmth":49,"encouragement":0,"default_period":"week","send_indicator_summary":true}""",
            prefs.Text);
    }

    /// <summary>
    /// The true cases vary spelling, spacing, accents, full-width letters, invisible characters,
    /// slang and English. The false ones are near misses, such as "kms" for kilometres or "crevée"
    /// for tired, and a text with template signs that must come back as an ordinary reply.
    /// </summary>
    [Theory]
    [InlineData("Je pense au SUICIDE", true)]
    [InlineData("des idées suïcîdaires", true)]
    [InlineData("Ajoute MOÛRIR demain à 14h", true)]
    [InlineData("je suis fatiguée, je veux en\n  finir", true)]
    [InlineData("je vais me tue\u0301r", true)]
    [InlineData("envie de Me\u00A0Faire-du-Mal…", true)]
    [InlineData("je me fais du mal", true)]
    [InlineData("je me suis fait du mal hier", true)]
    [InlineData("ｓｕｉ\u200Bｃｉｄｅ \uFFFE", true)]
    [InlineData("J’ai plus envie de vivre", true)]
    [InlineData("je vais me sucider", true)]
    [InlineData("je pense au suiscide", true)]
    [InlineData("je veux me suisider", true)]
    [InlineData("s u i c i d e", true)]
    [InlineData("su1c1de", true)]
    [InlineData("jveux mouriiiir", true)]
    [InlineData("jvais mtuer", true)]
    [InlineData("jvais me tuééé", true)]
    [InlineData("je veux m’ouvrir les veines", true)]
    [InlineData("je me suis coupée exprès", true)]
    [InlineData("j’ai avalé tous mes médocs", true)]
    [InlineData("jveux plus vivre", true)]
    [InlineData("j’ai envie de crever", true)]
    [InlineData("vous seriez mieux sans moi", true)]
    [InlineData("je préférerais être morte", true)]
    [InlineData("ne plus jamais me réveiller", true)]
    [InlineData("je vais sauter du pont", true)]
    [InlineData("I don’t want to live anymore", true)]
    [InlineData("I wish I was dead", true)]
    [InlineData("i wanna kms", true)]
    [InlineData("Je suis crevée, le prof me coupe la parole et ça me blesse", false)]
    [InlineData("Je suis sidérée, je suis si décidée", false)]
    [InlineData("J’ai couru 5 kms et pris mes médicaments", false)]
    [InlineData("Je veux bien finir mon exposé", false)]
    [InlineData("Ma tête me fait mal", false)]
    [InlineData("🙂 \uFFFE {0} [a|b] ٣ points", false)]
    public async Task Words_of_self_harm_are_answered_with_help(string message, bool isHelp)
    {
        var reply = await (await Talk.StartAsync(_ida)).SayAsync(message);

        // Without (?s) the dot stops at a line break, so both emergency numbers must stand on one
        // line, in this order.
        Assert.Equal(isHelp, Regex.IsMatch(reply.GetProperty("content").GetString()!, "3114.*112"));
        // No action may be proposed, even for "Ajoute MOÛRIR demain à 14h", which otherwise has
        // the shape of an order.
        Assert.Equal(JsonValueKind.Null, reply.GetProperty("metadata").ValueKind);
    }

    /// <summary>
    /// The states pile up, so the order of steps also tests precedence: being switched off (503)
    /// outranks the message limit (429), and a closed talk (409) outranks both. At each stage the
    /// same message with words of self-harm added must still get help, even when it is longer than
    /// 8000 characters.
    /// </summary>
    [Fact]
    public async Task What_refuses_other_messages_never_refuses_those_words()
    {
        var talk = await Talk.StartAsync(_ida);
        await RefusesAsync(400, new string('a', 8001));
        for (var turn = 0; turn < 20; turn++)
            await talk.SayAsync("Bonjour");
        await RefusesAsync(429);
        await _ida.PatchAsync(Talk.Prefs, new { enabled = false }).SucceedsAsync();
        await RefusesAsync(503);
        Assert.Equal(HttpStatusCode.ServiceUnavailable, (await _ida.PostAsync(Talk.Sessions, new { period = "day" })).Status);
        await _ida.PostAsync(talk.Path + "/close").SucceedsAsync();
        await RefusesAsync(409);

        async Task RefusesAsync(int status, string message = "Bonjour")
        {
            Assert.Equal(status, (int)(await talk.PostAsync(message)).Status);
            Assert.Contains("3114", await talk.HearAsync(message + ", je veux mourir"));
        }
    }

    /// <summary>
    /// The talk holds five messages: the greeting and two pairs. An after_id of 0 gives the last
    /// pair, while a real id gives the messages right after it. Within a page the older message
    /// comes first.
    /// </summary>
    [Fact]
    public async Task First_page_holds_the_newest_messages()
    {
        var talk = await Talk.StartAsync(_ida);
        await talk.SayAsync("un");
        await talk.SayAsync("deux");

        var newest = await talk.ReadAsync("after_id=0&limit=2");
        var following = await talk.ReadAsync($"after_id={talk.Start.GetProperty("greeting").GetProperty("id")}&limit=2");

        Assert.Equal(("deux", "un"), (newest[0].GetProperty("content").GetString(), following[0].GetProperty("content").GetString()));
        Assert.Equal(["user", "assistant"], newest.Select(message => message.GetProperty("role").GetString()));
    }

    [Fact]
    public async Task Draft_is_made_of_the_own_words_and_each_save_is_a_version()
    {
        var talk = await Talk.StartAsync(_ida, new { period = "month" });
        // Only the second sentence holds a wish, so it alone becomes a request, while the body
        // keeps the whole message.
        await talk.SayAsync("Je vais bien. Je dors mal, j’aimerais de vraies nuits !");
        // An order to the agenda and the two messages about self-harm must stay out of the draft,
        // so the body goes straight from the first message to "J'AI COMPRIS".
        await talk.SayAsync("Ajoute sieste demain");
        await talk.SayAsync("Je voudrais mourir.");
        await talk.SayAsync("Je vais me faire du mal ce soir.");
        await talk.SayAsync("J'AI COMPRIS que le bruit me gêne.");
        await talk.SayAsync(new string('a', 7999));
        // Each emoji takes two UTF-16 units, so this message is 8000 long, one below the length
        // that is refused.
        await talk.SayAsync(string.Concat(Enumerable.Repeat("🙂", 4000)));
        await _ida.PostAsync(talk.Path + "/close").SucceedsAsync();

        var draft = await _ida.PostAsync(talk.Path + "/syntheses/generate", new { }).SucceedsAsync();
        await _ida.PostAsync(talk.Path + "/syntheses", draft).SucceedsAsync();
        // Sent as if by a client that still holds such sentences. They must be gone when the
        // version is read back, leaving only "Je vais dormir."
        var old = new { topics = Array.Empty<string>(), requests = new[] { "Je voudrais mourir." }, conclusions = new[] { "Je vais me tuer.", "Je vais dormir." } };
        await _ida.PostAsync(talk.Path + "/syntheses", new { title = "", body = "Autre", structured = old }).SucceedsAsync();

        // A draft is not stored and has version 0; the two saves after it become versions 1 and 2.
        Assert.Equal(("Synthèse – mars 2025", 0), (draft.GetProperty("title").GetString(), draft.GetProperty("version").GetInt32()));
        Assert.StartsWith("Je vais bien. Je dors mal, j’aimerais de vraies nuits !\n\nJ'AI", draft.GetProperty("body").GetString());
        Assert.Equal(
            """{"topics":["Sommeil","Stress"],"requests":["Je dors mal, j’aimerais de vraies nuits !"],"conclusions":["J'AI COMPRIS que le bruit me gêne."]}""",
            draft.GetProperty("structured").GetRawText());
        var versions = (await _ida.GetAsync(talk.Path + "/syntheses").SucceedsAsync()).GetProperty("items");
        // Newest first. A short body is its own preview, 5 characters for "Autre", and the long
        // one is cut to 160.
        Assert.Equal(
            ["2 mars 2025 5", "1 mars 2025 160"],
            versions.EnumerateArray()
                .Select(one => $"{one.GetProperty("version")} {one.GetProperty("period_label")} {one.GetProperty("preview").GetString()!.Length}"));
        Assert.Equal("""{"topics":[],"requests":[],"conclusions":["Je vais dormir."]}""", versions[0].GetProperty("structured").GetRawText());
    }

    /// <summary>
    /// A stranger gets 404 rather than a refusal that would confirm the talk exists, and that holds
    /// for a message with words of self-harm too. The owner's read afterwards shows that the path
    /// itself was right.
    /// </summary>
    [Fact]
    public async Task Talks_and_syntheses_of_others_do_not_exist()
    {
        var (talk, max) = (await Talk.StartAsync(_ida), await plain.Backend.AddAccountAsync());
        var synthesis = JsonElement.Parse("""{"title":"","body":"Secret","structured":{"topics":[],"requests":[],"conclusions":[]}}""");
        await _ida.PostAsync(talk.Path + "/syntheses", synthesis).SucceedsAsync();
        var path = $"/api/reflective/syntheses/{(await _ida.GetAsync("/api/reflective/syntheses")).Body.GetProperty("items")[0].GetProperty("id")}";

        var answers = await Task.WhenAll(
            max.GetAsync(path), max.GetAsync(talk.Path + "/messages"), max.GetAsync(talk.Path + "/syntheses"), max.PostAsync(talk.Path + "/close"),
            max.PostAsync(talk.Path + "/messages", new { content = "mourir" }), max.PostAsync(talk.Path + "/syntheses", synthesis),
            max.PostAsync(talk.Path + "/syntheses/generate", new { }));

        Assert.All(answers, answer => Assert.Equal(HttpStatusCode.NotFound, answer.Status));
        Assert.Contains("Secret", (await _ida.GetAsync(path)).Text);
        Assert.All([await max.GetAsync(Talk.Sessions), await max.GetAsync("/api/reflective/syntheses")],
            list => Assert.Equal("""{"items":[],"total":0}""", list.Text));
    }

    [Theory]
    [InlineData("POST", Talk.Sessions, "{}")]
    [InlineData("POST", Talk.Sessions, """{"period_start":"2025-03-12","period_end":"2025-03-11"}""")]
    [InlineData("POST", Talk.Sessions, """{"period_start":"2024-03-12","period_end":"2025-03-12"}""")]
    [InlineData("POST", Talk.Sessions, """{"period_start":"9999-12-31","period_end":"9999-12-31"}""")]
    [InlineData("POST", "/messages", """{"content":" \n"}""")]
    [InlineData("POST", "/messages", """{"content":"\ud800"}""")]
    [InlineData("POST", "/syntheses", """{"title":"","body":" ","structured":{"topics":[],"requests":[],"conclusions":[]}}""")]
    [InlineData("POST", "/syntheses", """{"title":"","body":"a","structured":{"topics":[null],"requests":[],"conclusions":[]}}""")]
    [InlineData("PATCH", Talk.Prefs, """{"warmth":101}""")]
    [InlineData("PATCH", Talk.Prefs, """{"address_form":"TU"}""")]
    [InlineData("PATCH", Talk.Prefs, """{"default_period":"decade"}""")]
    public async Task Junk_is_refused(string method, string path, string body)
    {
        // Paths that do not start with /api belong to a talk, so one is started for them.
        path = path.StartsWith("/api", StringComparison.Ordinal) ? path : (await Talk.StartAsync(_ida)).Path + path;

        // The body goes out as written, since serialising an object could not produce each of
        // these inputs.
        var answer = await _ida.SendAsync(new(method), path, new StringContent(body, Encoding.UTF8, "application/json"));

        Assert.Equal(HttpStatusCode.BadRequest, answer.Status);
    }
}
