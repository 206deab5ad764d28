using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>One folder of the server, with all that it adds to the whole.</summary>
abstract class Feature
{
    /// <summary>One line each. Samples are made in this order, so a feature stands after those whose samples it needs.</summary>
    public static readonly Feature[] All =
    [
        new StartupFeature(),
        new RepeatsFeature(),
        new TextsFeature(),
        new MediaFeature(),
        new EstablishmentsFeature(),
        new AccountsFeature(),
        new DocumentsFeature(),
        new AmbiancesFeature(),
        new UsefulAppsFeature(),
        new HelpFeature(),
        new VoicesFeature(),
        new GuidesFeature(),
        new PushFeature(),
        new TagsFeature(),
        new CalendarFeature(),
        new FeedsFeature(),
        new TodoListsFeature(),
        new HomeFeature(),
        new RelationshipsFeature(),
        new ReferentsFeature(),
        new CategoriesFeature(),
        new GroupsFeature(),
        new CoursesFeature(),
        new ConversationsFeature(),
        new RealtimeFeature(),
        new AlertsFeature(),
        new ReportsFeature(),
        new NotificationsFeature(),
        new EnergyFeature(),
        new WellnessFeature(),
        new GardenFeature(),
        new CompanionFeature(),
    ];

    public virtual void AddServices(IServiceCollection services) { }

    /// <summary>Paths below <c>/api</c> are for signed-in callers; a route open to everybody says so with <c>AllowAnonymous()</c>.</summary>
    public abstract void Map(IEndpointRouteBuilder routes);

    public virtual Task AddSamplesAsync(Samples samples) => Task.CompletedTask;

    /// <summary>Erases what has had its time. Called at the start and each hour, with services of its own.</summary>
    public virtual Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken) => Task.CompletedTask;
}
