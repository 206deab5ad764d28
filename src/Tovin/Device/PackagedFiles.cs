using Avalonia.Platform;

namespace Tovin.Device;

/// <summary>The files that come inside the program, by their path below "Assets". They are there before the toolkit is.</summary>
public static class PackagedFiles
{
    private static readonly Uri Root = new("avares://Tovin/Assets/");
    private static readonly StandardAssetLoader Assets = new(typeof(PackagedFiles).Assembly);

    public static Stream Open(string name) => Assets.Open(new Uri(Root, name));

    public static byte[] Read(string name)
    {
        using var stream = Open(name);
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }

    public static IEnumerable<string> GetNames(string folder) =>
        Assets.GetAssets(new Uri(Root, folder), null).Select(file => file.AbsolutePath[Root.AbsolutePath.Length..]);
}
