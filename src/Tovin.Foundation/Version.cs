using System.Globalization;
using Tovin.Foundation;

// In the root namespace it wins over System.Version in the whole program.
namespace Tovin;

/// <summary>The version of this build: a number, a space, and the local date and time of the build.</summary>
public static class Version
{
    public const string s_sFilePath = "Assets/Resources/";
    public const string s_sFileNameWithoutExt = "Version";
    public const string s_sPathName = s_sFilePath + s_sFileNameWithoutExt;
    public const string s_sCompletePathName = s_sPathName + ".txt";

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

    /// <summary>The local date and time, written as in a version text.</summary>
    public static string GetSystemDate() => Clock.Now.ToString("yyyy/MM/dd HH:mm", CultureInfo.InvariantCulture);

    /// <summary>For packaging tools: writes the version text of a build made now below the current folder.</summary>
    public static void WriteVersion(string sVersion)
    {
        var text = $"{sVersion} {GetSystemDate()}";
        Directory.CreateDirectory(s_sFilePath);
        File.WriteAllText(s_sCompletePathName, text);
        AppLog.Info($"Write '{text}' to {s_sCompletePathName}");
    }

    private static string ReadText()
    {
        using var reader = new StreamReader(typeof(Version).Assembly.GetManifestResourceStream(s_sFileNameWithoutExt)!);
        return reader.ReadToEnd().Trim();
    }
}
