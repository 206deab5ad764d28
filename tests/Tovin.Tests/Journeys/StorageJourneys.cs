using Avalonia.Headless.XUnit;
using Microsoft.Data.Sqlite;
using Tovin.Accounts;
using Tovin.App;

namespace Tovin.Tests.Journeys;

/// <summary>The program's own server cannot use its data folder.</summary>
public sealed class StorageJourneys : Journey
{
    private static string Database => Path.Combine(AppPaths.data, "tovin.db");

    [AvaloniaFact]
    public async Task A_damaged_database_is_kept_aside_and_nobody_inherits_from_it()
    {
        await StartAsAsync("lea");
        var former = app.userManager.userId;
        End();
        File.WriteAllText(Database, "Ceci n’est plus une base de données, mais cela doit être gardé.");

        ExpectError("file is not a database");
        Start();
        await SeeAsync("Storage_Damaged_Title");
        await SeeAsync(AppPaths.data);
        await PressAsync("Storage_StartAnew");
        await SeeAsync<MenuLogin>();
        if (Sees("Global_Ok"))
            await PressAsync("Global_Ok");
        await SignInAsync("lea");
        await SeeAsync<MenuHome>();

        Assert.NotEqual(former, app.userManager.userId);
        Assert.EndsWith("gardé.", File.ReadAllText(Path.Combine(Directory.GetDirectories(AppPaths.data, "damaged-*").Single(), "tovin.db")));
    }

    [AvaloniaFact]
    public async Task A_folder_that_cannot_be_written_is_named_and_the_next_try_works()
    {
        Directory.CreateDirectory(Database); // unlike a missing right, this stops an administrator too
        ExpectError("unable to open database file");
        Start();
        await SeeAsync("Storage_ReadOnly_Title");
        await SeeAsync(AppPaths.data);

        Directory.Delete(Database);
        await PressAsync("MenuIntro_Retry");
        await SeeAsync<MenuLogin>();
    }

    [AvaloniaFact]
    public async Task A_file_in_the_place_of_the_folder_is_not_blamed_on_the_connection()
    {
        var file = Path.Combine(AppPaths.data, "taken");
        File.WriteAllText(file, "");
        Set("TOVIN_BACKEND_DATA_FOLDER", file);
        ExpectError("cannot be used");
        Start();
        await SeeAsync(file);
    }

    [AvaloniaFact]
    public async Task A_disk_that_fills_up_later_is_named_and_stands_in_the_log()
    {
        await StartAsAsync("lea");
        server.Answer("POST /api/profile", _ => throw new SqliteException("database or disk is full", 13));
        ExpectError("disk is full");

        await PressAsync("MenuHome_Profile");
        await FillAsync("PopupProfil_Firstname", "Éléa");
        await PressAsync("Global_Save");
        await SeeAsync("Storage_DiskFull_Title");

        Assert.Contains("disk is full", File.ReadAllText(Path.Combine(AppPaths.data, "log.txt")));
    }
}
