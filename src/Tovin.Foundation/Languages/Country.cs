namespace Tovin.Foundation;

/// <summary>One language: its value, its ISO codes, its culture, its names, and whether it is written in Latin script.</summary>
public sealed record Country(
    SystemLanguage m_eLang,
    string m_sLanguageISO6391,
    string m_sThreeLetterISOLanguageName,
    string m_sLanguageCulture,
    string m_sNativeLanguageName,
    string m_sEnglishLanguageName,
    bool m_bIsLatin = true);

/// <summary>The languages by the numbers that settings and server know them by.</summary>
public enum SystemLanguage
{
    Chinese = 6,
    Czech = 7,
    Danish = 8,
    Dutch = 9,
    English = 10,
    Finnish = 13,
    French = 14,
    German = 15,
    Greek = 16,
    Hungarian = 18,
    Italian = 21,
    Japanese = 22,
    Korean = 23,
    Norwegian = 26,
    Polish = 27,
    Portuguese = 28,
    Romanian = 29,

    /// <summary>Holds French in the familiar register here.</summary>
    Russian = 30,
    Slovak = 32,
    Spanish = 34,
    Swedish = 35,
    Turkish = 37,
    ChineseSimplified = 40,
    ChineseTraditional = 41,
    Unknown = 43,
}
