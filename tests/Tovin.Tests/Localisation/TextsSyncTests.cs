/*
 * Checks how corrected texts are fetched, kept in a file and applied again at the next start. Sync
 * plays the server: it hands over an answer and returns the mark that the program sent with its
 * question. That mark shows what the program believes it has: the day of the build when nothing is
 * kept, otherwise the mark of the last bundle. File and preferences outlast a test, so each begins
 * with Forget.
 */
using Avalonia.Headless.XUnit;

namespace Tovin.Tests;

public class TextsSyncTests
{
    /// <summary>
    /// Takes the date alone and writes it with hyphens: "2001/01/01 10:00" would give "2001-01-01".
    /// </summary>
    private static readonly string BuildDay = Version.GetDate()[..10].Replace('/', '-');

    private static string CacheFile => AppPaths.GetFile(AppPaths.data, "TextsCache/bundle.json");

    [AvaloniaFact]
    public async Task New_texts_show_at_once_and_at_the_next_start_of_the_same_build()
    {
        Forget();
        Assert.Equal(BuildDay, await Sync("""{"texts": {"TS_A": {"fr": "corrigé"}}, "updated_at": "m1", "version": 7}"""));
        Assert.Equal("corrigé", L.Get("fr", "TS_A"));
        Assert.Equal(7, PlayerPrefs.GetInt("texts_version"));

        // Imitates a new start, where the packaged text is loaded first and the kept correction
        // has to go over it.
        L.LoadLocalisation("""{"TS_A": {"fr": "d'origine"}}""");
        TextsSync.ApplyCachedBundle();
        Assert.Equal("corrigé", L.Get("fr", "TS_A"));
        Assert.Equal("m1", await Sync(null));

        // A bundle kept by a build of another date must not cover that build's successor: it is
        // not applied, its file goes, and the question starts from the build day again.
        PlayerPrefs.SetString("texts_build", Version.GetVersionNumber() + " 2001/01/01 10:00");
        L.LoadLocalisation("""{"TS_A": {"fr": "d'origine"}}""");
        TextsSync.ApplyCachedBundle();
        Assert.Equal("d'origine", L.Get("fr", "TS_A"));
        Assert.False(File.Exists(CacheFile));
        Assert.Equal(BuildDay, await Sync(null));
    }

    [AvaloniaTheory]
    [InlineData(null)]
    [InlineData("""{"TS_B": {"fr": "x""")]
    public async Task A_lost_or_damaged_cache_is_asked_for_again(string? left)
    {
        Forget();
        // The version is no number here, and the bundle must be dealt with all the same.
        await Sync("""{"texts": {"TS_B": {"fr": "x"}}, "updated_at": "m1", "version": {}}""");

        File.Delete(CacheFile);
        // Null leaves the file deleted; the other row leaves one that breaks off in the middle.
        if (left is not null)
            File.WriteAllText(CacheFile, left);
        TextsSync.ApplyCachedBundle();

        Assert.Equal(BuildDay, await Sync(null));
    }

    /// <summary>
    /// Only a filled object under "texts" counts. For the other answers neither file nor mark may
    /// be written: with "m2" stored, the next question would begin after texts that never came.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("")]
    [InlineData("<html>")]
    [InlineData("""["TS_C"]""")]
    [InlineData("""{"texts": {}, "updated_at": "m2"}""")]
    [InlineData("""{"texts": ["TS_C"], "updated_at": "m2"}""")]
    [InlineData("""{"texts": "\u00zz", "updated_at": "m2"}""")]
    public async Task An_answer_without_texts_changes_nothing(string body)
    {
        Forget();

        await Sync(body);

        Assert.False(File.Exists(CacheFile));
        Assert.False(PlayerPrefs.HasKey("texts_updated_at"));
    }

    [AvaloniaTheory]
    [InlineData("Il te reste {0}, soit %SHARE%", true)]
    [InlineData("Il te reste {1}, soit %SHARE%", false)] // would end every start at an empty window
    [InlineData("Il te reste {0}, soit %SHARE% {", false)]
    [InlineData("Il te reste {0}", false)]
    public async Task A_correction_must_have_the_gaps_that_the_program_fills(string correction, bool isTaken)
    {
        Forget();
        // This text sets the gaps that a correction is measured against, {0} and %SHARE%.
        L.SetData("fr", "TS_D", "Reste : {0} (%SHARE%)");

        // With two dollar signs only doubled braces are filled in. The blanks between the closing
        // braces keep them from being read as such a pair.
        await Sync($$"""{"texts": {"TS_D": {"fr": "{{correction}}"} } }""");

        Assert.Equal(isTaken ? correction : "Reste : {0} (%SHARE%)", L.Get("fr", "TS_D"));
    }

    /// <summary>Gives the mark that was sent.</summary>
    private static async Task<string> Sync(string? answer)
    {
        var sent = "";
        // The callback stands for the request; a null answer brings no bundle.
        await TextsSync.SyncAsync(since =>
        {
            sent = since;
            return Task.FromResult(answer);
        });
        return sent;
    }

    private static void Forget()
    {
        File.Delete(CacheFile);
        foreach (var key in new[] { "texts_updated_at", "texts_version", "texts_build" })
            PlayerPrefs.DeleteKey(key);
        TextsSync.ApplyCachedBundle();
    }
}
