/*
 * Checks the text lookup, language switching and duration wording of LanguageManager. The shared
 * manager reads from a dictionary instead of files, and an absent path gives null. The constructor
 * adds five files in a fixed order, and the tests then switch language and look keys up.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Languages;

namespace Tovin.Toolbox.Tests.Languages;

public class LanguageManagerTests
{
    /// <summary>
    /// The plural precedes its singular, from the largest unit down. The French file maps each unit
    /// to itself, so results show which key was picked.
    /// </summary>
    private static readonly string[] Units = ["days", "day", "hours", "hour", "minutes", "minute", "seconds", "second"];

    private readonly LanguageManager _texts = new(new Dictionary<string, string>
    {
        ["Texts/Langs"] = "de-DE\r\nxx-XX\n\nfr-FR",
        ["de"] = "key;value\nhello;Hallo\\nWelt\nword\na;b;c\n;nameless\nlast;Ende",
        ["more"] = "header\nhello;Servus",
        ["fr"] = "header\nhello;Salut\n" + string.Join('\n', Units.Select(unit => $"{unit};{unit}")),
    }.GetValueOrDefault);

    public LanguageManagerTests()
    {
        // Order matters: "more" repeats "hello" for German after "de" has set it, and the first
        // text stays.
        foreach (var (language, file) in new[] { ("de-DE", "de"), ("de-DE", "more"), ("de-DE", "missing"), ("fr-FR", "fr"), ("fr", "de") })
            _texts.AddTextFile(language, file);
    }

    [Fact]
    public void Bad_lines_and_files_cost_only_themselves_and_languages_go_round()
    {
        // The header, a line without a separator and one with two separators give no text.
        Assert.Equal(["Hallo\nWelt", "Ende", "", "", ""], new[] { "hello", "last", "key", "word", "a" }.Select(_texts.GetString));

        _texts.SetLanguageToPreviousAvailable();
        Assert.Equal(("Salut", false), (_texts.GetString("hello"), _texts.HasStringKey("last")));
        // Greek is not listed, so French stays current.
        _texts.SetLanguage(SystemLanguage.Greek);
        Assert.Equal("fr-FR", _texts.currentLanguage!.m_sLanguageCulture);
        _texts.SetLanguageToNextAvailable();
        Assert.Equal("Hallo\nWelt", _texts.GetString("hello"));
    }

    [Fact]
    public void The_packaged_list_and_files_are_found_whatever_their_extension()
    {
        var texts = new LanguageManager();
        texts.AddTextFile("fr-FR", "Texts/fr");
        Assert.Equal((2, "Salut"), (texts.nLanguageCount, texts.GetString("hello")));
    }

    [Theory]
    [InlineData(90061, null, "1_day 1_hour")]
    [InlineData(172860, null, "2_days")]
    [InlineData(3600, null, "1_hour")]
    [InlineData(59, null, "59_seconds")]
    [InlineData(0, null, "0_second")]
    [InlineData(121, "Mono", "<font=\"Mono\">2</font>_minutes <font=\"Mono\">1</font>_second")]
    public void A_duration_has_one_or_two_units(uint seconds, string? font, string expected)
    {
        _texts.SetLanguage("fr-FR");
        Assert.Equal(expected, _texts.GetTime(seconds, Units, "_", font));
    }
}
