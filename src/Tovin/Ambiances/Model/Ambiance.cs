/*
 * Pairs an optional picture with an optional sound, given as ready assets or read from
 * dictionaries nested under their keys.
 */
namespace Tovin.Ambiances;

/// <summary>At most one picture and one sound, played together.</summary>
public sealed class Ambiance : AmbianceRecord<Ambiance>
{
    public const string KEY_IMAGE = "image";
    public const string KEY_SOUND = "sound";

    public Ambiance(string id, string? title, AmbianceAsset? image, AmbianceAsset? sound) : base(id, title) => (this.image, this.sound) = (image, sound);

    public Ambiance(Dictionary<string, object?> dic) : base(dic) => (image, sound) = (ReadAsset(dic, KEY_IMAGE), ReadAsset(dic, KEY_SOUND));

    public AmbianceAsset? image { get; private set; }

    public AmbianceAsset? sound { get; private set; }

    public bool HasImage => image != null;

    public bool HasSound => sound != null;

    /// <summary>
    /// Both are replaced together, null included, so a part missing from the fresh record
    /// disappears here as well.
    /// </summary>
    protected override void Take(Ambiance fresh) => (image, sound) = (fresh.image, fresh.sound);

    /// <summary>
    /// A value that is no dictionary counts as no asset.
    /// </summary>
    private static AmbianceAsset? ReadAsset(Dictionary<string, object?> dic, string key) =>
        DicTools.GetValue(dic, key) is Dictionary<string, object?> asset ? new AmbianceAsset(asset) : null;
}
