/*
 * Reads the text documents packed into the program and collects what is wrong with them, so that
 * one run reports all faults together. The test walks through files and ids and watches for an id
 * that stands twice; FindFaults judges the translations of one id with the help of the two
 * patterns.
 */
using System.Text.RegularExpressions;
using Avalonia.Headless.XUnit;
using Avalonia.Platform;

namespace Tovin.Tests;

public partial class TextDocumentsTests
{
    [AvaloniaFact]
    public void Every_text_stands_in_three_registers_with_the_same_gaps_and_French_typography()
    {
        var faults = new List<string>();
        // Maps each id to the file that had it first. Letter case is ignored, as it is when L
        // looks up a text.
        var owners = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var file in AssetLoader.GetAssets(new Uri("avares://Tovin/Assets/Texts"), null).Where(file => file.AbsolutePath.EndsWith(".json")))
        {
            var name = Path.GetFileName(file.AbsolutePath);
            using var reader = new StreamReader(AssetLoader.Open(file));
            if (JSON.Deserialize(reader.ReadToEnd()) is not Dictionary<string, object?> texts)
            {
                faults.Add($"{name} cannot be read");
                continue;
            }
            foreach (var (id, translations) in texts)
            {
                if (!owners.TryAdd(id, name))
                    faults.Add($"{id} stands in {owners[id]} and {name}");
                // An entry that is not an object becomes null here, which FindFaults reports as
                // missing languages.
                faults.AddRange(FindFaults(translations as Dictionary<string, object?>).Select(fault => $"{name} {id}: {fault}"));
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
        // Without this, a folder in which no document is found would pass.
        Assert.NotEmpty(owners);
    }

    private static IEnumerable<string> FindFaults(Dictionary<string, object?>? translations)
    {
        string[] languages = ["fr", "ru", "en"];
        var texts = languages.Select(language => translations?.GetValueOrDefault(language) as string ?? "").ToArray();
        // The count catches a fourth language, the blank check a missing or empty one.
        if (translations?.Count != languages.Length || texts.Any(string.IsNullOrWhiteSpace))
            yield return "not exactly fr, ru and en";
        // Gaps are compared as sets, so a translation may reorder or repeat them: "{0} %A% {0}"
        // matches "%A% {0}".
        if (texts.Select(text => string.Join(' ', Gap().Matches(text).Select(gap => gap.Value).Distinct().Order())).Distinct().Count() > 1)
            yield return "different gaps";
        // Takes fr and ru; a text that both share is reported once.
        foreach (var text in texts.Take(2).Distinct().Where(text => BadFrench().IsMatch(text)))
            yield return $"typography: {text}";
    }

    [GeneratedRegex(@"\{\d\}|%[A-Z0-9]+%|\$n\b")]
    private static partial Regex Gap();

    /// <summary>A plain blank, or none, before a mark that takes a no-break one; a plain blank in "15 h 30"; a typewriter's apostrophe or dots.</summary>
    [GeneratedRegex(@"[^\u00a0?!][?!;»]|[^\u00a0]:(\s|$)|«[^\u00a0]|\d (h|min|%)\b|\bh \d|'|\.\.\.")]
    private static partial Regex BadFrench();
}
