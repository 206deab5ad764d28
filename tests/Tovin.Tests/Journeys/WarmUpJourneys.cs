/*
 * Checks that QueryWarmUp has asked for the API routes that the screens read when they open. It
 * signs in, runs the warm-up and notes the routes, then opens one screen after another and
 * compares. TakeRoutes empties the server's list of calls while reading it, so the order of the
 * steps decides to which screen a read is counted.
 */
using System.Text.RegularExpressions;
using Avalonia;
using Avalonia.Headless.XUnit;
using Tovin.App;
using Tovin.Reflective;
using Tovin.Social;

namespace Tovin.Tests.Journeys;

/// <summary>What the program's own server is asked after a sign-in, so that no screen waits for the first use of a query.</summary>
public sealed class WarmUpJourneys : ProgramTest
{
    /// <summary>No screen waits for a query of these.</summary>
    private static readonly string[] WithoutQuery = ["/api/help", "/api/app-guides", "/api/public", "/api/push", "/api/ws"];

    [AvaloniaFact]
    public async Task Every_route_that_a_screen_reads_has_been_read_before()
    {
        Open(new Size(360, 400)); // a small picture is drawn faster
        await stage.SignInAsync();
        await QueryWarmUp.AskAsync(TestContext.Current.CancellationToken);
        // Late calls of the sign-in have to arrive before the routes are taken, or they would be
        // missing from the warm ones.
        await stage.SettleAsync();
        var warm = TakeRoutes();
        var giveSubject = await FindSubjectsAsync();
        // FindSubjectsAsync has read two lists itself, which would otherwise be counted for the
        // first screen.
        server.ForgetCalls();

        var read = new List<(MenuId screen, string route)>();
        foreach (var screen in Enum.GetValues<MenuId>().Where(id => id != MenuId.MenuIntro))
        {
            app.popupManager.CloseAll();
            await app.menuManager.StartOverAsync(screen, giveSubject);
            await stage.SettleAsync();
            read.AddRange(TakeRoutes().Select(route => (screen, route)));
        }

        // Proves that the group screen got its subject. Without one it would read less, and the
        // comparison below would pass too easily.
        Assert.Contains(read, use => use.route == "/api/groups/{id}/members");
        var cold = read.Where(use => !warm.Contains(use.route)).ToList();
        Assert.True(cold.Count == 0, $"Missing in {nameof(QueryWarmUp)}:\n" + string.Join('\n', cold));
    }

    /// <summary>
    /// Gives one action for all screens: a cast that does not fit yields null and its line does
    /// nothing. The chat needs a GroupId because it serves the conversation and the group screen
    /// alike.
    /// </summary>
    private static async Task<Action<Menu>> FindSubjectsAsync()
    {
        var chat = (await new WebServiceApiConversationsList(100, 0).ReadAsync())!.items.First(chat => chat.GroupId != null);
        var session = (await new WebServiceApiReflectiveSessionList(1, 0, ReflectiveStatus.Closed).ReadAsync())!.items[0];
        return menu =>
        {
            (menu as MenuConversationDetail)?.SetConversationId(chat.Id);
            (menu as MenuGroupDetail)?.SetGroupId(chat.GroupId!.Value);
            (menu as MenuGroupCreate)?.SetCreateMode();
            (menu as MenuReflectiveChat)?.SetSession(session, null);
            (menu as MenuReflectiveSynthesisEditor)?.SetSession(session);
        };
    }

    /// <summary>Those that were read since the last look.</summary>
    private HashSet<string> TakeRoutes()
    {
        var reads = server.Calls("GET /api").Where(call => !WithoutQuery.Any(call.Is));
        // Drops the query and evens out the numbers, so "/api/groups/12/members?x=1" and
        // "/api/groups/7/members" are both "/api/groups/{id}/members".
        HashSet<string> routes = [.. reads.Select(call => Regex.Replace(call.path.Split('?')[0], @"\d+", "{id}"))];
        server.ForgetCalls();
        return routes;
    }
}
