using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>
/// Every resource, one line each. Paths below <c>/api</c> are for signed-in callers;
/// a route open to everybody says so with <c>AllowAnonymous()</c>.
/// </summary>
static class Routes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        StartupRoutes.Map(routes);
        SignInRoutes.Map(routes);
        RegistrationRoutes.Map(routes);
        MeRoutes.Map(routes);
        PhoneRoutes.Map(routes);
        PushRoutes.Map(routes);
        TextsRoutes.Map(routes);
        HomeRoutes.Map(routes);
        EstablishmentRoutes.Map(routes);
        MediaRoutes.Map(routes);
        EventRoutes.Map(routes);
        AnnotationRoutes.Map(routes);
        ReminderRoutes.Map(routes);
        TagRoutes.Map(routes);
        SourceRoutes.Map(routes);
        PersonalFeedRoutes.Map(routes);
        SampleTimetable.Map(routes);
    }
}
