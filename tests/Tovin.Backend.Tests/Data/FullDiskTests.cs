/*
 * Checks what the server still does when its disk has no room left. The constructor mounts a 32 MB
 * tmpfs on a temporary folder, the server gets a data folder inside it, and FillAsync uses up the
 * rest with files beside that folder. Where nothing could be mounted, _isMounted is false and the
 * tests are skipped. Each test must wait for server.reserve to exist before it fills the disk,
 * since the server makes that file in its own time.
 */
using System.Diagnostics;

namespace Tovin.Backend.Tests;

/// <summary>On a small disk of its own, which only an administrator of a Linux computer can make.</summary>
public sealed class FullDiskTests : IDisposable
{
    private readonly string _disk = Directory.CreateTempSubdirectory("tovin-").FullName;
    private readonly bool _isMounted;

    /// <summary>
    /// The conditions are tested from left to right, so mount is run only on Linux and with
    /// administrator rights. xUnit makes a new instance for each test, which gives each its own
    /// empty disk.
    /// </summary>
    public FullDiskTests() => _isMounted = OperatingSystem.IsLinux() && Environment.IsPrivilegedProcess && Run("mount", "-t", "tmpfs", "-o", "size=32m", "tmpfs", _disk);

    public void Dispose()
    {
        // A mount point cannot be deleted, so the disk has to be released first. Without a mount,
        // only the plain temporary folder is left to delete.
        if (_isMounted)
            Run("umount", _disk);
        Directory.Delete(_disk, recursive: true);
    }

    [Fact]
    public async Task Full_disk_keeps_nothing_of_an_upload_and_lets_people_in()
    {
        Assert.SkipUnless(_isMounted, "No disk can be mounted here.");
        var folder = Path.Combine(_disk, "data");
        await using var backend = await TestBackend.StartAsync(settings => settings with { DataFolder = folder });
        var ida = await backend.RegisterAsync("ida");
        await TestBackend.EventuallyAsync(() => Task.FromResult(File.Exists(Path.Combine(folder, "server.reserve"))));

        Assert.Equal(503, await UploadAsync(ida, 19_000_000));
        Assert.Equal(200, await UploadAsync(ida, 1_000_000));
        // The refused upload of 19,000,000 bytes must leave no file behind, so the one file that
        // remains is that of the accepted upload.
        await TestBackend.EventuallyAsync(() => Task.FromResult(Directory.GetFiles(Path.Combine(folder, "files")).Length == 1));

        await FillAsync();
        // With the disk full, a sign-in and a short text still succeed, while an upload of only
        // 1000 bytes gets 503.
        await (await backend.SignInAsync("ida", "motdepasse")).PostAsync("/api/documents", new { type = "text", name = "Urgence", text_content = "Paul" }).OkAsync();
        Assert.Equal(503, await UploadAsync(ida, 1000));
    }

    /// <summary>Whatever fills the disk also takes the room that the server gives free, and goes on for days.</summary>
    [Fact]
    public async Task Disk_that_stays_full_lets_people_in_and_alerts_out_until_there_is_room_again()
    {
        Assert.SkipUnless(_isMounted, "No disk can be mounted here.");
        var reserve = new FileInfo(Path.Combine(_disk, "data", "server.reserve"));
        await using var first = await TestBackend.StartAsync(settings => settings with { DataFolder = reserve.DirectoryName! });
        var (ida, max) = (await first.RegisterAsync("ida"), await first.RegisterAsync("max"));
        var contact = $"rel_{await ida.LinkAsync(max, "referent")}";
        await TestBackend.EventuallyAsync(() => Task.FromResult(File.Exists(reserve.FullName)));
        Assert.True(new FileInfo(Path.Combine(first.Folder, "tovin.db")).Length > 2_000_000, "The last room is not within the database yet.");
        await FillAsync();
        await ida.GetAsync("/api/me").OkAsync();
        // The second filling takes whatever room came free since the first, so from here on even a
        // short text is refused.
        await FillAsync();

        await LiveAsync(first);
        await using var backend = await first.RestartAsync(FillAsync);
        await LiveAsync(backend);

        // Only the filler files lie directly in _disk. GetFiles does not go into subfolders, so
        // the server's data stays.
        Array.ForEach(Directory.GetFiles(_disk), File.Delete);
        Assert.Equal(200, await SaveAsync());
        // FileInfo caches what it has read, so it must be refreshed before its length can show
        // that the reserve is back at full size.
        reserve.Refresh();
        Assert.Equal(8_000_000, reserve.Length);

        async Task LiveAsync(TestBackend server)
        {
            for (var day = 0; day < 10; day++)
            {
                server.Time.Advance(TimeSpan.FromDays(1));
                // The new sign-in also replaces the captured ida, which SaveAsync uses. After the
                // restart this is what sends the saves to the new server.
                ida = await server.SignInAsync("ida", "motdepasse");
                for (var time = 0; time < 30; time++)
                    await server.Anybody.PostAsync("/auth/refresh", new { refresh_token = ida.RefreshToken }).OkAsync();
                await ida.PostAsync("/api/alerts", new { type = "crisis", recipient_ids = new[] { contact } }).OkAsync();
                Assert.Equal(503, await SaveAsync());
            }
        }

        Task<int> SaveAsync() => ida.PostAsync("/api/documents", new { type = "text", name = "Urgence", text_content = "Paul" }).StatusAsync();
    }

    /// <summary>
    /// The size also serves as the document's name, so uploads of different sizes by one account do
    /// not collide over a name.
    /// </summary>
    private static Task<int> UploadAsync(TestCaller caller, int bytes) =>
        caller.PostAsync("/api/documents", Upload.Form(new byte[bytes], "x.pdf", "application/pdf", ("name", $"{bytes}"))).StatusAsync();

    private static bool Run(string program, params string[] arguments)
    {
        using var process = Process.Start(program, arguments);
        process.WaitForExit();
        return process.ExitCode == 0;
    }

    private async Task FillAsync()
    {
        // With no buffer, each block of 4096 bytes goes straight to the disk, so the IOException
        // arises in WriteAsync, where it is expected, and not later when the file is closed. The
        // file stays and keeps the room taken.
        await using var other = File.Create(Path.Combine(_disk, $"{Guid.NewGuid()}"), bufferSize: 0);
        await Assert.ThrowsAsync<IOException>(async () =>
        {
            while (true)
                await other.WriteAsync(new byte[4096]);
        });
    }
}
