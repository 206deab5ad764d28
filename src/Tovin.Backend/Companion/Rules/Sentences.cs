using System.Globalization;
using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>
/// All that the companion can say, from <c>sentences.txt</c>. Each turn takes the next line of a list,
/// so a line of a list of ten does not come back within ten turns.
/// </summary>
readonly partial struct Sentences(bool isFormal, int turn)
{
    private static readonly Dictionary<string, List<string>> Lists = Read();

    public string One(string list, params object[] values)
    {
        var lines = Lists[list];
        var line = lines[turn % lines.Count];
        return string.Format(CultureInfo.InvariantCulture, isFormal ? FrenchText.Vous(line) : FrenchText.Tu(line), values);
    }

    public string Propose(string action, params object[] values) => One("proposal", One(action, values));

    public string Done(string action, string title) => One("done", One($"{action} done", title));

    /// <summary>Says what an order lacks, and how to give it.</summary>
    public string AskFor(string missing, params object[] values) => One("ask", One($"missing {missing}", values), One($"hint {missing}"));

    private static Dictionary<string, List<string>> Read()
    {
        using var reader = new StreamReader(typeof(Sentences).Assembly.GetManifestResourceStream("sentences.txt")!);
        var (lists, current) = (new Dictionary<string, List<string>>(), new List<string>());
        while (reader.ReadLine() is { } line)
        {
            if (line.StartsWith("= ", StringComparison.Ordinal))
                lists.Add(line[2..], current = []);
            else if (line is [not '#', ..])
                current.Add(BreakingBlanks().Replace(line, "\u00A0"));
        }
        return lists;
    }

    /// <summary>French sets a blank before these signs, at which no line may break.</summary>
    [GeneratedRegex(" (?=[?!:;»])|(?<=«) ")]
    private static partial Regex BreakingBlanks();
}
