/*
 * Checks emergency contacts, who are either linked users with ids such as rel_5 or people invited
 * by letter with ids such as ext_1, and the alerts sent to them. Letters and text messages end up
 * in the backend's outbox folder, where the tests read links, codes and texts. The helpers at the
 * end send as the account in _ida, but read letters from _backend. Two tests start a backend of
 * their own and put its account into _ida, so there they can use the sending helper but not those
 * that read letters.
 */
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.Logging.Abstractions;

namespace Tovin.Backend.Tests;

/// <summary>Emergency contacts and the alerts that reach them.</summary>
public sealed class AlertTests : IAsyncLifetime
{
    private TestBackend _backend = null!;
    private TestCaller _ida = null!;

    public async ValueTask InitializeAsync()
    {
        // The sign-ins must outlast the hours and the seven days by which tests move the clock.
        _backend = await TestBackend.StartAsync(settings => settings with { AccessTokenSeconds = 100 * 86400 });
        _ida = await _backend.AddAccountAsync();
    }

    public ValueTask DisposeAsync() => _backend.DisposeAsync();

    [Fact]
    public async Task Alert_counts_only_those_it_reached_and_goes_out_once()
    {
        var (max, zoe, eve) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        // Eve asked Ida to be her referent, which does not make Eve a referent of Ida. With no
        // usable recipient at all the alert is refused.
        var eves = $"rel_{await eve.LinkAsync(_ida, "referent")}"; // the other way round
        Assert.Equal(409, await SendAsync(eves).StatusAsync());
        var (maxs, zoes) = ($"rel_{await _ida.LinkAsync(max, "referent")}", $"rel_{await _ida.LinkAsync(zoe, "referent")}");
        var link = await InviteAsync();
        // The phone number comes first, because entering it sends the code that the next step
        // needs.
        await FillAsync(link, "phone", "06 39 98 01 47");
        await FillAsync(link, "code", LastCode());
        // Zoé is removed after she was chosen for this type of alert, so that the choice has to
        // shrink too.
        await _ida.PutAsync("/api/me/alert-recipients/crisis", new { recipient_ids = new[] { maxs, zoes } }).OkAsync();
        await _ida.DeleteAsync($"/api/me/referents/{zoes}").OkAsync();
        using var channel = await TestSocket.ForPushesAsync(_backend, await TestSocket.RegisterAsync(max));

        // Four equal alerts at once stand for an impatient sender. The list names Max twice, Zoé
        // who was removed, Eve from the wrong side, and the invited contact.
        var answers = await People.AtOnceAsync(() => SendAsync(maxs, maxs, zoes, eves, "ext_1").OkAsync());

        // One person reached: Max counts once though named twice, and the text message to Mamie is
        // not counted as delivered.
        Assert.All(answers, answer => Assert.Equal(1, answer.Number("delivered_count")));
        Assert.Equal([zoes, eves], answers[0].GetProperty("missing_ids").EnumerateArray().Select(id => id.GetString()));
        Assert.Equal("Alerte : je suis en crise", (await channel.PushAsync()).Word("title"));
        // One file for four requests shows that they were treated as one alert. The number typed
        // with a leading 0 is kept in its international form.
        Assert.Contains("+33639980147", Assert.Single(Directory.GetFiles(Path.Combine(_backend.Folder, "outbox"), "*alerte*").Select(File.ReadAllText)));
        var recipients = Assert.Single(await _ida.ItemsAsync("/api/me/alerts")).GetProperty("recipients").EnumerateArray();
        Assert.Equal([("app", true), ("sms", false)], recipients.Select(to => (to.Word("channel"), to.GetProperty("delivered").GetBoolean())).Order());
        // Zoé has the request and the removal, newest first, but no alert.
        Assert.Equal(["referent_removed", "relationship_request"], (await zoe.ItemsAsync("/api/notifications")).Select(row => row.Word("kind")));
        Assert.Empty(await eve.ItemsAsync("/api/notifications"));
        Assert.Equal($"[\"{maxs}\"]", Assert.Single(await _ida.ItemsAsync("/api/me/alert-recipients")).GetProperty("recipient_ids").GetRawText());
        // The link can be ended here from Ida's side alone; for Max it is no referent of his.
        Assert.Equal(404, await max.DeleteAsync($"/api/me/referents/{maxs}").StatusAsync());
        var nobody = await SendAsync("ext_1").OkAsync();
        Assert.Equal((0, """["Mamie"]"""), (nobody.Number("delivered_count"), nobody.GetProperty("unreached").GetRawText()));

        // The four at once used up one alert and the one to Mamie a second, so three more make
        // five and the sixth is refused. The five seconds between them keep them from being taken
        // for repeats.
        foreach (var status in new[] { 200, 200, 200, 429 })
        {
            _backend.Time.Advance(TimeSpan.FromSeconds(5));
            Assert.Equal(status, await SendAsync(maxs).StatusAsync());
        }

        _backend.Time.Advance(TimeSpan.FromHours(1));
        await max.PostAsync("/auth/logout", new { refresh_token = max.RefreshToken }).OkAsync();
        // Max is still a referent, so the alert is accepted, but after his logout no device is
        // left to reach.
        Assert.Equal(0, (await SendAsync(maxs).OkAsync()).Number("delivered_count"));
        Assert.All(await _ida.ItemsAsync("/api/me/referents"), referent => Assert.False(referent.GetProperty("reachable").GetBoolean()));
        await _ida.DeleteAsync("/api/me/referents/ext_1").OkAsync();
        Assert.Contains("ne vous enverra plus d’alertes", _backend.LastLetter());
        // Mamie is told that she is no longer a contact, and her id is then as unusable as that of
        // a stranger.
        Assert.Equal(409, await SendAsync("ext_1").StatusAsync());
    }

    /// <summary>
    /// The farewell letter may go out only after the change is stored. A trigger makes the database
    /// refuse the change, and the outbox must then hold no such letter.
    /// </summary>
    [Fact]
    public async Task Nobody_is_told_of_an_end_that_did_not_last()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { Log = NullLoggerProvider.Instance });
        _ida = await backend.AddAccountAsync();
        // Posted directly, since InviteAsync would look for the link in the other backend's
        // letters.
        await _ida.PostAsync("/api/me/referent-invites", new { name = "Mamie", email = "jeanne@example.org" }).OkAsync();
        // Accepts without the code. This has to happen before the trigger exists, which would stop
        // this update as well.
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"UPDATE ReferentInvites SET Status = 'accepted'"));
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"CREATE TRIGGER Cut BEFORE UPDATE ON ReferentInvites BEGIN SELECT RAISE(ABORT, 'cut'); END"));

        Assert.Equal(500, await _ida.DeleteAsync("/api/me/referents/ext_1").StatusAsync());

        Assert.Empty(Directory.GetFiles(Path.Combine(backend.Folder, "outbox"), "*fin-contact*"));
    }

    /// <summary>
    /// Six failures are one more than the five alerts that are allowed. The seventh try succeeds
    /// without moving the clock, so failed ones were not counted.
    /// </summary>
    [Fact]
    public async Task Alerts_that_could_not_be_sent_use_up_none()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { Log = NullLoggerProvider.Instance });
        _ida = await backend.AddAccountAsync();
        var max = $"rel_{await _ida.LinkAsync(await backend.AddAccountAsync(), "referent")}";
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"CREATE TRIGGER Cut BEFORE INSERT ON Alerts BEGIN SELECT RAISE(ABORT, 'cut'); END"));
        for (var tries = 0; tries < 6; tries++)
            Assert.Equal(500, await SendAsync(max).StatusAsync());
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"DROP TRIGGER Cut"));

        Assert.Equal(200, await SendAsync(max).StatusAsync());
    }

    [Fact]
    public async Task Invitation_needs_the_code_within_five_tries_and_seven_days()
    {
        // The markup in the name shows whether the public page encodes it.
        await _ida.PostAsync("/api/profile", new { firstname = "<b>Ida" }).OkAsync();
        // Four equal invitations at once leave a single one, as the list further down confirms, so
        // the first link will do.
        var link = (await People.AtOnceAsync(InviteAsync))[0];
        Assert.Contains("&lt;b&gt;Ida", (await _backend.Anybody.GetAsync(link)).Text);
        Assert.Equal((400, 400), (await FillAsync(link, "code", ""), await FillAsync(link, "phone", "01 99 00 12 34")));
        // JSON in place of a form has to be refused as the caller's mistake, whichever of these
        // codes it gets, and not end in a server error.
        Assert.InRange(await _backend.Anybody.PostAsync(link, new { phone = 1 }).StatusAsync(), 400, 415);
        Assert.Equal(200, await FillAsync(link, "phone", "+33639980147"));
        for (var tries = 0; tries < 5; tries++)
            Assert.Equal(400, await FillAsync(link, "code", "faux"));
        // The right code comes as the sixth try and is refused, because the five wrong ones have
        // used it up.
        Assert.Equal(400, await FillAsync(link, "code", LastCode()));

        _backend.Time.Advance(TimeSpan.FromDays(7));

        Assert.Equal(404, await FillAsync(link, "phone", "+33639980147"));
        var invite = Assert.Single(await _ida.ItemsAsync("/api/me/referent-invites"));
        Assert.Equal(("expired", "j***@example.org"), (invite.Word("status"), invite.Word("email_masked")));
        Assert.Empty(await _ida.ItemsAsync("/api/me/referents"));
        // The expired invitation does not stand in the way of a new one to the same address.
        Assert.Equal(200, await _backend.Anybody.GetAsync(await InviteAsync()).StatusAsync());
    }

    [Fact]
    public async Task Address_of_a_user_makes_a_request_and_the_own_one_is_refused()
    {
        var max = await _backend.AddAccountAsync();

        // The address belongs to an account, so a request inside the program takes the place of a
        // letter. Asking again after the acceptance reports the link that exists.
        var answer = await InviteUserAsync(max).OkAsync();

        Assert.Equal(("internal_request", "pending"), (answer.Word("mode"), answer.Word("status")));
        await max.PostAsync($"/api/relationships/{answer.Number("relationship_id")}/accept").OkAsync();
        Assert.Equal("accepted", (await InviteUserAsync(max).OkAsync()).Word("status"));
        Assert.Equal("self_invite", (await InviteUserAsync(_ida)).Error);

        // Capitals show that addresses are compared without regard to case.
        Task<TestAnswer> InviteUserAsync(TestCaller user) =>
            _ida.PostAsync("/api/me/referent-invites", new { name = "Max", email = user.SignIn.GetProperty("user").Word("email")!.ToUpperInvariant() });
    }

    [Fact]
    public async Task Own_types_are_ten_at_most_and_only_they_can_be_deleted()
    {
        // Each label is sent four times at once and must still give one type, or the limit of ten
        // would be reached too early and these calls would fail.
        for (var number = 0; number < 10; number++)
            await People.AtOnceAsync(() => _ida.PostAsync("/api/me/alert-types", new { label = $"Bruit {number}" }).OkAsync());
        var types = await _ida.ItemsAsync("/api/me/alert-types");

        Assert.Equal(409, await _ida.PostAsync("/api/me/alert-types", new { label = "Foule" }).StatusAsync());
        // The first four types are built in, so index 0 cannot be deleted and index 4 is the first
        // of Ida's own. For another account that one does not exist.
        Assert.Equal(403, await _ida.DeleteAsync($"/api/me/alert-types/{types[0].Number()}").StatusAsync());
        Assert.Equal(404, await (await _backend.AddAccountAsync()).DeleteAsync($"/api/me/alert-types/{types[4].Number()}").StatusAsync());
        await _ida.DeleteAsync($"/api/me/alert-types/{types[4].Number()}").OkAsync();
        // 4 built in and 10 own, less the deleted one, make 13.
        Assert.Equal(13, (await _ida.ItemsAsync("/api/me/alert-types")).Count);
    }

    private Task<TestAnswer> SendAsync(params string[] ids) => _ida.PostAsync("/api/alerts", new { type = "crisis", recipient_ids = ids });

    private async Task<string> InviteAsync()
    {
        await _ida.PostAsync("/api/me/referent-invites", new { name = "Mamie", email = "jeanne@example.org" }).OkAsync();
        return _backend.LastLink();
    }

    private Task<int> FillAsync(string link, string field, string value) =>
        _backend.Anybody.PostAsync(link, new FormUrlEncodedContent([new(field, value)])).StatusAsync();

    /// <summary>
    /// Takes the six characters after the marker in the newest letter, so it must be called before
    /// another letter is sent. Without the marker it throws.
    /// </summary>
    private string LastCode() => _backend.LastLetter().Split("Tovin : ")[1][..6];
}
