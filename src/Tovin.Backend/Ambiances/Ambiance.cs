/*
 * Holds the stored rows for library files and for the ambiances composed of them, with the records
 * sent to clients. An Ambiance refers to up to two AmbianceAsset rows, and the static Of methods
 * turn loaded rows into answers without touching the database. A query must therefore include
 * Image and Sound first, or they come out as null.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A sound or a picture in a user's library. It never changes.</summary>
sealed class AmbianceAsset : IOwned
{
    /// <summary>
    /// These texts are stored in Kind and compared with what clients send, so changing one would
    /// orphan existing rows.
    /// </summary>
    public const string Sound = "sound";
    public const string StillImage = "image_static";
    public const string AnimatedImage = "image_animated";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Kind { get; set; } = "";

    public string Title { get; set; } = "";

    public string Url { get; set; } = "";

    public string Mime { get; set; } = "";

    /// <summary>
    /// Measured when a picture is uploaded; null for sounds and for the sample picture.
    /// </summary>
    public int? Width { get; set; }

    public int? Height { get; set; }

    public DateTime CreatedAt { get; set; }
}

/// <summary>A picture and a sound that are played together.</summary>
sealed class Ambiance : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Title { get; set; } = "";

    /// <summary>
    /// Null when the ambiance has no picture, but also when the query did not include it.
    /// </summary>
    public AmbianceAsset? Image { get; set; }

    public AmbianceAsset? Sound { get; set; }

    public DateTime CreatedAt { get; set; }
}

partial class Database
{
    public DbSet<AmbianceAsset> AmbianceAssets => Set<AmbianceAsset>();

    public DbSet<Ambiance> Ambiances => Set<Ambiance>();
}

/// <summary>Length and frames are left to the program, which decodes the file anyway.</summary>
sealed record AssetAnswer(
    int Id, string Kind, string Title, string Url, string Mime, double? Duration, int? FrameCount, int? Width, int? Height, DateTime UpdatedAt)
{
    /// <summary>
    /// CreatedAt serves as UpdatedAt, since an asset never changes.
    /// </summary>
    public static AssetAnswer Of(AmbianceAsset asset) =>
        new(asset.Id, asset.Kind, asset.Title, asset.Url, asset.Mime, Duration: null, FrameCount: null, asset.Width, asset.Height, asset.CreatedAt);
}

sealed record AmbianceAnswer(int Id, string Title, AssetAnswer? Image, AssetAnswer? Sound, DateTime UpdatedAt)
{
    public static AmbianceAnswer Of(Ambiance ambiance) => new(
        ambiance.Id,
        ambiance.Title,
        ambiance.Image is { } image ? AssetAnswer.Of(image) : null,
        ambiance.Sound is { } sound ? AssetAnswer.Of(sound) : null,
        ambiance.CreatedAt);
}
