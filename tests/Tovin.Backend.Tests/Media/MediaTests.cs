using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend.Tests;

/// <summary>What lies on the disk is what the database names.</summary>
public sealed class MediaTests : IAsyncLifetime
{
    private TestBackend _backend = null!;
    private TestCaller _ida = null!;

    private string Files => Path.Combine(_backend.Folder, "files");

    public async ValueTask InitializeAsync()
    {
        _backend = await TestBackend.StartAsync();
        _ida = await _backend.RegisterAsync("ida");
    }

    public ValueTask DisposeAsync() => _backend.DisposeAsync();

    [Fact]
    public async Task Upload_that_breaks_off_leaves_nothing_and_what_a_killed_server_left_is_swept()
    {
        var kept = await AddDocumentAsync();
        await using (var scope = _backend.Services.CreateAsyncScope())
        {
            var media = scope.ServiceProvider.GetRequiredService<MediaStore>();
            await Assert.ThrowsAsync<IOException>(() => media.SaveAsync(new FullDisk(), "cours.pdf", _ida.Id));
            Assert.Equal(2, Directory.GetFiles(Files).Length);
        }
        Assert.Equal([kept], Directory.GetFiles(Files));

        File.WriteAllText(Path.Combine(Files, Secret.Create()[..32]), "%PDF");
        _backend.Time.Advance(TimeSpan.FromHours(1));

        await TestBackend.EventuallyAsync(() => Task.FromResult(Directory.GetFiles(Files).Length == 1));
        Assert.True(File.Exists(kept));
    }

    [Fact]
    public async Task Files_and_letters_go_with_their_account_whatever_one_file_does()
    {
        var (held, free) = (await AddDocumentAsync(), await AddDocumentAsync());
        var address = (await _ida.GetAsync("/api/documents").OkAsync())[1].Word("media_url")!;
        Assert.Equal(200, await _backend.Anybody.GetAsync(address).StatusAsync());
        await _ida.DeleteAsync("/api/account").OkAsync();
        Assert.Equal(404, await _backend.Anybody.GetAsync(address).StatusAsync());
        Assert.True(File.Exists(free));
        File.Delete(held);
        Directory.CreateDirectory(held); // like a file that is being read on Windows, it cannot be deleted as a file

        _backend.Time.Advance(TimeSpan.FromDays(31));

        await TestBackend.EventuallyAsync(() => Task.FromResult(!File.Exists(free) && Directory.GetFiles(Path.Combine(_backend.Folder, "outbox")).Length == 0));
        Assert.Equal(0, await _backend.ReadAsync(db => db.MediaFiles.CountAsync()));
    }

    [Fact]
    public async Task Six_pictures_at_once_leave_one()
    {
        var pictures = await Task.WhenAll(Enumerable.Range(0, 6).Select(_ => _ida.PostAsync("/api/media/avatar", new MultipartFormDataContent
        {
            { new ByteArrayContent(Upload.Sample("lea.jpg")), "avatar", "avatar.jpg" },
        }).OkAsync()));

        var shown = (await _ida.GetAsync("/api/me").OkAsync()).GetProperty("avatar").Word("url");
        Assert.Contains(shown, pictures.Select(picture => picture.Word("url")));
        await TestBackend.EventuallyAsync(() => Task.FromResult(Directory.GetFiles(Files).Length == 1));
        Assert.Equal(200, await _backend.Anybody.GetAsync(shown!).StatusAsync());
    }

    /// <summary>Answers the file on the disk.</summary>
    private async Task<string> AddDocumentAsync()
    {
        var document = await _ida.PostAsync("/api/documents", Upload.Form("%PDF-1.4"u8.ToArray(), "cours.pdf", "application/pdf", ("name", $"{Guid.NewGuid()}"))).OkAsync();
        return Path.Combine(Files, document.Word("media_url")!.Split('/')[2]);
    }

    /// <summary>Content that ends as when there is no more room for it.</summary>
    private sealed class FullDisk() : MemoryStream(new byte[1000])
    {
        public override Task CopyToAsync(Stream destination, int bufferSize, CancellationToken cancellationToken) => throw new IOException("No space left on device");
    }
}
