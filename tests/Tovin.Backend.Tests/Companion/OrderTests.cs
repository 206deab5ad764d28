/*
 * Sends French messages to the companion and checks which change to the agenda it proposes, and
 * that nothing changes until the proposal is confirmed. Before each test case a new account gets a
 * weekly swim, a past chemistry course and a coming economics course, then a talk. Tests say
 * something, describe the proposal found in the reply's metadata, settle it and compare the agenda
 * as one line of text. Two tests use sample data instead: one only reads the shared backend, the
 * other starts its own because it writes.
 */
using System.Globalization;
using System.Net;
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>What the companion does to the agenda. Now is Wednesday 2025-03-12 10:30.</summary>
public sealed class OrderTests(PlainBackend plain, SampleBackend samples) : IAsyncLifetime
{
    /// <summary>
    /// The agenda from 10 to 17 March as DescribeAgendaAsync prints it after setup: title, day and
    /// local hour, then energy if there is any.
    /// </summary>
    private const string Untouched = "Piscine 10 17:00, Cours de chimie 11 09:00, Cours d’économie 13 14:00, Piscine 17 17:00";

    private Talk _talk = null!;
    private int _economics;

    public async ValueTask InitializeAsync()
    {
        var ida = await plain.Backend.AddAccountAsync();
        // The swim repeats each Monday, so it has one date before the fixed now and one after it;
        // the talk comes last.
        await ida.PlanAsync("Piscine", "2025-03-10 17:00", 1.5, recurrence: new { frequency = "WEEKLY" });
        await ida.PlanAsync("Cours de chimie", "2025-03-11 09:00", 2);
        _economics = await ida.PlanAsync("Cours d’économie", "2025-03-13 14:00", 2);
        _talk = await Talk.StartAsync(ida);
    }

    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    /// <summary>
    /// Now is 09:30 UTC. In Tahiti (UTC-10) it is still 23:30 on 11 March, so tomorrow is the 12th,
    /// and 14:00 there is midnight UTC. In Réunion (UTC+4) the economics course begins at 17:00 and
    /// keeps that hour when it moves to Friday. A name that is no time zone falls back to UTC+1,
    /// where 14:00 is 13:00 UTC.
    /// </summary>
    [Theory]
    [InlineData("America/Montreal", "Ajoute yoga demain à 14h", "13 mars à 14", "2025-03-13T18:00")]
    [InlineData("Pacific/Tahiti", "Ajoute yoga demain à 14h", "12 mars à 14", "2025-03-13T00:00")]
    [InlineData("Indian/Reunion", "Décale le cours d'économie à vendredi", "14 mars à 17", "2025-03-14T13:00")]
    [InlineData("../../etc/passwd", "Ajoute yoga demain à 14h", "13 mars à 14", "2025-03-13T13:00")]
    public async Task Hours_are_those_of_the_users_clock(string timezone, string content, string said, string startUtc)
    {
        var reply = (await _talk.User.PostAsync(_talk.Path + "/messages", new { content, timezone }).SucceedsAsync()).GetProperty("assistant_message");

        Assert.Contains(said, reply.GetProperty("content").GetString());
        var start = reply.GetProperty("metadata").GetProperty("pending_action").GetProperty("params").GetProperty("start_iso").GetDateTimeOffset();
        // The s format gives a sortable time without offset, so the start of the text is enough to
        // compare day and hour.
        Assert.StartsWith(startUtc, $"{start.UtcDateTime:s}");
    }

    /// <summary>
    /// An hour already past moves on: Wednesday at 8:15 means the 19th, and 1 February means 2026,
    /// where the date outweighs the weekday named with it. "Soir" turns 8 into 20:00, and a new
    /// event lasts an hour unless told otherwise. A moved event keeps its length and, if no hour is
    /// given, its hour; when that does not fit, as 17:00 with "matin", the companion asks. Deleting
    /// "le cours" takes the coming one, while spent energy goes to the past one.
    /// </summary>
    [Theory]
    [InlineData("Ajoute une pause café demain à 14h30", "create_event Pause café 2025-03-13 14:30-15:30")]
    [InlineData("CRÉE Réunion à l’école le 12/03 à 11h", "create_event Réunion à l’école 2025-03-12 11:00-12:00")]
    [InlineData("Ajoute cinéma samedi soir à 8h", "create_event Cinéma 2025-03-15 20:00-21:00")]
    [InlineData("Ajoute cinéma samedi en soirée à 20h", "create_event Cinéma 2025-03-15 20:00-21:00")]
    [InlineData("Ajoute cinéma dans la soirée, à 20h", "create_event Cinéma 2025-03-12 20:00-21:00")]
    [InlineData("Ajoute cinéma samedi en fin de journée à 18h", "create_event Cinéma 2025-03-15 18:00-19:00")]
    [InlineData("Ajoute cinéma samedi fin d’après-midi à 5h", "create_event Cinéma 2025-03-15 17:00-18:00")]
    [InlineData("Ajoute lecture ce soir à 21h30", "create_event Lecture 2025-03-12 21:30-22:30")]
    [InlineData("Ajoute demain soirée chez Inès à 19h", "create_event Soirée chez Inès 2025-03-13 19:00-20:00")]
    [InlineData("Bonjour. Mercredi à 8:15, planifie dentiste, s’il te plaît !", "create_event Dentiste 2025-03-19 08:15-09:15")]
    [InlineData("prevois yoga a 9h", "create_event Yoga 2025-03-13 09:00-10:00")]
    [InlineData("Pouvez-vous prévoir lecture aujourd’hui de 14h à 16h ?", "create_event Lecture 2025-03-12 14:00-16:00")]
    [InlineData("Ajoutez révision de 2h après-demain à 11 h dans mon agenda", "create_event Révision 2025-03-14 11:00-12:00")]
    [InlineData("ajoute fête à 20h samedi 1er février", "create_event Fête 2026-02-01 20:00-21:00")]
    [InlineData("Ajoute Dr. Martin demain à 6h du soir", "create_event Dr. Martin 2025-03-13 18:00-19:00")]
    [InlineData("ajoute déjeuner à midi", "create_event Déjeuner 2025-03-12 12:00-13:00")]
    [InlineData("Déplace la piscine à samedi soir", "update_event Piscine 2025-03-15 17:00-18:30")]
    [InlineData("Déplace la piscine de lundi soir à samedi 10h", "update_event Piscine 2025-03-15 10:00-11:30")]
    [InlineData("Déplace la piscine à samedi 10h", "update_event Piscine 2025-03-15 10:00-11:30")]
    [InlineData("décale le cours d'economie à 16h", "update_event Cours d’économie 2025-03-13 16:00-18:00")]
    [InlineData("Reporte le cours de mardi à vendredi", "update_event Cours de chimie 2025-03-14 09:00-11:00")]
    [InlineData("Annule le cours", "delete_event Cours d’économie")]
    [InlineData("enlève le cours de chimie", "delete_event Cours de chimie")]
    [InlineData("Le cours m'a coûté 3 points", "log_energy Cours de chimie -3")]
    [InlineData("J’ai récupéré 50 points d’énergie à la piscine le 10 mars", "log_energy Piscine 8")]
    [InlineData("Ajoute dentiste", "a question")]
    [InlineData("Ajoute cinéma samedi soir", "a question")]
    [InlineData("Ajoute cinéma demain dans la soirée", "a question")]
    [InlineData("Ajoute dentiste demain", "a question")]
    [InlineData("Déplace la piscine à samedi matin", "a question")]
    [InlineData("Ajoute demain à 14h", "a question")]
    [InlineData("Ajoute dentiste le 31/02", "a question")]
    [InlineData("Ajoute dentiste demain à 25h", "a question")]
    [InlineData("Décale la piscine de 2h", "a question")]
    [InlineData("Supprime le concert de demain", "a question")]
    [InlineData("Le concert m'a pris 3 points", "a question")]
    [InlineData("Ne supprime pas la piscine", "talk")]
    [InlineData("Le cours de chimie a été annulé", "talk")]
    [InlineData("Je vais planifier mes révisions demain", "talk")]
    [InlineData("J’aimerais créer plus de liens", "talk")]
    [InlineData("Je reporte toujours tout", "talk")]
    [InlineData("Mon énergie est à 3", "talk")]
    public async Task Message_is_read_as(string message, string expected)
    {
        var reply = await _talk.SayAsync(message);

        var draft = await _talk.User.PostAsync(_talk.Path + "/syntheses/generate", new { }).SucceedsAsync();
        // Talk and questions both come without a proposal, so the draft synthesis tells them
        // apart. It repeats what was said as talk but leaves out orders, even those that only led
        // to a question.
        Assert.Equal(expected, Describe(reply) ?? (draft.GetProperty("body").GetString() == message ? "talk" : "a question"));
        // Reading a message must never change the agenda, whatever was proposed.
        Assert.Equal(Untouched, await DescribeAgendaAsync());
    }

    /// <summary>
    /// Moving or deleting acts on the coming swim of the 17th alone, and energy goes to the past
    /// one of the 10th.
    /// </summary>
    [Theory]
    [InlineData("Ajoute yoga vendredi à 8h", "Piscine 10 17:00, Cours de chimie 11 09:00, Cours d’économie 13 14:00, Yoga 14 08:00, Piscine 17 17:00")]
    [InlineData("Déplace la piscine à samedi", "Piscine 10 17:00, Cours de chimie 11 09:00, Cours d’économie 13 14:00, Piscine 15 17:00")]
    [InlineData("Supprime la piscine", "Piscine 10 17:00, Cours de chimie 11 09:00, Cours d’économie 13 14:00")]
    [InlineData("Piscine : 2 points gagnés", "Piscine 10 17:00 2, Cours de chimie 11 09:00, Cours d’économie 13 14:00, Piscine 17 17:00")]
    public async Task Action_is_carried_out_once_however_often_it_is_confirmed(string message, string agenda)
    {
        var proposal = await _talk.SayAsync(message);

        // Four confirmations run at the same time, so a check followed by a separate write could
        // let two through. Exactly one may win. The codes are sorted because any of them can be
        // first.
        var answers = await Task.WhenAll(Enumerable.Range(0, 4).Select(_ => _talk.SettleAsync(proposal, "confirm")));

        Assert.Equal([200, 409, 409, 409], answers.Select(answer => (int)answer.Status).Order());
        Assert.Equal(HttpStatusCode.Conflict, (await _talk.SettleAsync(proposal, "cancel")).Status);
        Assert.Equal(agenda, await DescribeAgendaAsync());
        var messages = await _talk.ReadAsync();
        // The proposal is still second to last, so the four confirmations added just one message.
        // The time is the fixed 10:30 at UTC+1.
        Assert.Equal("2025-03-12T09:30:00Z", Action(messages[^2]).GetProperty("confirmed_at").GetString());
        var (action, title) = (Action(messages[^2]).GetProperty("action").GetString()!, message.Contains("yoga") ? "Yoga" : "Piscine");
        // The wording depends on the turn and the form of address, so the reply may be any of the
        // twenty possible sentences.
        var confirmations = from turn in Enumerable.Range(0, 10) from isFormal in new[] { true, false } select new Sentences(isFormal, turn).Done(action, title);
        Assert.Contains(messages[^1].GetProperty("content").GetString(), confirmations);
    }

    [Fact]
    public async Task Nothing_happens_after_a_cancel_for_a_stranger_or_without_the_event()
    {
        // The economics proposal is made second, so it stays the last message of the talk for the
        // check at the end.
        var (cancelled, late) = (await _talk.SayAsync("Supprime la piscine"), await _talk.SayAsync("Décale l'économie à 16h"));
        var stranger = await Talk.StartAsync(await plain.Backend.AddAccountAsync());
        // The stranger is turned away both ways: with this proposal in a talk of their own, and on
        // this talk's path under their own account.
        Assert.Equal(HttpStatusCode.NotFound, (await stranger.SettleAsync(late, "confirm")).Status);
        Assert.Equal(HttpStatusCode.NotFound, (await (_talk with { User = stranger.User }).SettleAsync(late, "cancel")).Status);
        Assert.Equal("{}", (await _talk.SettleAsync(cancelled, "cancel")).Text);
        Assert.Equal(HttpStatusCode.Conflict, (await _talk.SettleAsync(cancelled, "confirm")).Status);
        // The greeting never carried an action, so there is nothing to confirm and the answer is a
        // conflict.
        Assert.Equal(HttpStatusCode.Conflict, (await _talk.SettleAsync(_talk.Start.GetProperty("greeting"), "confirm")).Status);
        Assert.Equal(Untouched, await DescribeAgendaAsync());

        // With its event gone the proposal can't be carried out. Confirming it is a conflict and
        // also marks it as cancelled.
        await _talk.User.DeleteAsync($"/api/calendar/events/{_economics}").SucceedsAsync();

        Assert.Equal(HttpStatusCode.Conflict, (await _talk.SettleAsync(late, "confirm")).Status);
        Assert.Equal(JsonValueKind.String, Action((await _talk.ReadAsync())[^1]).GetProperty("cancelled_at").ValueKind); // its buttons go
    }

    [Fact]
    public async Task Samples_hold_a_waiting_proposal_and_two_versions_of_a_synthesis()
    {
        var lea = await samples.Backend.SignInAsync("lea");

        // Single fails unless the sample account has exactly one open talk.
        var open = (await lea.GetAsync(Talk.Sessions + "?status=open").SucceedsAsync()).GetProperty("items").EnumerateArray().Single();
        var messages = (await lea.GetAsync($"{Talk.Sessions}/{open.GetProperty("id")}/messages").SucceedsAsync()).GetProperty("items");
        var syntheses = (await lea.GetAsync("/api/reflective/syntheses").SucceedsAsync()).GetProperty("items").EnumerateArray();

        Assert.Equal("create_event Sieste 2025-03-13 13:30-14:30", Describe(messages.EnumerateArray().Last()));
        Assert.Equal(["février 2025 2", "février 2025 1"], syntheses.Select(one => $"{one.GetProperty("period_label")} {one.GetProperty("version")}"));
    }

    [Fact]
    public async Task Events_of_feeds_take_energy_but_do_not_go_and_help_names_the_emergency_contacts()
    {
        // A backend of its own, because the confirmed energy would otherwise stay in the sample
        // data other tests read.
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var talk = await Talk.StartAsync(await backend.SignInAsync("lea"), new { period = "month" });

        // The event comes from a feed, so no deletion is proposed, though its energy can still be
        // logged below.
        Assert.Null(Describe(await talk.SayAsync("Supprime le cours d'anglais")));
        await talk.SettleAsync(await talk.SayAsync("L'anglais m'a coûté 7 points"), "confirm").SucceedsAsync();

        var events = await talk.User.GetAsync("/api/calendar/events?from=2025-03-01&to=2025-03-12").SucceedsAsync();
        // Single also shows that the points went to one event only.
        Assert.Contains("Anglais", events.EnumerateArray().Single(one => one.ToString().Contains("\"energy_points\":-7")).GetProperty("title").GetString());
        var help = await talk.HearAsync("Je veux en finir");
        Assert.All(["Nadia Lambert", "Paul Moreau", "Mamie Jeanne"], name => Assert.Contains(name, help));
    }

    /// <summary>
    /// Works only on a message with a proposal: GetProperty throws when the metadata is null, so
    /// Describe checks that first.
    /// </summary>
    private static JsonElement Action(JsonElement message) => message.GetProperty("metadata").GetProperty("pending_action");

    /// <summary>
    /// Gives the action and title, then the times or points if the action has them, such as
    /// "delete_event Piscine" or "log_energy Piscine 8". Null means the message proposes nothing.
    /// </summary>
    private static string? Describe(JsonElement message)
    {
        if (message.GetProperty("metadata").ValueKind == JsonValueKind.Null)
            return null;
        var values = Action(message).GetProperty("params");
        return $"{Action(message).GetProperty("action")} {values.GetProperty("title")}"
            + (values.TryGetProperty("start_iso", out var start) ? $" {Clock(start, "yyyy-MM-dd HH:mm")}-{Clock(values.GetProperty("end_iso"), "HH:mm")}" : "")
            + (values.TryGetProperty("energy_points", out var points) ? $" {points}" : "");
    }

    /// <summary>
    /// Energy that is not set prints as an empty text, and Trim removes the space left before it.
    /// </summary>
    private async Task<string> DescribeAgendaAsync() => string.Join(", ",
        (await _talk.User.GetAsync("/api/calendar/events?from=2025-03-10&to=2025-03-17").SucceedsAsync()).EnumerateArray().Select(one =>
            $"{one.GetProperty("title")} {Clock(one.GetProperty("start"), "dd HH:mm")} {one.GetProperty("annotation").GetProperty("energy_points")}".Trim()));

    private static string Clock(JsonElement time, string format) => Days.Clock(time.GetDateTime()).ToString(format, CultureInfo.InvariantCulture);
}
