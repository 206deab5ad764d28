using System.Globalization;
using System.Reflection;
using System.Security.Cryptography;
using System.Text;
using Xunit.v3;

[assembly: Tovin.Tests.NamesPlace]

namespace Tovin.Tests;

/// <summary>
/// Where a test lives. That follows from its name, so that every run is the same and what goes wrong elsewhere than at home shows by itself.
/// TOVIN_TEST_PLACE="zone=Pacific/Noumea zoom=1.4" moves all tests, in these respects.
/// </summary>
public sealed class Place
{
    /// <summary>The first is home, where pictures are taken and where servers live that many tests share.</summary>
    private static readonly Dictionary<string, string[]> Choices = new()
    {
        ["region"] = ["fr-FR", "th-TH", "ar-SA", "fa-IR", "tr-TR", "sv-SE", "en-US"], // three other calendars, another i, another minus
        ["zone"] = ["Europe/Paris", "America/Martinique", "Pacific/Noumea", "Pacific/Tahiti", "Asia/Kathmandu", "America/St_Johns"],
        ["time"] = ["10:30", "00:10", "06:45", "15:20", "22:50"],
        ["zoom"] = ["1", "0.8", "1.2", "1.4"],
        ["text"] = ["1", "1.3"],
    };

    private readonly Dictionary<string, string> _parts;

    private Place(string? name, string wishes)
    {
        _parts = Choices.ToDictionary(choice => choice.Key, choice => choice.Value[name == null ? 0 : Hash(choice.Key + name) % choice.Value.Length]);
        foreach (var wish in wishes.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(wish => wish.Split('=')))
            _parts[Choices.ContainsKey(wish[0]) ? wish[0] : throw new FormatException($"A place has no \"{wish[0]}\".")] = wish[1];
    }

    /// <summary>That of the running test.</summary>
    public static Place current
    {
        get
        {
            if (TestContext.Current.Test is not { } test)
                return new(null, "");
            var method = (TestContext.Current.TestMethod as IXunitTestMethod)?.Method;
            var takesPictures = Environment.GetEnvironmentVariable("TOVIN_PICTURES") is { Length: > 0 };
            return new(takesPictures ? null : test.TestDisplayName, string.Join(
                ' ',
                Environment.GetEnvironmentVariable("TOVIN_TEST_PLACE"),
                method?.ReflectedType!.GetCustomAttribute<StaysAttribute>()?.place,
                method?.GetCustomAttribute<StaysAttribute>()?.place));
        }
    }

    public CultureInfo region => CultureInfo.GetCultureInfo(_parts["region"]);

    public TimeZoneInfo zone => TimeZoneInfo.FindSystemTimeZoneById(_parts["zone"]);

    public TimeSpan time => TimeSpan.Parse(_parts["time"], CultureInfo.InvariantCulture);

    public float zoom => float.Parse(_parts["zoom"], CultureInfo.InvariantCulture);

    public string textSize => _parts["text"];

    /// <summary>As TOVIN_TEST_PLACE takes it.</summary>
    public override string ToString() => string.Join(' ', _parts.Select(part => $"{part.Key}={part.Value}"));

    private static int Hash(string text) => BitConverter.ToUInt16(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}

/// <summary>Keeps a test, or those of a class, in one place, in the respects that are named as in TOVIN_TEST_PLACE.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Method)]
public sealed class StaysAttribute(string place, string because) : Attribute
{
    public string place { get; } = place;

    public string because { get; } = because;
}

/// <summary>Whoever reads of a failure must know where to look for it.</summary>
[AttributeUsage(AttributeTargets.Assembly)]
public sealed class NamesPlaceAttribute : BeforeAfterTestAttribute
{
    public override void After(MethodInfo methodUnderTest, IXunitTest test)
    {
        if (TestContext.Current.TestState?.Result == TestResult.Failed)
            TestContext.Current.TestOutputHelper?.WriteLine($"TOVIN_TEST_PLACE=\"{Place.current}\"");
    }
}
