/*
 * Tests packing and unpacking of zip archives: against the external unzip program, through the
 * threaded job, and with truncated, damaged or lying archives. Archive builds the input in memory,
 * giving every name the same content, so a test can tell intact data from altered data whatever
 * the entry is called.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using System.Text;
using Tovin.Foundation;
using Tovin.Toolbox.Files;

namespace Tovin.Toolbox.Tests.Files;

public class ZipToolsTests
{
    private static readonly byte[] Content = Encoding.UTF8.GetBytes(string.Join(' ', Enumerable.Range(0, 200)));

    [Fact]
    public void AnotherProgramOpensTheArchive()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "There is no unzip.");
        var (file, zip) = (AppPaths.GetFile(AppPaths.cache, "scene.json"), AppPaths.GetFile(AppPaths.cache, "scene.zip"));
        File.WriteAllBytes(file, Content);
        // A longer file already stands at the target, so leftover bytes would show if it were not
        // cut to the new length.
        File.WriteAllBytes(zip, new byte[10_000]);

        ZipTools.QuickCompress(file, zip);

        using var unzip = Process.Start(new ProcessStartInfo("unzip", ["-p", zip, "scene.json"]) { RedirectStandardOutput = true })!;
        // The output is read before waiting for the exit, because a full pipe would block the
        // child for good.
        Assert.Equal(Content, StreamTools.ReadToEnd(unzip.StandardOutput.BaseStream));
        unzip.WaitForExit();
        Assert.Equal(0, unzip.ExitCode);
    }

    [Fact]
    public async Task FilesComeBackByNameWithoutTheirFolders()
    {
        // Folder entries and "x/.." yield no file. The others keep what follows their last
        // separator, slash or backslash, so "../../up" becomes "up".
        var zip = Archive("b/", "c/", "b/é.txt", "../../up", @"..\windows", "x/..");
        var job = new ZipTools.ThreadedDecompress { inData = zip };
        var waiting = job.WaitFor();
        Assert.False(waiting.IsCompleted);

        job.Start();
        await waiting;

        Assert.Equal(["é.txt", "up", "windows"], job.outData!.Keys);
        Assert.Equal(Content, ZipTools.DecompressFile("é.txt", zip));
        Assert.Null(ZipTools.DecompressFile("b/é.txt", zip));
        // Both entries shorten to "same", and the collision is an error, not an overwrite.
        Assert.Throws<ArgumentException>(() => ZipTools.Decompress(Archive("a/same", "b/same")));
    }

    [Fact]
    public async Task AFailedJobEndsTheWait()
    {
        var job = new ZipTools.ThreadedDecompress { inData = [1, 2, 3] };

        Assert.Throws<InvalidDataException>(job.Start);

        // Start throws to its caller, and the waiter must get the same kind of exception instead
        // of hanging.
        await Assert.ThrowsAsync<InvalidDataException>(job.WaitFor);
        Assert.False(job.sucess);
    }

    [Fact]
    public void DamageIsNoticedOrHarmless()
    {
        var zip = Archive("first-name", "other");
        for (var length = 0; length < zip.Length; length++)
            Assert.Throws<InvalidDataException>(() => ZipTools.Decompress(zip[..length]));

        var random = new Random(1);
        for (var round = 0; round < 5000; round++)
        {
            var damaged = zip.ToArray();
            // Overwrites one to four bytes, starting early enough to stay inside the array. Damage
            // to a name may pass unnoticed, so just the contents are compared.
            random.NextBytes(damaged.AsSpan(random.Next(zip.Length - 4), random.Next(1, 5)));
            var error = Record.Exception(() => Assert.All(ZipTools.Decompress(damaged).Values, content => Assert.Equal(Content, content)));
            Assert.True(error is null or InvalidDataException, $"Round {round}: {error}");
        }
    }

    /// <summary>
    /// Zeros compress close to deflate's limit of about 1000 to 1, so a check on claimed sizes must
    /// still let this through.
    /// </summary>
    [Fact]
    public void TheTightestArchiveIsUnpacked() =>
        Assert.Equal(30_000_000, ZipTools.DecompressFile("blank", ZipTools.Compress([new("blank", new byte[30_000_000])]))!.Length);

    [Theory]
    [InlineData(240_000_000)]
    [InlineData(2_000_000_000)]
    public void AnArchiveThatClaimsMoreThanItCanHoldIsNotUnpacked(int size)
    {
        const int SizeInDirectoryEntry = 24;
        var zip = Archive("huge");
        BinaryPrimitives.WriteInt32LittleEndian(zip.AsSpan(zip.AsSpan().IndexOf("PK\x01\x02"u8) + SizeInDirectoryEntry), size);
        var before = GC.GetAllocatedBytesForCurrentThread();

        Assert.Throws<InvalidDataException>(() => ZipTools.Decompress(zip));
        Assert.Throws<InvalidDataException>(() => ZipTools.DecompressFile("huge", zip));
        // Few bytes allocated over both attempts shows that the claimed size is refused before a
        // buffer of that size is made.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 10_000_000);
    }

    private static byte[] Archive(params string[] names) => ZipTools.Compress(names.ToDictionary(name => name, _ => Content));
}
