/*
 * Puts the data folder into states that the program cannot work with, such as a damaged or newer
 * database, a blocked file or a full disk, and checks what the user is told and what survives.
 * Where the database is exchanged, End comes before the change and Start after it. Several tests
 * block a file by creating a directory under the name that is needed for writing. ExpectError
 * announces the text of an error before the step that causes it.
 */
using Avalonia.Headless.XUnit;
using Microsoft.Data.Sqlite;
using Tovin.Accounts;
using Tovin.App;
using Tovin.Social;
using Tovin.Voice;

namespace Tovin.Tests.Journeys;

/// <summary>The program's own server cannot use its data folder.</summary>
public sealed class StorageJourneys : Journey
{
    private static string Database => Path.Combine(AppPaths.data, "tovin.db");

    [AvaloniaFact]
    public async Task A_damaged_database_is_kept_aside_and_nobody_inherits_from_it()
    {
        await StartAsAsync("lea");
        // Kept for the comparison below: lea signs in again with the same name but must get
        // another id, so that nothing stored for the former user falls to the new one.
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
        // The damaged file must lie in a single folder of its own with its text intact, so
        // starting anew moves it and does not overwrite it.
        Assert.EndsWith("gardé.", File.ReadAllText(Path.Combine(Directory.GetDirectories(AppPaths.data, "damaged-*").Single(), "tovin.db")));
    }

    [AvaloniaFact]
    public async Task The_database_of_a_newer_version_is_named_and_not_offered_to_be_replaced()
    {
        await StartAsAsync("lea");
        End();
        // Without pooling the file is really closed at the end of the block, and the next Start
        // finds it free.
        using (var file = new SqliteConnection($"Data Source={Database};Pooling=False"))
        {
            file.Open();
            // A migration in the history that the program does not know makes the file look as if
            // a later version had written it.
            new SqliteCommand("PRAGMA user_version = 1; INSERT INTO __EFMigrationsHistory VALUES ('99990101000000_Later', '10.0')", file).ExecuteNonQuery();
        }

        ExpectError("A newer version");
        Start();
        await SeeAsync("Storage_NewerVersion_Title");
        Assert.False(Sees("Storage_StartAnew"));
    }

    [AvaloniaFact]
    public async Task What_the_disk_refuses_is_told_once_and_saved_when_it_can_be()
    {
        await StartAsAsync("lea");
        await UntilAsync(() => app.account.isLoaded);
        // Lets the writes of the start itself finish before the obstacles stand, so that the
        // failures come from the two texts below.
        await PassAsync(TimeSpan.FromMinutes(1));
        await app.ttsService.StartAsync(); // the last thing that a start stores by itself
        var preferences = Path.Combine(AppPaths.data, "preferences.json");
        var draft = Path.Combine(AppPaths.data, "Drafts", app.account.storageName + ".json");
        // A directory under the name with ".new" stops the saving of each file, while the file
        // itself stays readable. Deleting the directory lifts the obstacle.
        var obstacles = new[] { preferences, draft }.Select(file => Directory.CreateDirectory(file + ".new")).ToList();
        ExpectError("settings could not be saved");

        app.account.Get<Drafts>().Of(1).SetText("Je serai en retard");
        new ReadyMessages(app.account).AddWritten("Je reviens");
        await SeeAsync("Storage_ReadOnly_Title");
        await PressAsync("Global_Ok");
        await PassAsync(TimeSpan.FromMinutes(1));
        await UntilAsync(() => HasLogged("[Drafts] Not saved"));
        // The log proves that saving has failed again after the message was closed, and yet the
        // message must not come back.
        Assert.False(Sees("Storage_ReadOnly_Title"));

        obstacles.ForEach(obstacle => obstacle.Delete());
        // Nothing is typed again: the texts refused earlier have to be kept in memory and written
        // once the disk takes them.
        await PassAsync(TimeSpan.FromMinutes(1));
        Assert.Contains("Je reviens", File.ReadAllText(preferences));
        End();
        Assert.Contains("en retard", File.ReadAllText(draft));
    }

    [AvaloniaFact]
    public async Task A_message_is_on_the_disk_exactly_while_it_is_on_its_way()
    {
        await OpenAsAsync("lea");
        var (draft, file) = (app.account.Get<Drafts>().Of(1), Path.Combine(AppPaths.data, "Drafts", app.account.storageName + ".json"));
        // Holds the message on its way, so that there is time to find it on the disk.
        server.Hold("POST /api/conversations");
        draft.SetText("J’arrive");
        // Not awaited here, because it cannot end before Release.
        var sending = draft.SendAsync();
        await UntilAsync(() => File.Exists(file));

        server.Release();
        await sending;
        await UntilAsync(() => !File.Exists(file));
    }

    [AvaloniaFact]
    public async Task A_sign_out_holds_although_neither_disk_nor_server_take_anything_new()
    {
        await StartAsAsync("lea");
        // The stored keys cannot be replaced and the server refuses to end the session, but the
        // next Start must still ask for a log-in.
        Directory.CreateDirectory(Path.Combine(AppPaths.data, "Keys", "keys.json.new"));
        server.Refuse("POST /auth/logout");
        await app.LeaveAccountAsync();

        Start();
        await SeeAsync<MenuLogin>();
    }

    [AvaloniaFact]
    public async Task A_folder_that_cannot_be_written_is_named_and_the_next_try_works()
    {
        Directory.CreateDirectory(Database); // unlike a missing right, this stops an administrator too
        ExpectError("unable to open database file");
        Start();
        await SeeAsync("Storage_ReadOnly_Title");
        await SeeAsync(AppPaths.data);

        // Delete without recursion fails on a folder with content, so this also shows that nothing
        // was put inside.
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
        ExpectError("Nothing can be written");
        Start();
        await SeeAsync(file);
    }

    [AvaloniaFact]
    public async Task A_disk_that_fills_up_later_is_named_and_stands_in_the_log()
    {
        await StartAsAsync("lea");
        // The error is thrown in the place of the server's answer, with 13 as SQLite's code for a
        // full disk. The real disk has room, so the log can still be written and is read at the
        // end.
        server.Answer("POST /api/profile", _ => throw new SqliteException("database or disk is full", 13));
        ExpectError("disk is full");

        await PressAsync("MenuHome_Profile");
        await FillAsync("PopupProfil_Firstname", "Éléa");
        await PressAsync("Global_Save");
        await SeeAsync("Storage_DiskFull_Title");

        Assert.Contains("disk is full", File.ReadAllText(Path.Combine(AppPaths.data, "log.txt")));
    }
}
