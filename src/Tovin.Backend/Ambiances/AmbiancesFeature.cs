/*
 * Joins the asset and ambiance routes into one feature and gives the sample account "lea" one
 * complete ambiance.
 */
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>Calming pictures and sounds that users bring, and what they compose of them.</summary>
sealed class AmbiancesFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes)
    {
        AssetRoutes.Map(routes);
        AmbianceRoutes.Map(routes);
    }

    public override async Task AddSamplesAsync(Samples samples)
    {
        var lea = samples.Account("lea");
        // The two assets need no Add of their own: EF Core adds new objects reachable from the
        // ambiance along with it.
        samples.Db.Ambiances.Add(new()
        {
            AccountId = lea.Id,
            Title = "Fin de journée",
            Image = await AssetAsync(AmbianceAsset.StillImage, "Lac au soir", "lac-au-soir.jpg", "image/jpeg"),
            Sound = await AssetAsync(AmbianceAsset.Sound, "Accord lent", "accord-lent.wav", "audio/wav"),
            CreatedAt = samples.Now,
        });
        await samples.Db.SaveChangesAsync();

        // Stores the sample file first, because the row needs the address it returns. The picture
        // is not measured, so Width and Height stay null.
        async Task<AmbianceAsset> AssetAsync(string kind, string title, string file, string mime) =>
            new() { AccountId = lea.Id, Kind = kind, Title = title, Url = await samples.SaveFileAsync(file, lea), Mime = mime, CreatedAt = samples.Now };
    }
}
