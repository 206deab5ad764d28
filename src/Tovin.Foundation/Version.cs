using Tovin.Foundation;

// In the root namespace it wins over System.Version in the whole program.
namespace Tovin;

/// <summary>The version of this build: a number, a space, and the local date and time of the build.</summary>
public static class Version
{
    private static readonly string Text = ReadText();

    public static string GetVersion() => Text;

    public static string GetVersionNumber() => Text[..Text.IndexOf(' ')];

    /// <summary>As "yyyy/MM/dd HH:mm".</summary>
    public static string GetDate() => Text[(Text.IndexOf(' ') + 1)..];

    /// <summary>-1 when A is the higher version, 1 when B is, 0 when they are equal.</summary>
    public static int CompareVersions(string sVersionA, string sVersionB)
    {
        var a = sVersionA.Split('.');
        var b = sVersionB.Split('.');
        for (var i = 0; i < Math.Max(a.Length, b.Length); i++)
        {
            var order = ParseTools.ParseIntSafe(b.ElementAtOrDefault(i)).CompareTo(ParseTools.ParseIntSafe(a.ElementAtOrDefault(i)));
            if (order != 0)
                return order;
        }
        return 0;
    }

    private static string ReadText()
    {
        using var reader = new StreamReader(typeof(Version).Assembly.GetManifestResourceStream("Version")!);
        return reader.ReadToEnd().Trim();
    }
}
