using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>What a program asks before anything else.</summary>
static class StartupRoutes
{
    private const string SampleTemplate = SampleTimetable.Path + "?resources=<RESOURCE_ID>&firstDate=<YYYY-MM-DD>&lastDate=<YYYY-MM-DD>";

    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet("/startup", Get);

    internal sealed record StartupAnswer(FeaturesAnswer Features, MessagesAnswer Messages, MobileAnswer Mobile, Dictionary<string, string> Server);

    internal sealed record FeaturesAnswer(
        bool VisualSettings = true,
        bool AgendaMonthView = true,
        bool AgendaYearView = true,
        bool EventRecurrence = true,
        bool TodoListTemplates = true,
        bool EstablishmentDocs = true);

    internal sealed record MessagesAnswer(string MaintenanceFr, string MaintenanceEn);

    internal sealed record MobileAnswer(string AdeProjectId, string MinVersion, string RecommendedVersion, string StoreUrl);

    private static StartupAnswer Get(BackendSettings settings) => new(
        new(),
        new(settings.MaintenanceFr, settings.MaintenanceEn),
        new(TimetableTemplate(settings), settings.MinVersion, settings.RecommendedVersion, settings.StoreUrl),
        []);

    private static string TimetableTemplate(BackendSettings settings) =>
        settings.TimetableTemplate == "" && settings.SampleData ? settings.Address + SampleTemplate : settings.TimetableTemplate;
}
