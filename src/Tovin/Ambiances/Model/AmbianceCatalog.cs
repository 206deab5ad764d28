/*
 * Lists the built-in ambiances and the built-in single media as plain data, with ids, titles and
 * file names. A composition names its sound and picture by file, while a library asset also
 * carries its kind and an id from BuiltinAmbiances.
 */
using static Tovin.Ambiances.AmbianceAsset;
using static Tovin.Ambiances.BuiltinAmbiances;

namespace Tovin.Ambiances;

/// <summary>The ambiances and media that come with the program. Their files are made by tools/make-ambiances.py.</summary>
public sealed record AmbianceCatalog(AmbianceCatalog.Composition[] compositions, AmbianceCatalog.Asset[] libraryAssets)
{
    /// <summary>
    /// Built once and shared. Both compositions use files that the library list also holds, such as
    /// breathe.mp3 under CARDIAC_SND_ID, so renaming a file means changing it in both lists. The
    /// titles here are text ids.
    /// </summary>
    public static AmbianceCatalog packaged { get; } = new(
        [
            new("builtin_cardiac_coherence", "BuiltinAmbiance_Breathe", "breathe.mp3", "breathe.gif"),
            new("builtin_calm_nothing", "BuiltinAmbiance_Seaside", "seaside.mp3", "seaside.gif"),
        ],
        [
            new(CARDIAC_IMG_ID, Kind.ImageAnimated, "BuiltinAmbiance_Rings", "breathe.gif"),
            new(CALM_IMG_ID, Kind.ImageAnimated, "BuiltinAmbiance_Sea", "seaside.gif"),
            new(HEART_QUARANTINE_IMG_ID, Kind.ImageAnimated, "BuiltinAmbiance_Night", "night.gif"),
            new(RELAXATION_IMG_ID, Kind.ImageAnimated, "BuiltinAmbiance_Forest", "forest.gif"),
            new(CARDIAC_SND_ID, Kind.Sound, "BuiltinAmbiance_Breath", "breathe.mp3"),
            new(CALM_SND_ID, Kind.Sound, "BuiltinAmbiance_Waves", "seaside.mp3"),
            new(PLEASE_CALM_MY_MIND_SND_ID, Kind.Sound, "BuiltinAmbiance_Lullaby", "lullaby.mp3"),
            new(SOOTHING_RELAXATION_SND_ID, Kind.Sound, "BuiltinAmbiance_Bowls", "bowls.mp3"),
            new(HARMONY_RELAXATION_TUNES_SND_ID, Kind.Sound, "BuiltinAmbiance_Chords", "chords.mp3"),
        ]);

    /// <param name="title">A text id, or the title itself.</param>
    public sealed record Composition(string id, string title, string audioFile, string gifFile);

    /// <param name="title">A text id, or the title itself.</param>
    public sealed record Asset(string id, Kind kind, string title, string file);
}
