/*
 * Describes a media item, built either from a few known values or from a server record, whose kind
 * arrives as text. ParseKind and KindToString share one table of names, which the upload call also
 * uses to send the kind.
 */
namespace Tovin.Ambiances;

/// <summary>One sound or picture of the library.</summary>
public sealed class AmbianceAsset : AmbianceRecord<AmbianceAsset>
{
    public const string KEY_KIND = "kind";
    public const string KEY_URL = "url";
    public const string KEY_MIME = "mime";
    public const string KEY_DURATION = "duration";
    public const string KEY_FRAME_COUNT = "frame_count";
    public const string KEY_WIDTH = "width";
    public const string KEY_HEIGHT = "height";

    /// <summary>
    /// The address, duration and measures keep their defaults until Take brings them from another
    /// record.
    /// </summary>
    public AmbianceAsset(string id, Kind kind, string? title, string? mime) : base(id, title) => (this.kind, this.mime) = (kind, mime);

    public AmbianceAsset(Dictionary<string, object?> dic) : base(dic)
    {
        kind = ParseKind(DicTools.GetValueString(dic, KEY_KIND));
        url = DicTools.GetValueString(dic, KEY_URL);
        mime = DicTools.GetValueString(dic, KEY_MIME);
        duration = DicTools.GetValueFloat(dic, KEY_DURATION);
        frameCount = DicTools.GetValueInt32(dic, KEY_FRAME_COUNT);
        width = DicTools.GetValueInt32(dic, KEY_WIDTH);
        height = DicTools.GetValueInt32(dic, KEY_HEIGHT);
    }

    public enum Kind
    {
        /// <summary>
        /// Must stay 0: ParseKind falls back to the default value when no name matches.
        /// </summary>
        Unknown = 0,
        Sound = 1,
        ImageStatic = 2,
        ImageAnimated = 3,
    }

    public Kind kind { get; private set; }

    /// <summary>A whole address, or a path on the server.</summary>
    public string? url { get; private set; }

    public string? mime { get; private set; }

    public float duration { get; private set; }

    public int frameCount { get; private set; }

    public int width { get; private set; }

    public int height { get; private set; }

    /// <summary>The copy on this computer, once the cache has been asked for it.</summary>
    public string? localPath { get; internal set; }

    /// <summary>Where a built-in one lies inside the program.</summary>
    public string? packagedFile { get; init; }

    public bool IsImage => kind is Kind.ImageStatic or Kind.ImageAnimated;

    public bool IsSound => kind == Kind.Sound;

    /// <summary>
    /// Tries the name of each kind in turn: "image_static" gives ImageStatic, while null or a new
    /// name gives Unknown, which is neither image nor sound.
    /// </summary>
    public static Kind ParseKind(string? text) => Enum.GetValues<Kind>().FirstOrDefault(kind => KindToString(kind) == text);

    public static string KindToString(Kind kind) => kind switch
    {
        Kind.Sound => "sound",
        Kind.ImageStatic => "image_static",
        Kind.ImageAnimated => "image_animated",
        _ => "unknown",
    };

    /// <summary>
    /// localPath and packagedFile are not taken over, so a refresh from a record does not lose
    /// where the file lies on this computer.
    /// </summary>
    protected override void Take(AmbianceAsset fresh)
    {
        (kind, url, mime) = (fresh.kind, fresh.url, fresh.mime);
        (duration, frameCount, width, height) = (fresh.duration, fresh.frameCount, fresh.width, fresh.height);
    }
}
