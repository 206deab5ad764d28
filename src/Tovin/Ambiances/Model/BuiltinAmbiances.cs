/*
 * Turns catalogue entries into ordinary Ambiance and AmbianceAsset records, and links a built-in
 * asset's id to the id of the user's uploaded copy. BuildLibrary drops the entries with such a
 * link and puts the rest before the user's own records. The link lies in the preferences, but it
 * counts only while the account's AmbianceAssets holds a record with the stored id. The answers
 * therefore depend on how much of that list has been fetched. The class itself holds no state.
 */
using Tovin.Accounts;
using static Tovin.Ambiances.AmbianceAsset;

namespace Tovin.Ambiances;

/// <summary>Makes ordinary records of the catalogue's entries, and remembers which of them a user has a copy of at the server.</summary>
public static class BuiltinAmbiances
{
    public const string CARDIAC_IMG_ID = "builtin_cardiac_coherence_gif";
    public const string CARDIAC_SND_ID = "builtin_cardiac_coherence_audio";
    public const string CALM_IMG_ID = "builtin_calm_nothing_gif";
    public const string CALM_SND_ID = "builtin_calm_nothing_audio";
    public const string HEART_QUARANTINE_IMG_ID = "builtin_heart_quarantine_gif";
    public const string RELAXATION_IMG_ID = "builtin_relaxation_gif";
    public const string PLEASE_CALM_MY_MIND_SND_ID = "builtin_please_calm_my_mind_audio";
    public const string SOOTHING_RELAXATION_SND_ID = "builtin_soothing_relaxation_audio";
    public const string HARMONY_RELAXATION_TUNES_SND_ID = "builtin_harmony_relaxation_tunes_audio";

    /// <summary>
    /// The prefix is compared by exact case, and null gives false. The popup that plays a single
    /// asset relies on this to withhold its delete button.
    /// </summary>
    public static bool IsBuiltin(string? ambianceId) => ambianceId?.StartsWith("builtin_", StringComparison.Ordinal) == true;

    public static bool IsBuiltinAssetId(string? assetId) => IsBuiltin(assetId);

    /// <summary>
    /// An entry with the id "builtin_calm_nothing" gets a picture "builtin_calm_nothing_gif" and a
    /// sound "builtin_calm_nothing_audio", the form that the constants above have. The title goes
    /// to Build untranslated, because Build looks it up itself.
    /// </summary>
    public static Ambiance GetComposition(AmbianceCatalog.Composition entry) => new(
        entry.id,
        LocText.GetOr(entry.title, entry.title),
        Build(new(entry.id + "_gif", Kind.ImageAnimated, entry.title, entry.gifFile)),
        Build(new(entry.id + "_audio", Kind.Sound, entry.title, entry.audioFile)));

    /// <summary>The user's sounds and pictures, each after the built-in ones of which the user has no copy and no namesake.</summary>
    public static void BuildLibrary(AmbianceCatalog catalog, Account account, out List<AmbianceAsset> sounds, out List<AmbianceAsset> images)
    {
        var userAssets = account.Get<AmbianceAssets>();
        // ToLookup runs through the entries at once and gives an empty sequence for a missing key,
        // so a catalogue without sounds needs no special case. What is not a sound counts as a
        // picture.
        var offered = catalog.libraryAssets.Where(entry => GetUploadedServerId(entry.id, account) == null).Select(Build).ToLookup(asset => asset.IsSound);
        sounds = Join(offered[true], userAssets.GetByKind(Kind.Sound));
        images = Join(offered[false], userAssets.GetAllImages());

        // Build has already localised the titles, so namesakes are found by the text that the user
        // sees, with exact case: "Rain" hides "Rain" but not "rain".
        static List<AmbianceAsset> Join(IEnumerable<AmbianceAsset> builtin, List<AmbianceAsset> own) =>
            [.. builtin.Where(asset => !own.Exists(other => other.title == asset.title)), .. own];
    }

    /// <summary>The id of the user's copy of a built-in asset, as long as that copy is in the user's library.</summary>
    public static string? GetUploadedServerId(string builtinId, Account account)
    {
        var (userAssets, legacyKey) = (account.Get<AmbianceAssets>(), GetLegacyKey(builtinId));
        // A stored id whose record is gone from the library finds nothing here, so a deleted copy
        // brings the built-in asset back on offer.
        if (userAssets.GetAssetFromId(PlayerPrefs.GetString(account.KeyOf(legacyKey))) is { } copy)
            return copy.id;
        // The old key belongs to no particular user. Its id is taken over only if this account's
        // library has it; otherwise the key stays as it is.
        if (userAssets.GetAssetFromId(PlayerPrefs.GetString(legacyKey)) is not { } earlier)
            return null;
        PlayerPrefs.DeleteKey(legacyKey);
        SetUploadedServerId(builtinId, earlier.id, account);
        return earlier.id;
    }

    public static void SetUploadedServerId(string builtinId, string serverId, Account account)
    {
        // A link needs a user id above 0 and an id from the server; without them nothing is
        // written.
        if (account.userId <= 0 || serverId == "")
            return;
        PlayerPrefs.SetString(account.KeyOf(GetLegacyKey(builtinId)), serverId);
        PlayerPrefs.Save();
    }

    private static AmbianceAsset Build(AmbianceCatalog.Asset entry)
    {
        var mime = entry.kind switch
        {
            Kind.Sound => "audio/mpeg",
            Kind.ImageStatic => "image/png",
            Kind.ImageAnimated => "image/gif",
            _ => "application/octet-stream",
        };
        return new AmbianceAsset(entry.id, entry.kind, LocText.GetOr(entry.title, entry.title), mime) { packagedFile = "Ambiances/" + entry.file };
    }

    /// <summary>The preference from before each user had one.</summary>
    private static string GetLegacyKey(string builtinId) => builtinId switch
    {
        CARDIAC_IMG_ID => "BuiltinCardiacImageServerId",
        CARDIAC_SND_ID => "BuiltinCardiacAudioServerId",
        CALM_IMG_ID => "BuiltinCalmImageServerId",
        CALM_SND_ID => "BuiltinCalmAudioServerId",
        HEART_QUARANTINE_IMG_ID => "BuiltinHeartQuarantineImageServerId",
        RELAXATION_IMG_ID => "BuiltinRelaxationImageServerId",
        PLEASE_CALM_MY_MIND_SND_ID => "BuiltinPleaseCalmMyMindAudioServerId",
        SOOTHING_RELAXATION_SND_ID => "BuiltinSoothingRelaxationAudioServerId",
        HARMONY_RELAXATION_TUNES_SND_ID => "BuiltinHarmonyRelaxationTunesAudioServerId",
        _ => "builtin_srv_" + builtinId,
    };
}
