/*
 * Plays two or three people against the relationship routes and checks status codes, lists,
 * notifications and pushes from each one's side. Most tests add fresh accounts to the shared
 * back-end, so exact counts are not disturbed by other tests; the search runs on the sample data
 * instead. `AskAsync` sends a bare request and gives its status, while `LinkAsync` is used where a
 * test needs an accepted link to start from.
 */
namespace Tovin.Backend.Tests;

/// <summary>Finding, asking, filing and blocking people.</summary>
public class RelationshipTests(PlainBackend plain, SampleBackend samples)
{
    private const string Categories = "/api/me/contact-categories";

    private readonly TestBackend _backend = plain.Backend;

    [Fact]
    public async Task Request_is_made_once_answered_by_who_was_asked_and_only_then_shows_the_mood()
    {
        var (ida, max, eve) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        // Set before anyone asks, so the nulls seen later mean that the mood is withheld, not that
        // it is missing.
        await max.PostAsync("/api/profile", new { emotion = "Sad;Tired", can_talk = "WrittenOnly" }).OkAsync();

        // Of the simultaneous requests one creates the link (201) and the others find it there
        // (200). Sorting makes the outcome independent of who wins.
        Assert.Equal([200, 200, 200, 201], (await People.AtOnceAsync(() => AskAsync(ida, max))).Order());
        // Asking back while a request waits makes no second one, as the single incoming entry
        // below confirms. Asking oneself is refused.
        Assert.Equal((200, 400), (await AskAsync(max, ida), await AskAsync(ida, ida)));
        var link = Assert.Single(await max.ItemsAsync("/api/me/friend-requests?direction=incoming")).Number();
        Assert.Equal($"{link}", Assert.Single(await max.ItemsAsync("/api/notifications")).GetProperty("data").Word("relationship_id"));
        await AssertMoodAsync(null, null);
        // Ida is part of the link but was the one who asked, hence 403. Eve is not part of it and
        // gets 404, as if neither the link nor Max's card existed.
        Assert.Equal(403, await ida.PostAsync($"/api/relationships/{link}/accept").StatusAsync());
        Assert.All(
            await Task.WhenAll(
                eve.PostAsync($"/api/relationships/{link}/accept"),
                eve.PostAsync($"/api/relationships/{link}/block"),
                eve.DeleteAsync($"/api/relationships/{link}"),
                eve.GetAsync($"/api/users/{max.Id}/public")),
            answer => Assert.Equal(404, (int)answer.Status));

        await max.PostAsync($"/api/relationships/{link}/decline").OkAsync();
        // A declined request cannot be accepted afterwards; it takes a new one.
        Assert.Equal(409, await max.PostAsync($"/api/relationships/{link}/accept").StatusAsync());
        await ida.LinkAsync(max);
        await AssertMoodAsync("Sad;Tired", "WrittenOnly");

        // Checks the list and the public card together, so that neither shows what the other
        // hides. Ida must have exactly one relationship when this is called.
        async Task AssertMoodAsync(string? emotion, string? canTalk)
        {
            var (row, card) = (Assert.Single(await ida.ItemsAsync("/api/relationships")), await ida.GetAsync($"/api/users/{max.Id}/public").OkAsync());
            Assert.Equal((emotion, canTalk), (row.Word("other_user_emotion"), row.Word("other_user_can_talk")));
            Assert.Equal((emotion, canTalk), (card.Word("emotion"), card.Word("can_talk")));
        }
    }

    [Fact]
    public async Task Requests_that_no_longer_wait_count_as_read_and_nobody_floods_another_with_them()
    {
        var (ida, eve, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        for (var round = 0; round < 5; round++)
        {
            Assert.Equal(201, await AskAsync(eve, ida));
            // Exactly one unread in every round: the request of the round before has stopped
            // counting, although Ida never opened it.
            Assert.Single(await ida.ItemsAsync("/api/notifications?unread_only=true"));
            var path = "/api/relationships/" + Assert.Single(await ida.ItemsAsync("/api/me/friend-requests")).Number();
            // Rounds 0, 2 and 4 are withdrawn by Eve, rounds 1 and 3 declined by Ida, so both ways
            // of ending a request are covered.
            await (round % 2 == 0 ? eve.DeleteAsync(path) : ida.PostAsync(path + "/decline")).OkAsync();
        }

        Assert.Empty(await ida.ItemsAsync("/api/notifications?unread_only=true"));
        // The sixth request from Eve to Ida is too many, even though none is waiting. The limit
        // belongs to that direction between those two: Eve may still ask Max, and Max may still
        // ask Ida. The back-end's clock stands still, so the earlier five do not age.
        Assert.Equal((429, 201, 201), (await AskAsync(eve, ida), await AskAsync(eve, max), await AskAsync(max, ida)));
    }

    [Fact]
    public async Task Block_ends_all_links_of_the_two_and_only_the_blocker_sees_or_lifts_it()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        var link = await max.LinkAsync(ida);
        // A second link beside the first, in the other direction and of another type, so that the
        // block has more than one to end.
        await ida.LinkAsync(max, "referent");
        var search = "/api/users/search?q=" + ida.SignIn.GetProperty("user").Word("email");
        Assert.Equal("accepted", Assert.Single(await max.ItemsAsync(search)).Word("relationship_status"));

        // Every one of the simultaneous blocks must succeed, yet together they may leave just one
        // blocked row and one notification.
        await People.AtOnceAsync(() => ida.PostAsync($"/api/relationships/{link}/block").OkAsync());

        Assert.Equal("blocked", Assert.Single(await ida.ItemsAsync("/api/relationships")).Word("status"));
        Assert.Empty(await max.ItemsAsync("/api/relationships"));
        Assert.Empty(await max.ItemsAsync(search));
        Assert.Single(await max.ItemsAsync("/api/notifications"), row => row.Word("kind") == "referent_removed");
        // The block stops the blocker from asking too, not just the blocked.
        Assert.Equal((403, 403), (await AskAsync(max, ida), await AskAsync(ida, max)));
        Assert.Equal(404, await max.GetAsync($"/api/users/{ida.Id}/public").StatusAsync());
        // Max gets 404 and not 403, so the answer does not tell him that the link is still there
        // as a block.
        Assert.Equal(404, await max.DeleteAsync($"/api/relationships/{link}").StatusAsync());

        await ida.DeleteAsync($"/api/relationships/{link}").OkAsync();
        link = await max.LinkAsync(ida);
        await max.LinkAsync(ida, "referent");
        // Deleting the ordinary link takes the referent link with it, which is why Ida's list ends
        // up empty.
        await max.DeleteAsync($"/api/relationships/{link}").OkAsync();
        Assert.Empty(await ida.ItemsAsync("/api/relationships"));
    }

    [Fact]
    public async Task Whoever_asked_learns_of_the_acceptance_at_once_and_both_sides_of_an_emergency_link_of_its_end()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        using var channel = await TestSocket.ForPushesAsync(_backend, await TestSocket.RegisterAsync(ida));
        // Deleting the account comes last because Max is needed for the rounds before.
        foreach (var end in new Func<int, Task<TestAnswer>>[]
        {
            link => max.DeleteAsync($"/api/relationships/{link}"),
            link => max.PostAsync($"/api/relationships/{link}/block"),
            _ => max.DeleteAsync("/api/account"),
        })
        {
            // Lifts the block left by the second round, which would otherwise refuse the next
            // link. In the other rounds there is nothing to lift.
            foreach (var blocked in await max.ItemsAsync("/api/relationships?status=blocked"))
                await max.DeleteAsync($"/api/relationships/{blocked.Number()}").OkAsync();
            var link = await ida.LinkAsync(max, "referent");
            Assert.Equal("relationship_accepted", (await channel.PushAsync()).Word("kind"));
            // The acceptance is pushed but leaves no unread notification. Those from links ended
            // in earlier rounds may still be there.
            Assert.DoesNotContain(await ida.ItemsAsync("/api/notifications?unread_only=true"), row => row.Word("kind") != "referent_removed");

            await end(link).OkAsync();

            Assert.Equal("relationship_ended", (await channel.PushAsync()).Word("kind"));
            // The order is fixed: first the signal that the link ended, then the notice with text
            // for the person.
            Assert.EndsWith("Ne reçoit plus tes alertes", (await channel.PushAsync()).Word("body"));
        }
    }

    /// <summary>
    /// Pseudos are compared in order. Rows without any expect no hit: a bare mail domain, the
    /// searcher himself, `%25`, which arrives as a percent sign and must not act as a wildcard, and
    /// `+`, which arrives as a space. A complete address does find its owner, but the hit still
    /// leaves the address out.
    /// </summary>
    [Theory]
    [InlineData("MOREAU", "lea", "paul")]
    [InlineData("faure inès", "ines")]
    [InlineData("oceane", "oceane.millet")]
    [InlineData("Julie@example.org", "julie")]
    [InlineData("example.org")]
    [InlineData("hugo")]
    [InlineData("%25")]
    [InlineData("+")]
    public async Task Search_ignores_accents_and_gives_no_addresses_away(string query, params string[] pseudos)
    {
        var hits = await (await samples.Backend.SignInAsync("hugo")).ItemsAsync("/api/users/search?limit=20&q=" + query);

        Assert.Equal(pseudos, hits.Select(hit => hit.Word("pseudo")));
        Assert.All(hits, hit => Assert.Null(hit.Word("email")));
    }

    [Fact]
    public async Task Each_side_files_a_link_in_its_own_categories()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        // Several first reads at once must not double the built-in categories; the full list
        // further down has each of them once.
        await People.AtOnceAsync(() => ida.ItemsAsync(Categories));
        var link = await ida.LinkAsync(max);
        Assert.Equal([204, 409, 409, 409], (await People.AtOnceAsync(() => ida.PostAsync(Categories, new { name = "Club" }).StatusAsync())).Order());
        var ids = (await ida.ItemsAsync(Categories)).ConvertAll(category => category.Number());
        // The built-in categories take the first six places and the new one follows, so `club` is
        // at index 6.
        var (all, friends, club) = (ids[0], ids[3], ids[6]);
        Assert.Equal([friends], await FiledAsync(ida));

        // Ida's category does not exist for Max (404), and `all` cannot be filed into (400).
        // Filing into `club` replaces the former category, so friends counts 0 below.
        Assert.Equal((404, 400, 204), (await FileAsync(max, club), await FileAsync(ida, all), await FileAsync(ida, club)));
        await ida.PutAsync(Categories + "/order", new { ids = new[] { club, all } }).OkAsync();

        // `all` stays first although the order sent puts `club` before it. Categories not named in
        // that order follow after.
        Assert.Equal(
            [("all", 1), ("custom", 1), ("pending", 0), ("emergency", 0), ("default:friends", 0), ("default:teachers", 0), ("default:referents", 0)],
            (await ida.ItemsAsync(Categories)).Select(category => (category.Word("kind"), category.Number("count"))));
        Assert.Equal(403, await ida.PatchAsync($"{Categories}/{friends}", new { name = "Potes" }).StatusAsync());
        Assert.Equal(403, await ida.DeleteAsync($"{Categories}/{friends}").StatusAsync());
        Assert.Equal(404, await max.DeleteAsync($"{Categories}/{club}").StatusAsync());
        await ida.DeleteAsync($"{Categories}/{club}").OkAsync();
        // With its category deleted the link itself remains, filed nowhere on Ida's side and
        // unchanged on Max's.
        Assert.Empty(await FiledAsync(ida));
        Assert.Single(await FiledAsync(max));

        Task<int> FileAsync(TestCaller who, int category) =>
            who.PatchAsync($"/api/relationships/{link}", new { category_ids = new[] { category } }).StatusAsync();

        // Looks at the first friend, so the caller must have at least one.
        async Task<IEnumerable<int>> FiledAsync(TestCaller who) =>
            (await who.ItemsAsync("/api/me/friends"))[0].GetProperty("category_ids").EnumerateArray().Select(id => id.GetInt32());
    }

    /// <summary>
    /// Gives the bare status, so refusals can be compared as well: 201 for a new request, 200 when
    /// one is already there.
    /// </summary>
    private static Task<int> AskAsync(TestCaller from, TestCaller to) =>
        from.PostAsync("/api/relationships", new { to_user_id = to.Id, type = "ami" }).StatusAsync();
}
