using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Tovin.Localisation;

/// <summary>Every text that the user sees, by text id and language.</summary>
public static partial class L
{
    private const string LanguageKey = "language";
    private const string FamiliarKey = "familiar";
    private const string Placeholder = "INSERT TEXT";

    private static readonly Country English = CountryCode.GetCountry(SystemLanguage.English)!;
    private static readonly Dictionary<string, Dictionary<string, string>> Texts = new(StringComparer.OrdinalIgnoreCase);
    private static readonly HashSet<string> Missing = [];

    internal static readonly InterfaceDelegate<ITextLocalizer> Listeners = new();

    /// <summary>Raised with each id that was asked for and has no text.</summary>
    public static event Action<string>? onMissing;

    /// <summary>The languages of the packaged list, in its order.</summary>
    public static IReadOnlyList<Country> AvailableLanguages { get; } =
        [.. CountryCode.ReadList(Encoding.UTF8.GetString(PackagedFiles.Read("Texts/Langs.txt")))];

    /// <summary>Place of the current language among the available ones, -1 for none.</summary>
    public static int CurrentLanguageIdx { get; private set; } = CountryCode.GetDefaultIndex(AvailableLanguages);

    public static Country CurrentLanguage =>
        CurrentLanguageIdx >= 0 && CurrentLanguageIdx < AvailableLanguages.Count ? AvailableLanguages[CurrentLanguageIdx] : English;

    public static int nLanguageCount => AvailableLanguages.Count;

    /// <summary>The three letters of the current language.</summary>
    public static string CultureISOCode => CurrentLanguage.m_sThreeLetterISOLanguageName;

    public static Country GetLanguagateAt(int index) => AvailableLanguages[index];

    /// <summary>Whether there is a language of this two-letter code.</summary>
    public static bool IsLanguageEnabled(string code) => IndexOf(language => language.m_sLanguageISO6391 == code) >= 0;

    /// <summary>What a font must have to show every text.</summary>
    public static List<char> GetAllCharacters() => [.. Texts.Values.SelectMany(texts => texts.Values).SelectMany(text => text).Distinct()];

    /// <summary>The text of an id in the current language, or the id in double square brackets.</summary>
    public static string Get(string id) => GetData(CurrentLanguage, id);

    /// <summary>The text of an id in the language of a two-letter code, if there is such a language.</summary>
    public static string Get(string langCode, string id) =>
        GetData(AvailableLanguages.FirstOrDefault(language => language.m_sLanguageISO6391 == langCode) ?? CurrentLanguage, id);

    public static string GetData(Country language, string id) => Find(language, id) ?? ReportMissing(ToKey(id));

    /// <summary>Whether <see cref="Get(string)"/> has a text for the id.</summary>
    public static bool HasKey(string? id) => Find(CurrentLanguage, id) is not null;

    /// <summary>Whether French says "vous" to the user. While English is shown, what there is in French only goes by the last choice.</summary>
    public static bool isFormal => CurrentLanguage.m_eLang switch
    {
        SystemLanguage.French => true,
        SystemLanguage.Russian => false,
        _ => !isFamiliarStored,
    };

    /// <summary>Whether French is to be the familiar one, also while English is shown.</summary>
    internal static bool isFamiliarStored => PlayerPrefs.GetString(FamiliarKey, "1") == "1";

    /// <summary>Sets the language that the user chose last; at first familiar French, whatever the system speaks.</summary>
    public static void RestoreLanguage() => SetLanguage(
        PlayerPrefs.GetString(LanguageKey, "1") != "1" ? SystemLanguage.English
        : isFamiliarStored ? SystemLanguage.Russian
        : SystemLanguage.French);

    /// <summary>Written at once: the choice must hold even if the program is killed right after it.</summary>
    internal static void StoreLanguage(bool isFrench, bool isFamiliar)
    {
        PlayerPrefs.SetString(LanguageKey, isFrench ? "1" : "0");
        PlayerPrefs.SetString(FamiliarKey, isFamiliar ? "1" : "0");
        PlayerPrefs.Save();
    }

    public static void SetLanguage(SystemLanguage language) => SetLanguage(IndexOf(country => country.m_eLang == language));

    /// <summary>By its two-letter code.</summary>
    public static void SetLanguage(string code) => SetLanguage(IndexOf(country => country.m_sLanguageISO6391 == code));

    public static void SetLanguage(Country country) => SetLanguage(IndexOf(other => ReferenceEquals(other, country)));

    /// <summary>The computer's language, else English.</summary>
    public static void SetDefaultLanguage() => SetLanguage(CountryCode.GetDefaultIndex(AvailableLanguages));

    /// <summary>Tells every listener, also when the language stays the same: its texts may be new.</summary>
    public static void SetLanguage(int index)
    {
        CurrentLanguageIdx = index;
        foreach (var listener in Listeners)
            listener.OnLanguageChanged();
    }

    /// <summary>The listener is held weakly.</summary>
    public static void AddTextLocalizerListener(ITextLocalizer listener) => Listeners.AddListener(listener);

    /// <summary>Listens until the lifetime ends. Screens and popups that are localizers are added by their base.</summary>
    public static void AddTextLocalizerListener(ITextLocalizer listener, Lifetime lifetime)
    {
        AddTextLocalizerListener(listener);
        lifetime.OnEnd(() => RemoveTextLocalizerListener(listener));
    }

    public static void RemoveTextLocalizerListener(ITextLocalizer listener) => Listeners.RemoveListener(listener);

    /// <summary>Loads all text documents that come with the program.</summary>
    public static void LoadPackagedTexts()
    {
        foreach (var file in PackagedFiles.GetNames("Texts").Where(file => file.EndsWith(".json", StringComparison.Ordinal)))
            LoadPackagedTexts(PackagedFiles.Read(file));
    }

    /// <summary>Loads packaged documents of any form, by their paths.</summary>
    public static void LoadLocalisationFile(params IEnumerable<string> names) =>
        LoadLocalisation(names.Select(name => Encoding.UTF8.GetString(PackagedFiles.Read(name))));

    /// <summary>Adds the texts of a document; they replace those that are there. Shown texts follow at the next <see cref="SetLanguage(int)"/>.</summary>
    public static void LoadLocalisation(params IEnumerable<string> jsonFiles)
    {
        foreach (var json in jsonFiles)
            ParseNode(JSON.Deserialize(json), null);
    }

    /// <summary>Stores one text for the language of a two-letter code.</summary>
    public static void SetData(string lang, string id, string val)
    {
        if (!Texts.TryGetValue(lang, out var texts))
            Texts[lang] = texts = new(StringComparer.OrdinalIgnoreCase);
        if (val.Contains('\n'))
            val = LineBreakPadding().Replace(val, "\n").Replace("\\\n", "\n");
        texts[ToKey(id)] = val.Trim();
    }

    /// <summary>
    /// The program's own documents hold nothing but ids with their translations, and every start waits for them:
    /// the platform's reader takes a quarter of the time that <see cref="LoadLocalisation"/> needs.
    /// </summary>
    private static void LoadPackagedTexts(byte[] json)
    {
        var reader = new Utf8JsonReader(json);
        var id = "";
        var lang = "";
        while (reader.Read())
        {
            if (reader.TokenType == JsonTokenType.String)
                SetData(lang, id, reader.GetString()!);
            else if (reader.TokenType == JsonTokenType.PropertyName && reader.CurrentDepth == 1)
                id = reader.GetString()!;
            else if (reader.TokenType == JsonTokenType.PropertyName)
                lang = reader.GetString()!;
        }
    }

    private static string? Find(Country language, string? id)
    {
        if (string.IsNullOrEmpty(id) || !Texts.TryGetValue(language.m_sLanguageISO6391, out var texts) || !texts.TryGetValue(ToKey(id), out var text))
            return null;
        if (language != English && text is "" or Placeholder)
            return Find(English, id);
        return text.Length > 0 ? text : null;
    }

    private static int IndexOf(Predicate<Country> isWanted) => AvailableLanguages.ToList().FindIndex(isWanted);

    private static string ToKey(string id) => id.Replace('.', '_');

    private static string ReportMissing(string id)
    {
        if (Missing.Add(id))
            AppLog.Warning($"[Texts] No text for \"{id}\" in \"{CurrentLanguage.m_sLanguageISO6391}\".");
        onMissing?.Invoke(id);
        return $"[[{id}]]";
    }

    /// <summary>An object whose members are all plain holds the translations of the name that it stands under; any other one only groups.</summary>
    internal static void ParseNode(object? node, string? parentKey)
    {
        if (node is List<object?> items)
        {
            items.ForEach(ParseItem);
        }
        else if (node is Dictionary<string, object?> members)
        {
            var isTranslation = parentKey is not null && !members.Values.Any(value => value is List<object?> or Dictionary<string, object?>);
            foreach (var (name, value) in members)
            {
                if (!isTranslation)
                    ParseNode(value, name);
                else if (value is string text)
                    Replace(name, parentKey!, text);
            }
        }
    }

    private static void ParseItem(object? node)
    {
        if (node is not Dictionary<string, object?> item)
        {
            AppLog.Warning("Localisation error : item not dictionary");
            return;
        }
        if (!item.TryGetValue("ID", out var idValue))
        {
            AppLog.Warning("Localisation error : missing ID");
            return;
        }
        if (idValue is not string id)
        {
            AppLog.Warning("Localisation error : ID not string");
            return;
        }
        foreach (var (name, value) in item.Where(member => member.Key != "ID"))
        {
            if (value is string text)
                Replace(name, id, text);
            else
                AppLog.Warning($"Localisation error : value ({name}) not string");
        }
    }

    /// <summary>With other placeholders than the text before it, a new one would fail wherever the program fills them in.</summary>
    private static void Replace(string lang, string id, string val)
    {
        if (Texts.TryGetValue(lang, out var texts) && texts.TryGetValue(ToKey(id), out var former) && !GetGaps(val).SetEquals(GetGaps(former)))
            AppLog.Warning($"[Texts] \"{id}\" in \"{lang}\" is left out: it has other placeholders than \"{former}\".");
        else
            SetData(lang, id, val);
    }

    private static HashSet<string> GetGaps(string text) => [.. Gap().Matches(text).Select(match => match.Value)];

    /// <summary>{0}, %NAME% and $name. A brace alone fails too.</summary>
    [GeneratedRegex(@"\{\d+[^{}]*\}|[{}]|%\w+%|\$[a-zA-Z]+")]
    private static partial Regex Gap();

    /// <summary>Blanks around a line break, except before a bullet, whose indentation counts.</summary>
    [GeneratedRegex(@"[ \t]*\n(?![ \t]*•)[ \t]*")]
    private static partial Regex LineBreakPadding();
}
