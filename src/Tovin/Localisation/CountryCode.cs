/*
 * Keeps a fixed table of languages with their codes, culture names and own names, and finds a row
 * by culture name or by SystemLanguage. Both searches run from the top, return the first match and
 * give null when there is none. L takes its English fallback from here and relies on that row
 * being present.
 */
namespace Tovin.Localisation;

/// <summary>The languages that the language list can name.</summary>
public static class CountryCode
{
    /// <summary>
    /// Order matters where a SystemLanguage stands twice, as Portuguese does. The Russian value has
    /// a second use: L.RestoreLanguage asks for it when the user wants familiar French.
    /// </summary>
    private static readonly Country[] Countries =
    [
        new(SystemLanguage.German, "de", "deu", "de-DE", "Deutsch"),
        new(SystemLanguage.English, "en", "eng", "en-US", "English"),
        new(SystemLanguage.Spanish, "es", "spa", "es-ES", "Español"),
        new(SystemLanguage.French, "fr", "fra", "fr-FR", "Français"),
        new(SystemLanguage.Italian, "it", "ita", "it-IT", "Italiano"),
        new(SystemLanguage.Japanese, "ja", "jpn", "ja-JP", "日本語"),
        new(SystemLanguage.Korean, "ko", "kor", "ko-KR", "한국의"),
        new(SystemLanguage.Dutch, "nl", "nld", "nl-NL", "Nederlands"),
        new(SystemLanguage.Polish, "pl", "pol", "pl-PL", "Polski"),
        new(SystemLanguage.Portuguese, "pt", "por", "pt-PT", "Português"),
        new(SystemLanguage.Russian, "ru", "rus", "ru-RU", "Русский"),
        new(SystemLanguage.Swedish, "sv", "swe", "sv-SE", "Svenska"),
        new(SystemLanguage.Turkish, "tr", "tur", "tr-TR", "Türkçe"),
        new(SystemLanguage.Chinese, "zh", "zho", "zh-CN", "中文"),
        new(SystemLanguage.Hungarian, "hu", "hun", "hu-HU", "Magyar"),
        new(SystemLanguage.Romanian, "ro", "ron", "ro-RO", "Română"),
        new(SystemLanguage.Czech, "cs", "ces", "cs-CZ", "Čeština"),
        new(SystemLanguage.Portuguese, "pt", "por", "pt-BR", "Português BR"),
        new(SystemLanguage.Slovak, "sk", "slk", "sk-SK", "Slovenčina"),
        new(SystemLanguage.Finnish, "fi", "fin", "fi-FI", "Suomi"),
        new(SystemLanguage.Norwegian, "nn", "nno", "nn-NO", "Norsk"),
        new(SystemLanguage.Danish, "da", "dan", "da-DK", "Dansk"),
        new(SystemLanguage.Greek, "el", "ell", "el-GR", "ελληνικά"),
    ];

    /// <summary>The language of a culture name such as "fr-FR".</summary>
    public static Country? GetCountry(string sLanguageCulture) =>
        Array.Find(Countries, country => country.m_sLanguageCulture == sLanguageCulture);

    /// <summary>
    /// Portuguese gives the pt-PT row, as it stands before pt-BR. The Brazilian one is reached only
    /// through its culture name, which must match exactly, case included.
    /// </summary>
    public static Country? GetCountry(SystemLanguage eLang) =>
        Array.Find(Countries, country => country.m_eLang == eLang);
}
