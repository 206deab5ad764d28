using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>An app or site of somebody else that is worth knowing.</summary>
sealed class UsefulApp
{
    public int Id { get; set; }

    public string Theme { get; set; } = "";

    public string Name { get; set; } = "";

    public string DescriptionFr { get; set; } = "";

    public string DescriptionEn { get; set; } = "";

    public string IconUrl { get; set; } = "";

    public string Url { get; set; } = "";
}

partial class Database
{
    public DbSet<UsefulApp> UsefulApps => Set<UsefulApp>();
}

/// <summary>The recommended apps by theme, the same for everybody and every platform.</summary>
static class UsefulAppRoutes
{
    private static readonly string[] Themes = ["care", "infos", "orga", "understand"];

    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet("/api/useful-apps", GetAllAsync).AllowAnonymous();

    internal sealed record AppAnswer(string Name, string DescriptionFr, string DescriptionEn, string IconUrl, string Url);

    internal sealed record AppsAnswer(Dictionary<string, List<AppAnswer>> Widgets);

    private static async Task<AppsAnswer> GetAllAsync(Database db)
    {
        var apps = await db.UsefulApps.OrderBy(app => app.Id).ToListAsync();
        return new(Themes.ToDictionary(theme => theme, theme => apps.FindAll(app => app.Theme == theme).ConvertAll(Describe)));
    }

    private static AppAnswer Describe(UsefulApp app) => new(app.Name, app.DescriptionFr, app.DescriptionEn, app.IconUrl, app.Url);
}
