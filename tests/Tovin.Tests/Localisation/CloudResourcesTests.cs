/*
 * Serves two text documents from a local web server, one last modified in 2001 and one in 2200,
 * and checks which of them the program takes up and still has once the server is stopped.
 */
using Avalonia.Headless.XUnit;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;

namespace Tovin.Tests.Localisation;

public class CloudResourcesTests : ProgramTest
{
    [AvaloniaFact]
    public async Task Only_what_is_newer_than_the_build_counts_and_it_stays_without_the_server()
    {
        Open();
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        await using var folder = builder.Build();
        // Port 0 lets the system choose a free one, so the address can be read only after the
        // start.
        folder.Urls.Add("http://127.0.0.1:0");
        folder.MapGet("/Resources/old.json", () => Document("Cloud_Old", 2001));
        folder.MapGet("/Resources/new.json", () => Document("Cloud_New", 2200));
        await folder.StartAsync();
        var address = folder.Urls.First();

        // The missing document stands in the middle to show that the loading goes on after it.
        await L.LoadLocalizationFromCloud(address, ["old", "missing", "new"]);
        Assert.Equal((false, "é"), (L.HasKey("Cloud_Old"), L.Get("Cloud_New")));

        await folder.StopAsync();
        Assert.Contains("Cloud_New", await CloudResources.LoadResourceFromCloud(address, "new"));
        Assert.Null(await CloudResources.LoadResourceFromCloud(address, "old"));

        // The answer begins with a byte order mark, which the reading has to get over.
        static IResult Document(string id, int year) => Results.Bytes(
            System.Text.Encoding.UTF8.GetBytes($"\uFEFF[{{\"ID\": \"{id}\", \"ru\": \"é\"}}]"), lastModified: new DateTimeOffset(year, 1, 1, 0, 0, 0, TimeSpan.Zero));
    }
}
