using Tovin.Foundation;
using Tovin.Toolbox.Files;
using Tovin.Toolbox.Global;
using Tovin.Toolbox.Objects;

namespace Tovin.Toolbox.Languages;

/// <summary>A store of texts that come in files of "key;value" lines, some for each language. Only the current language is in memory.</summary>
public sealed class LanguageManager : Singleton<LanguageManager>
{
    private readonly Func<string, string?> _readResource;
    private readonly Country[] m_availableLanguages;
    private readonly List<string>[] m_sTextFilesPerLanguage;
    private readonly Dictionary<string, string> m_localizedTexts = [];

    /// <summary>Reads from the files that are packaged with the running program.</summary>
    public LanguageManager() : this(path => Addresses.ToText(Addresses.ReadPackagedText(path))?.TrimStart('\uFEFF'))
    {
    }

    /// <param name="readResource">Gives the text of a path without its ending, or none.</param>
    public LanguageManager(Func<string, string?> readResource)
    {
        _readResource = readResource;
        var list = readResource("Texts/Langs");
        if (list == null)
            AppLog.Error("Language Manager : the file 'Langs' has not been found in any 'Resources/Texts/' folder !");
        m_availableLanguages = [.. CountryCode.ReadList(list ?? "")];
        m_sTextFilesPerLanguage = Array.ConvertAll(m_availableLanguages, _ => new List<string>());
    }

    public interface ILanguageChanged
    {
        void OnLanguageChanged();
    }

    /// <summary>The places of the keys that <see cref="GetTime"/> takes.</summary>
    public enum TimeUnitTextId { Days, Day, Hours, Hour, Minutes, Minute, Seconds, Second }

    public static int timeUnitTextIdCount { get; } = Enum.GetValues<TimeUnitTextId>().Length;

    public InterfaceDelegate<ILanguageChanged> m_onLanguageChangedEvent { get; } = new();

    public int nCurrentLanguageIndex { get; private set; }

    public int nLanguageCount => m_availableLanguages.Length;

    /// <summary>None without a language list.</summary>
    public Country? currentLanguage => m_availableLanguages.ElementAtOrDefault(nCurrentLanguageIndex);

    public Country this[int nLanguageIndex] => m_availableLanguages[nLanguageIndex];

    /// <param name="sLanguageCode">A culture name, such as "fr-FR".</param>
    public void AddTextFile(string sLanguageCode, string sFileResourcePath)
    {
        var index = IndexOf(sLanguageCode);
        if (index < 0)
        {
            AppLog.Error($"Language Manager : language code '{sLanguageCode}' is not an available language code.\n"
                + $"This error happened while registering file at path '{sFileResourcePath}'.");
            return;
        }
        if (m_sTextFilesPerLanguage[index].Contains(sFileResourcePath))
            return;
        m_sTextFilesPerLanguage[index].Add(sFileResourcePath);
        if (index == nCurrentLanguageIndex)
            Merge(sFileResourcePath);
    }

    /// <summary>-1 stands for the default language.</summary>
    public void SetLanguage(int nLanguageIndex)
    {
        if (nLanguageIndex == -1)
            SetDefaultLanguage();
        else
            SetAndLoadLanguage(nLanguageIndex);
    }

    public void SetLanguage(string sLanguageCode) => SetAndLoadLanguage(IndexOf(sLanguageCode));

    public void SetLanguage(SystemLanguage systemLanguage) =>
        SetAndLoadLanguage(Array.FindIndex(m_availableLanguages, language => language.m_eLang == systemLanguage));

    public void SetDefaultLanguage() => SetAndLoadLanguage(CountryCode.GetDefaultIndex(m_availableLanguages));

    public void SetLanguageToNextAvailable() => SetAndLoadLanguage((nCurrentLanguageIndex + 1) % Math.Max(1, nLanguageCount));

    public void SetLanguageToPreviousAvailable() => SetAndLoadLanguage((nCurrentLanguageIndex + nLanguageCount - 1) % Math.Max(1, nLanguageCount));

    /// <summary>A place without a language changes nothing.</summary>
    public void SetAndLoadLanguage(int nLanguageIndex)
    {
        if (nLanguageIndex == nCurrentLanguageIndex || nLanguageIndex < 0 || nLanguageIndex >= nLanguageCount)
            return;
        nCurrentLanguageIndex = nLanguageIndex;
        ReloadTexts();
    }

    public void ReloadTexts()
    {
        LoadCurrentLanguage();
        foreach (var listener in m_onLanguageChangedEvent)
            listener.OnLanguageChanged();
    }

    public void LoadCurrentLanguage()
    {
        m_localizedTexts.Clear();
        m_sTextFilesPerLanguage.ElementAtOrDefault(nCurrentLanguageIndex)?.ForEach(Merge);
    }

    public bool HasStringKey(string sKey) => m_localizedTexts.ContainsKey(sKey);

    public string GetString(string sKey)
    {
        if (m_localizedTexts.TryGetValue(sKey, out var text))
            return text;
        AppLog.Warning($"Language manager : key '{sKey}' not found for language '{currentLanguage?.m_sLanguageCulture}'.");
        return "";
    }

    /// <summary>A duration in its largest unit, and in the next one unless that is 0.</summary>
    /// <param name="sTimeUnitKeys">In the order of <see cref="TimeUnitTextId"/>.</param>
    public string GetTime(uint nTimeInSeconds, string[] sTimeUnitKeys, string sSeparator, string? sNumbersFont = null)
    {
        GlobalTools.ConvertTime(nTimeInSeconds, out var days, out var hours, out var minutes, out var seconds);
        uint[] counts = [days, hours, minutes, seconds];
        var main = Array.FindIndex(counts, count => count > 0) is >= 0 and var first ? first : counts.Length - 1;
        return counts.ElementAtOrDefault(main + 1) > 0 ? $"{Write(main)} {Write(main + 1)}" : Write(main);

        string Write(int unit) =>
            (string.IsNullOrEmpty(sNumbersFont) ? $"{counts[unit]}" : $"<font=\"{sNumbersFont}\">{counts[unit]}</font>")
            + sSeparator + GetString(sTimeUnitKeys[2 * unit + (counts[unit] < 2 ? 1 : 0)]);
    }

    private int IndexOf(string culture) => Array.FindIndex(m_availableLanguages, language => language.m_sLanguageCulture == culture);

    /// <summary>The first line is a header. Of a repeated key the first value stays.</summary>
    private void Merge(string path)
    {
        var text = _readResource(path);
        if (text == null)
            AppLog.Error($"Language Manager : Resource not found at path '{path}' .");
        foreach (var line in (text ?? "").Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1))
        {
            if (line.Split(';') is not [var key, var value])
                AppLog.Error($"Language Manager : parsing a CSV file resulted in a parsing error with line '{line}'.");
            else if (key == "")
                AppLog.Error($"Language Manager : empty localization key found while parsing '{line}'.");
            else if (!m_localizedTexts.TryAdd(key, value.Replace("\\n", "\n")))
                AppLog.Error($"Language manager : localization key '{key}' already registered.");
        }
    }
}
