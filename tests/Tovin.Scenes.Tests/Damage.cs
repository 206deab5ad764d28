namespace Tovin.Scenes.Tests;

/// <summary>Spoils files for the readers.</summary>
internal static class Damage
{
    /// <summary>The file cut at every length, and then with a few bytes changed at random.</summary>
    public static IEnumerable<byte[]> Of(byte[] file, int changedCopies)
    {
        var random = new Random(3);
        return Cuts(file).Concat(Enumerable.Range(0, changedCopies).Select(copy =>
        {
            byte[] changed = [.. file];
            for (var i = 0; i <= copy % 6; i++)
                changed[random.Next(file.Length)] = copy % 2 == 0 ? (byte)random.Next(256) : file[random.Next(file.Length)];
            return changed;
        }));
    }

    public static IEnumerable<byte[]> Cuts(byte[] file) => Enumerable.Range(0, file.Length).Select(length => file[..length]);

    public static void AssertModest(Action read)
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        read();
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 64 << 20);
    }
}
