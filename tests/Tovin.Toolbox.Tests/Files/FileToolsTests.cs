/*
 * Covers the file helpers: path handling, the file picker callback, GIF detection, stream reading
 * and the background file reader. Tests that need real files write them to the cache folder first,
 * and a null content stands for a file that is not written.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Files;

namespace Tovin.Toolbox.Tests.Files;

public class FileToolsTests
{
    [Fact]
    public void TakesPathsApartAndJoinsThem()
    {
        string?[] parts = ["a", "/b", "", @"c\d"];

        Assert.Equal(Path.Combine("a", "b", "c", "d"), IOUtility.CombineMultiplePaths(parts));
        // The leading separator was removed in the caller's own array, so the argument does not
        // survive the call unchanged.
        Assert.Equal("b", parts[1]);
        Assert.Equal("archive.tar", IOUtility.GetFileNameWithoutExtension(@"a/b.c\archive.tar.gz"));
        Assert.Equal((3, -1), (IOUtility.LastIndexOfDirectorySeparator(@"a/b\c"), IOUtility.LastIndexOfDirectorySeparator(null)));
        Assert.Equal("b" + Path.DirectorySeparatorChar, IOUtility.GetFolderName("a/b/", bKeepLastSeparator: true));
    }

    [Fact]
    public void APickedFileReachesTheLastCallbackOnce()
    {
        var heard = new List<string?>();
        AppFilePickerCallback.Initialize(_ => heard.Add("replaced"));
        // Replaces the first callback and registers another while it runs. That only works if the
        // old one is let go before it is called: "a.pdf" arrives here, the empty pick reaches
        // heard.Add as null, and the third path finds nobody.
        AppFilePickerCallback.Initialize(path =>
        {
            heard.Add(path);
            AppFilePickerCallback.Initialize(heard.Add); // a callback may ask for the next file
        });

        foreach (var path in new[] { "a.pdf", "", "for nobody" })
            AppFilePickerCallback.OnFilePicked(path);

        Assert.Equal(["a.pdf", null], heard);
    }

    /// <summary>
    /// A matching extension is enough, even though named.GIF is not written. Otherwise the first
    /// bytes decide, and "GIF" alone is too short.
    /// </summary>
    [Theory]
    [InlineData("named.GIF", null, true)]
    [InlineData("unnamed", "GIF89a", true)]
    [InlineData("short", "GIF", false)]
    [InlineData("other.png", "GIF7a", false)]
    [InlineData("missing", null, false)]
    public void AGifIsKnownByItsNameOrItsFirstBytes(string name, string? content, bool isGif)
    {
        var path = AppPaths.GetFile(AppPaths.cache, name);
        if (content != null)
            File.WriteAllText(path, content);

        Assert.Equal(isGif, GifFiles.IsGifFile(path));
    }

    [Fact]
    public void AStreamIsReadFromItsBeginningAndLeftWhereItWas()
    {
        var stream = new MemoryStream([1, 2, 3]) { Position = 2 };

        Assert.Equal([1, 2, 3], StreamTools.ReadToEnd(stream));
        Assert.Equal(2, stream.Position);
    }

    [Theory]
    [InlineData("full", "text", "Sucess")]
    [InlineData("empty", "", "Can't download file on path ")]
    [InlineData("missing", null, "Can't download file on path ")]
    public async Task TellsHowAReadingEnded(string name, string? content, string message)
    {
        var path = AppPaths.GetFile(AppPaths.cache, name);
        if (content is not null)
            File.WriteAllText(path, content);
        // The result comes through a callback, so the test awaits it. SetResult throws if it is
        // called twice, which also rules out a second report.
        var told = new TaskCompletionSource<FileManagement.FileInfo>();
        var reading = new FileManagement(path, told.SetResult);

        reading.Start();
        var result = await told.Task;

        Assert.Equal(result, reading.fileInfo);
        Assert.StartsWith(message, result.message);
        // "text" is 4 bytes long; an empty file counts as a failure just like a missing one.
        Assert.Equal(name == "full" ? (true, 4) : (false, null), (result.valid, result.data?.Length));
    }
}
