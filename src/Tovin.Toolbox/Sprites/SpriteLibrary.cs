using SkiaSharp;
using Tovin.Foundation;

namespace Tovin.Toolbox.Sprites;

/// <summary>Pictures by id, in memory and in one folder. They reach the disk only through <see cref="ApplySaving"/>.</summary>
public static class SpriteLibrary
{
    /// <summary>Null remembers that there is no file.</summary>
    private static readonly Dictionary<string, SpriteInfo?> _sprites = [];

    private static readonly List<SpriteInfo> _pendingSavedSprites = [];
    private static readonly HashSet<string> _requestingSprites = [];
    private static string? _dirPath;

    public static string defaultDirPath => AppPaths.data + "/images/";

    public static bool CacheEnable => true;

    public static string GetDirPath() => string.IsNullOrEmpty(_dirPath) ? _dirPath = defaultDirPath : _dirPath;

    public static void SetDirPath(string? dirPath) => _dirPath = dirPath;

    /// <summary>The disk is asked only once for each id.</summary>
    public static SpriteInfo? GetSpriteInfo(string id) => _sprites.TryGetValue(id, out var info) ? info : _sprites[id] = SpriteInfo.Load(id);

    public static SKBitmap? GetSprite(string id) => GetSpriteInfo(id)?.GetSprite();

    /// <summary>True as well for a picture that is known to be missing.</summary>
    public static bool HasSprite(string id) => GetSpriteInfo(id) is not null;

    /// <summary>Whether what is known of the id is young enough. A picture and its absence each have their own limit.</summary>
    public static bool GetSpriteWithDelayMax(string id, ref SKBitmap? tex, float fDelayWithTexInMin, float fDelayWithoutTexInMin)
    {
        var info = GetSpriteInfo(id);
        var isFresh = info?.AgeInMinutes < (info?.GetSprite() is null ? fDelayWithoutTexInMin : fDelayWithTexInMin);
        tex = isFresh ? info?.GetSprite() : null;
        return isFresh;
    }

    public static void UpdateTimestamp(string id, bool saveSprite)
    {
        if (GetSpriteInfo(id) is not { } info)
            return;
        info.UpdateTimestamp();
        if (saveSprite)
            _pendingSavedSprites.Add(info);
    }

    /// <summary>Without a texture it notes that the picture is missing, and deletes the one there was.</summary>
    public static void SetSprite(string id, SKBitmap? texture, string lastDate, EncodeFormat format, bool saveSprite)
    {
        if (texture is null)
            DeleteSprite(id);
        var info = texture is null ? new SpriteInfo(id) : new SpriteInfo(id, lastDate, texture, format);
        if (saveSprite)
            _pendingSavedSprites.Add(info);
        _sprites[id] = info;
    }

    public static void DeleteSprite(string id)
    {
        if (GetSpriteInfo(id) is not { } info)
            return;
        _sprites.Remove(id);
        // Any save that stayed in the line would bring the picture back.
        _pendingSavedSprites.RemoveAll(pending => pending.m_id == id);
        EndRequest(id);
        info.Delete();
    }

    /// <summary>Saves the record that has waited longest, and only that one: call it regularly.</summary>
    public static void ApplySaving()
    {
        if (_pendingSavedSprites is not [var oldest, ..])
            return;
        _pendingSavedSprites.RemoveAt(0);
        oldest.Save();
    }

    public static void BeginRequest(string id) => _requestingSprites.Add(id);

    public static void EndRequest(string id) => _requestingSprites.Remove(id);

    public static bool IsBeingRequested(string id) => _requestingSprites.Contains(id);
}
