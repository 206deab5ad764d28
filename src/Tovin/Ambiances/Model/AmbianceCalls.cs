namespace Tovin.Ambiances;

public sealed class WebServiceApiAmbianceGetList() : WebServiceApiBase<List<Ambiance>>(
    RequestType.GET, $"/ambiances", AmbianceAnswer.List("ambiances", record => new Ambiance(record)));

public sealed class WebServiceApiAmbianceCreate(string title, long imageAssetId, long soundAssetId) : WebServiceApiBase(
    RequestType.POST, $"/ambiances", new() { ["title"] = title, ["image_asset_id"] = imageAssetId, ["sound_asset_id"] = soundAssetId });

public sealed class WebServiceApiAmbianceDelete(string id) : WebServiceApiBase(RequestType.DELETE, $"/ambiances/{id}");

public sealed class WebServiceApiAmbianceAssetGetList() : WebServiceApiBase<List<AmbianceAsset>>(
    RequestType.GET, $"/ambiance-assets", AmbianceAnswer.List("assets", record => new AmbianceAsset(record)));

/// <summary>Refused with 409 while an ambiance uses the asset.</summary>
public sealed class WebServiceApiAmbianceAssetDelete(string id) : WebServiceApiBase(RequestType.DELETE, $"/ambiance-assets/{id}");

/// <summary>Uploads a file, and is answered with the asset that it has become.</summary>
public sealed class WebServiceApiAmbianceAssetCreate : WebServiceApiBase<AmbianceAsset>
{
    public WebServiceApiAmbianceAssetCreate(AssetFile file, AmbianceAsset.Kind kind, string? title) : base(
        RequestType.POST_FORM, $"/ambiance-assets", Answer.Object(answer => new AmbianceAsset(DicTools.GetValueDictionary(answer, "asset") ?? answer)))
    {
        AddFile("file", file.content, file.name, file.mime);
        AddField("kind", AmbianceAsset.KindToString(kind));
        AddField("title", title);
        timeOut = base.timeOut + TimeSpan.FromSeconds(file.content.length / 50_000); // what a slow line needs for it
    }

    protected override TimeSpan timeOut { get; }
}

file static class AmbianceAnswer
{
    /// <summary>The list must be there; what in it is no record with an id is passed over.</summary>
    public static Func<object?, List<T>> List<T>(string key, Func<Dictionary<string, object?>, T> read) => Answer.Object(answer =>
        (DicTools.GetValue(answer, key) as List<object?> ?? throw new FormatException($"\"{key}\" is missing"))
        .OfType<Dictionary<string, object?>>()
        .Where(record => !string.IsNullOrEmpty(DicTools.GetValueString(record, Ambiance.KEY_ID)))
        .Select(read)
        .ToList());
}
