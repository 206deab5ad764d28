using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.RegularExpressions;
using Tovin.Voice;

namespace Tovin.Tests;

/// <summary>
/// Sentences of a student's day, said as <c>espeak-ng</c> says them. What that reads wrong or in its own way, such as
/// abbreviations, times and English words, stands in <see cref="PhonemiserTests"/>.
/// </summary>
public partial class EverydayFrenchTests
{
    /// <summary>What a listener hardly hears: a vowel more or less open, a mute e, a glide for its vowel.</summary>
    private static readonly (string Sound, string Like)[] Alike =
    [
        ("œ\u0303", "ɛ\u0303"), ("ɑ\u0303", "A"), ("ɛ\u0303", "E"), ("ɔ\u0303", "O"),
        ("ɛ", "e"), ("ɔ", "o"), ("ɑ", "a"), ("œ", "ø"), ("ə", ""), ("j", "i"), ("ɥ", "y"), ("w", "u"), ("ɲ", "ni"),
    ];

    [Fact]
    public void One_sentence_in_a_hundred_may_hold_a_word_that_is_misread()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "espeak-ng is not installed.");
        var sentences = File.ReadAllLines(PathOf("EverydayFrench.txt"));
        var spoken = Speak(sentences);
        Assert.Equal(sentences.Length, spoken.Length);
        var misread = sentences.Zip(spoken, (sentence, sounds) => (sentence, ours: string.Concat(FrenchPhonemiser.TextToIpa(sentence)), sounds))
            .Where(said => Plain(said.ours) != Plain(said.sounds)).ToList();
        Assert.True(misread.Count <= sentences.Length / 100, string.Join('\n', misread));
    }

    /// <summary>Without stress, pauses, and the consonants that may link a word to the next.</summary>
    private static string Plain(string sounds)
    {
        sounds = Alike.Aggregate(Marks().Replace(sounds.Normalize(NormalizationForm.FormD), ""), (text, pair) => text.Replace(pair.Sound, pair.Like));
        return Link().Replace(Double().Replace(sounds, "$1"), "").Replace(" ", "");
    }

    /// <summary>A line for each sentence, which therefore goes without its pauses.</summary>
    private static string[] Speak(string[] sentences)
    {
        using var process = Process.Start(new ProcessStartInfo("espeak-ng", ["-v", "fr", "-q", "--ipa", "--stdin"])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            StandardInputEncoding = new UTF8Encoding(false),
            StandardOutputEncoding = Encoding.UTF8,
        })!;
        var output = process.StandardOutput.ReadToEndAsync();
        foreach (var sentence in sentences)
            process.StandardInput.WriteLine(Pauses().Replace(sentence, "") + ".");
        process.StandardInput.Close();
        return output.Result.Split('\n', StringSplitOptions.RemoveEmptyEntries);
    }

    private static string PathOf(string name, [CallerFilePath] string thisFile = "") => Path.GetFullPath(Path.Combine(thisFile, "../Files", name));

    [GeneratedRegex("[ˈˌː^$.,;:!?-]")]
    private static partial Regex Marks();

    [GeneratedRegex("[ztn]+ (?=[aeiouyøAEO])")]
    private static partial Regex Link();

    [GeneratedRegex(@"(.)\1+")]
    private static partial Regex Double();

    [GeneratedRegex(" ?[,;:.!?]")]
    private static partial Regex Pauses();
}
