/*
 * Checks how shared documents are fetched from and put on a web folder, which each test sets up on
 * this computer with CreateFolder. The routes have to be mapped before the folder starts, and its
 * address can be read only afterwards.
 */
using Avalonia.Headless.XUnit;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;

namespace Tovin.Tests;

public class CloudResourcesTests : ProgramTest
{
    [AvaloniaFact]
    public async Task Only_what_is_newer_than_the_build_counts_and_it_stays_without_the_server()
    {
        Open();
        await using var folder = CreateFolder();
        // The years 2001 and 2200 become the Last-Modified dates, one well before the build and
        // one well after it.
        folder.MapGet("/Resources/old.json", () => Document("Cloud_Old", 2001));
        folder.MapGet("/Resources/new.json", () => Document("Cloud_New", 2200));
        folder.MapGet("/Resources/damaged.json", () => Document("\\uZZZZ", 2200));
        await folder.StartAsync();
        var address = folder.Urls.First();

        // The good document comes last, so a missing and a damaged one before it must not end the
        // loading.
        await L.LoadLocalizationFromCloud(address, ["old", "missing", "damaged", "new"]);
        Assert.Equal((false, "é"), (L.HasKey("Cloud_Old"), L.Get("Cloud_New")));

        await folder.StopAsync();
        // The folder is down, so this text comes from the copy kept earlier. The old document was
        // turned away and left no copy.
        Assert.Contains("Cloud_New", await CloudResources.LoadResourceFromCloud(address, "new"));
        Assert.Null(await CloudResources.LoadResourceFromCloud(address, "old"));

        static IResult Document(string id, int year) => Results.Bytes(
            System.Text.Encoding.UTF8.GetBytes($"\uFEFF[{{\"ID\": \"{id}\", \"ru\": \"é\"}}]"), lastModified: new DateTimeOffset(year, 1, 1, 0, 0, 0, TimeSpan.Zero));
    }

    [AvaloniaFact]
    public async Task An_upload_carries_the_token_to_the_own_server_and_to_no_other()
    {
        await OpenAsAsync("lea");
        var uploads = new List<(string Sender, string Text)>();
        await using var folder = CreateFolder();
        folder.MapPut("/Resources/notes.json", async (HttpRequest request) =>
            uploads.Add((request.Headers.Authorization.ToString(), await new StreamReader(request.Body).ReadToEndAsync())));
        await folder.StartAsync();
        var (address, file) = (folder.Urls.First(), AppPaths.GetFile(AppPaths.cache, "notes.json"));
        File.WriteAllText(file, "[1]");

        await CloudResources.SaveResourceOnCloud(address, "notes", file);
        // The address counts as the program's own server only until the variable is reset, just
        // after the call has begun. The upload must therefore decide on the token before it first
        // waits.
        Set("TOVIN_SERVER", address);
        var own = CloudResources.SaveResourceOnCloud(address, "notes", file);
        Set("TOVIN_SERVER", null); // before the program's own calls go there
        await own;
        Assert.Equal([("", "[1]"), ($"Bearer {app.authManager.accessToken}", "[1]")], uploads);
    }

    private static WebApplication CreateFolder()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        var folder = builder.Build();
        // Port 0 lets the system choose a free one.
        folder.Urls.Add("http://127.0.0.1:0");
        return folder;
    }
}
