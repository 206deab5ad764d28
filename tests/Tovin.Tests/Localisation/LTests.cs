/*
 * Checks how L reads text documents, falls back when a text is missing and reports the gap, and
 * how English dates are worded. The texts and the chosen language are shared by the whole process,
 * so each test works with ids of its own, and Dispose puts back the language that was set before.
 * The rows of Reads_a_text load one small document each and ask for one text.
 */
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

public sealed class LTests : IDisposable
{
    /// <summary>
    /// The test framework builds a new instance for each test and each row, so this is read before
    /// the test changes the language.
    /// </summary>
    private readonly int _language = L.CurrentLanguageIdx;

    public void Dispose() => L.SetLanguage(_language);

    /// <summary>
    /// The first value only names the case in the failure message. An id that differs in letter
    /// case, or has a dot for an underscore, finds the same text.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("blanks around", """{"LT_A": {"ru": "\n  Salut \t\n"}}""", "LT_A", "Salut")]
    [InlineData("a placeholder shows the English text", """{"LT_B": {"ru": "INSERT TEXT", "en": "Hello"}}""", "LT_B", "Hello")]
    [InlineData("so does an empty text", """{"LT_C": {"ru": " ", "en": "Hello"}}""", "LT_C", "Hello")]
    [InlineData("an empty text without English", """{"LT_D": {"ru": ""}}""", "LT_D", "[[LT_D]]")]
    [InlineData("a placeholder that is the English text", """{"LT_E": {"ru": "", "en": "INSERT TEXT"}}""", "LT_E", "INSERT TEXT")]
    [InlineData("a dot in the document", """{"LT.F.1": {"ru": "lundi"}}""", "LT_F_1", "lundi")]
    [InlineData("a dot in the question", """{"LT_G_1": {"ru": "mardi"}}""", "LT_G.1", "mardi")]
    [InlineData("another letter case", """{"LT_h": {"RU": "oui"}}""", "lt_H", "oui")]
    [InlineData("line breaks and bullets", """{"LT_I": {"ru": "un  \n  deux \n  • trois\\\nquatre"}}""", "LT_I", "un\ndeux \n  • trois\nquatre")]
    [InlineData("groups have no meaning", """{"x": {"y": {"LT_J": {"ru": "dedans"}}, "z": 1}}""", "LT_J", "dedans")]
    [InlineData("a list goes on after a broken item", """[1, {"ru": "x"}, {"ID": 3}, {"ID": "LT_K", "fr": 5, "ru": "bon"}]""", "LT_K", "bon")]
    [InlineData("no document", "not a document", "LT_L", "[[LT_L]]")]
    public void Reads_a_text(string what, string document, string id, string expected)
    {
        L.SetLanguage(SystemLanguage.Russian);

        L.LoadLocalisation(document);

        Assert.True(expected == L.Get(id), $"{what}: {L.Get(id)}");
        // A text that cannot be found comes back as its id in double brackets, and HasKey has to
        // agree. LT_D is in its document, but with nothing to show it counts as missing.
        Assert.Equal(!expected.StartsWith("[["), L.HasKey(id));
    }

    [AvaloniaFact]
    public void A_later_document_replaces_only_the_languages_that_it_holds()
    {
        L.LoadLocalisation("""{"LT_M": {"fr": "ancien", "en": "old"}}""");
        L.LoadLocalisation("""{"LT_M": {"en": "new"}}""");

        Assert.Equal(["ancien", "new"], new[] { L.Get("fr", "LT_M"), L.Get("en", "LT_M") });
    }

    [AvaloniaFact]
    public void English_dates_all_name_the_month_first()
    {
        L.LoadPackagedTexts();
        L.SetLanguage(SystemLanguage.English);
        var day = new DateTime(Clock.Now.Year, 3, 31, 12, 0, 0);
        var rule = new CalendarRecurrence(CalendarRecurrence.CreateNewDataDic());
        rule.SetUntil(day);

        // The second date lies in the next year, where the wording may differ; the month must
        // still come before the day.
        string[] texts = [AccessibilityLabels.SpokenDay(day), AccessibilityLabels.SpokenDay(day.AddYears(1)), AccessibilityLabels.LongDate(day)];

        Assert.All(texts, text => Assert.Contains("March 31", text));
        Assert.Contains("3/31/", rule.GetDisplayText());
    }

    [AvaloniaFact]
    public void A_missing_text_is_reported_and_stays_missing()
    {
        // The event outlives the test, so the handler is taken off again. That happens before the
        // checks below, whose own questions would otherwise be able to add to the list.
        var missing = new List<string>();
        L.onMissing += missing.Add;

        L.Get("LT.Nowhere");
        L.onMissing -= missing.Add;

        Assert.Equal(["LT_Nowhere"], missing);
        Assert.False(L.HasKey("LT_Nowhere"));
        Assert.Equal("sinon", LocText.GetOr("LT_Nowhere", "sinon"));
    }
}
