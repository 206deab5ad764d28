using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>The recipients that the user has saved for each type of alert.</summary>
public sealed class AlertRecipientDefaults
{
    private readonly Dictionary<string, List<string>> _byType = [];

    public AlertRecipientDefaults(Dictionary<string, object?> data)
    {
        foreach (var item in data.NeedList("items", item => item))
        {
            if (DicTools.GetValueString(item, "type") is { Length: > 0 } type)
                _byType[type] = [.. (DicTools.GetValueListAsStringArray(item, "recipient_ids") ?? []).OfType<string>()];
        }
    }

    public List<string>? ForType(string type) => _byType.GetValueOrDefault(type);
}

/// <summary>
/// Who is ticked in advance for a type of alert: the saved recipients, and every contact who came after they were saved.
/// For that the device remembers who was on the list then.
/// </summary>
public sealed class AlertDefaultSelection(Account account, string type)
{
    private const char SEPARATOR = ',';

    private readonly string _key = $"{account.KeyOf("alert_defaults_known")}_{type}";

    /// <summary>Everybody, where nothing is saved or the server has not told it.</summary>
    public HashSet<string> PreChecked(IEnumerable<Referent> referents, AlertRecipientDefaults? defaults)
    {
        var ids = referents.Select(referent => referent.Id);
        if (defaults?.ForType(type) is not [_, ..] saved)
            return [.. ids];
        var known = LoadKnown();
        return [.. ids.Where(id => saved.Contains(id) || known?.Contains(id) == false)];
    }

    public void RememberKnown(IEnumerable<Referent> referents)
    {
        PlayerPrefs.SetString(_key, string.Join(SEPARATOR, referents.Select(referent => referent.Id)));
        PlayerPrefs.Save();
    }

    private string[]? LoadKnown() => PlayerPrefs.HasKey(_key) ? PlayerPrefs.GetString(_key).Split(SEPARATOR) : null;
}
