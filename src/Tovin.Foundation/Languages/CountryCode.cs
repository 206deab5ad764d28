/*
 * Holds a fixed table of languages and translates between culture names, ISO 639-1 codes and
 * SystemLanguage values. The finders scan the table from the top and return the first match or
 * null; the getters built on them replace null with a default. ReadList turns the lines of a
 * language list into records by culture name, and GetDefaultIndex chooses a starting place among
 * such records from the computer's language. The methods keep no state between calls.
 */
using System.Globalization;

namespace Tovin.Foundation;

/// <summary>The languages that the language list can name.</summary>
public static class CountryCode
{
    /// <summary>Where the language list lies in the program's project.</summary>
    public const string LANGS_PATH = "Assets/Texts/Langs.txt";

    /// <summary>
    /// The order decides lookups, because some records share a value and the first match wins. With
    /// pt-PT before pt-BR, both SystemLanguage.Portuguese and "pt" give pt-PT, and pt-BR is found
    /// only by its culture name. The three Chinese records share "zh" and "zh-CN", so either text
    /// gives SystemLanguage.Chinese; the other two are found only by their SystemLanguage value.
    /// </summary>
    private static readonly Country[] Countries =
    [
        new(SystemLanguage.German, "de", "deu", "de-DE", "Deutsch", "German"),
        new(SystemLanguage.English, "en", "eng", "en-US", "English", "English"),
        new(SystemLanguage.Spanish, "es", "spa", "es-ES", "Español", "Spanish"),
        new(SystemLanguage.French, "fr", "fra", "fr-FR", "Français", "French"),
        new(SystemLanguage.Italian, "it", "ita", "it-IT", "Italiano", "Italian"),
        new(SystemLanguage.Japanese, "ja", "jpn", "ja-JP", "日本語", "Japanese", false),
        new(SystemLanguage.Korean, "ko", "kor", "ko-KR", "한국의", "Korean", false),
        new(SystemLanguage.Dutch, "nl", "nld", "nl-NL", "Nederlands", "Dutch"),
        new(SystemLanguage.Polish, "pl", "pol", "pl-PL", "Polski", "Polish"),
        new(SystemLanguage.Portuguese, "pt", "por", "pt-PT", "Português", "Portuguese"),
        new(SystemLanguage.Russian, "ru", "rus", "ru-RU", "Pусский", "Russian", false),
        new(SystemLanguage.Swedish, "sv", "swe", "sv-SE", "Svenska", "Swedish"),
        new(SystemLanguage.Turkish, "tr", "tur", "tr-TR", "Türkçe", "Turkish"),
        new(SystemLanguage.Chinese, "zh", "zho", "zh-CN", "中文", "Chinese", false),
        new(SystemLanguage.ChineseSimplified, "zh", "zho", "zh-CN", "中文", "Chinese", false),
        new(SystemLanguage.ChineseTraditional, "zh", "zho", "zh-CN", "中文", "Chinese", false),
        new(SystemLanguage.Hungarian, "hu", "hun", "hu-HU", "Magyar", "Hungarian"),
        new(SystemLanguage.Romanian, "ro", "ron", "ro-RO", "Română", "Romanian"),
        new(SystemLanguage.Czech, "cs", "ces", "cs-CZ", "Čeština", "Czech"),
        new(SystemLanguage.Portuguese, "pt", "por", "pt-BR", "Português BR", "Brazilian"),
        new(SystemLanguage.Slovak, "sk", "slk", "sk-SK", "Slovenčina", "Slovak"),
        new(SystemLanguage.Finnish, "fi", "fin", "fi-FI", "Suomi", "Finnish"),
        new(SystemLanguage.Norwegian, "nn", "nno", "nn-NO", "Norsk", "Norwegian"),
        new(SystemLanguage.Danish, "da", "dan", "da-DK", "Dansk", "Danish"),
        new(SystemLanguage.Greek, "el", "ell", "el-GR", "ελληνικά", "Greek", false),
    ];

    /// <summary>
    /// Hands out the table itself, not a copy. Portuguese occurs twice, so m_eLang cannot serve as
    /// a unique key over these records.
    /// </summary>
    public static IReadOnlyList<Country> GetAllCountries() => Countries;

    /// <summary>One record for each font that is needed: one for all of Latin script, then the other languages.</summary>
    public static Country[] GetFontCountries() =>
        [new(SystemLanguage.Unknown, "LN", "LTN", "Latin", "Latin", "Latin"), .. Countries.Where(country => !country.m_bIsLatin)];

    /// <summary>The language of a culture name such as "fr-FR".</summary>
    public static Country? GetCountry(string sLanguageCulture) =>
        Array.Find(Countries, country => country.m_sLanguageCulture == sLanguageCulture);

    /// <summary>
    /// Null for a value without a record, such as Unknown.
    /// </summary>
    public static Country? GetCountry(SystemLanguage eLang) =>
        Array.Find(Countries, country => country.m_eLang == eLang);

    /// <summary>
    /// The comparison is exact: "de" finds German, while "DE" and "de-DE" find nothing.
    /// </summary>
    public static Country? GetCountryFromISO6391(string sId) => Array.Find(Countries, country => country.m_sLanguageISO6391 == sId);

    /// <summary>
    /// Going there and back can change the culture: "pt-BR" gives Portuguese, for which
    /// GetLanguageCulture returns "pt-PT".
    /// </summary>
    public static SystemLanguage GetSystemLanguage(string sLanguageCulture) => GetCountry(sLanguageCulture)?.m_eLang ?? SystemLanguage.Unknown;

    public static SystemLanguage GetSystemLanguageFromISO6391(string sId) => GetCountryFromISO6391(sId)?.m_eLang ?? SystemLanguage.Unknown;

    /// <summary>
    /// A value without a record gives an empty text, so callers need not expect null.
    /// </summary>
    public static string GetLanguageCulture(SystemLanguage eLang) => GetCountry(eLang)?.m_sLanguageCulture ?? "";

    public static string GetLanguageISO6391(SystemLanguage eLang) => GetCountry(eLang)?.m_sLanguageISO6391 ?? "";

    /// <summary>
    /// A language without a record counts as Latin, which agrees with GetFontCountries, where the
    /// Latin record carries Unknown.
    /// </summary>
    public static bool IsLatinLanguage(SystemLanguage eLang) => GetCountry(eLang)?.m_bIsLatin ?? true;

    /// <summary>The languages of a list with one culture name a line. Other lines are passed over.</summary>
    public static IEnumerable<Country> ReadList(string text) => text.Split(['\r', '\n']).Select(GetCountry).OfType<Country>();

    /// <summary>The place of the computer's language among some, else that of English, else the first.</summary>
    public static int GetDefaultIndex(IEnumerable<Country> languages)
    {
        // The codes keep the order of the given languages, so a place found here is also the place
        // in the caller's sequence.
        var codes = languages.Select(language => language.m_sLanguageISO6391).ToList();
        // Only the language part is compared, not the region: a computer set to de-AT finds de-DE.
        // When two records share a code, the earlier one is taken.
        var device = codes.IndexOf(CultureInfo.CurrentUICulture.TwoLetterISOLanguageName);
        // IndexOf gives -1 when English is missing too, and Max turns that into 0. An empty
        // sequence also gives 0, so the caller must make sure there is an entry before using the
        // result as an index.
        return device >= 0 ? device : Math.Max(0, codes.IndexOf("en"));
    }
}
