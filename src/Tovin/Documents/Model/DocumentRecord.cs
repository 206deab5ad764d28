using System.Globalization;
using Avalonia.Media.Imaging;

namespace Tovin.Documents;

/// <summary>What the user's documents and the establishment's have in common. A record changes in place, so that its tile stays.</summary>
public abstract class DocumentRecord(Dictionary<string, object?> first)
{
    public const string KEY_ID = "id";
    public const string KEY_DESCRIPTION = "description";
    public const string KEY_EXTERNAL_URL = "external_url";
    public const string KEY_TEXT_CONTENT = "text_content";
    public const string KEY_CAMPUS_ID = "campus_id";
    public const string KEY_ESTABLISHMENT_ID = "establishment_id";
    public const string KEY_UPDATED_AT = "updated_at";

    public Signal onDataUpdatedAction { get; } = new();

    public string? id => Text(KEY_ID);

    public string? description => Text(KEY_DESCRIPTION);

    public string? externalUrl => Text(KEY_EXTERNAL_URL);

    public string? textContent => Text(KEY_TEXT_CONTENT);

    public int? campusId => Number(KEY_CAMPUS_ID);

    public DateTime updatedAt => Time(KEY_UPDATED_AT);

    /// <summary>The picture of a document that comes with the program.</summary>
    public Bitmap? tex { get; init; }

    internal Dictionary<string, object?> data { get; private set; } = first;

    public void UpdateData(Dictionary<string, object?> fresh)
    {
        data = fresh;
        onDataUpdatedAction.Raise();
    }

    /// <summary>None for an empty text too.</summary>
    protected string? Text(string key) => DicTools.GetValueString(data, key) is { Length: > 0 } text ? text : null;

    protected int? Number(string key) => DicTools.GetValue(data, key) == null ? null : DicTools.GetValueInt32(data, key);

    protected DateTime Time(string key) => DateTime.TryParse(Text(key), CultureInfo.InvariantCulture, out var time) ? time : DateTime.MinValue;
}
