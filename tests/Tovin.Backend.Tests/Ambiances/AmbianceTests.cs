/*
 * Checks over HTTP how images and sounds are uploaded, combined into ambiances and deleted. The
 * cases share one running backend but add their own accounts, so they do not see each other's
 * assets. AddAsync uploads a sample from Files, IdOf takes the new id from the answer, and
 * ComposeAsync joins an image and an optional sound and returns just the status.
 */
using System.Net;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public class AmbianceTests(PlainBackend plain)
{
    private const string Assets = "/api/ambiance-assets";

    /// <summary>
    /// The key also serves as the extension of the uploaded file name.
    /// </summary>
    private static readonly Dictionary<string, byte[]> Files = new()
    {
        ["jpg"] = Upload.Sample("lac-au-soir.jpg"),
        ["wav"] = Upload.Sample("accord-lent.wav"),
        ["gif"] = Convert.FromBase64String("R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7"),
        ["mp3"] = [0xFF, 0xF3, 0x60, 0xC4],
        ["text"] = "<html>"u8.ToArray(),
        ["empty"] = [],
    };

    private readonly TestBackend _backend = plain.Backend;

    /// <summary>
    /// A GIF passes as a still or an animated image, while a JPEG is refused as an animation even
    /// when declared as image/gif. A JPEG declared as audio/mpeg fails too, so the declared type
    /// alone does not decide. "none" has no entry in Files and stands for a form without content.
    /// </summary>
    [Theory]
    [InlineData("image_animated", "gif", "image/gif", 200)]
    [InlineData("image_static", "gif", "image/gif", 200)]
    [InlineData("sound", "mp3", "Audio/MPEG", 200)]
    [InlineData("sound", "jpg", "image/jpeg", 400)]
    [InlineData("sound", "jpg", "audio/mpeg", 400)]
    [InlineData("sound", "empty", "audio/mpeg", 400)]
    [InlineData("image_static", "text", "image/png", 400)]
    [InlineData("image_static", "jpg", "text/html", 400)]
    [InlineData("image_animated", "jpg", "image/gif", 400)]
    [InlineData("video", "jpg", "image/jpeg", 400)]
    [InlineData("sound", "none", "audio/mpeg", 400)]
    public async Task File_must_fit_its_kind(string kind, string file, string mime, int status)
    {
        var answer = await AddAsync(await _backend.AddAccountAsync(), kind, file, mime);

        Assert.Equal(status, (int)answer.Status);
        // The type may be sent in any case, and comes back in lower case: "Audio/MPEG" as
        // "audio/mpeg".
        if (status == 200)
            Assert.Equal(mime.ToLowerInvariant(), answer.Body.GetProperty("asset").GetProperty("mime").GetString());
    }

    [Fact]
    public async Task Ambiance_is_made_of_own_assets_and_holds_them()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        var (image, sound) = (IdOf(await AddAsync(ida, "image_static", "jpg", "image/jpeg")), IdOf(await AddAsync(ida, "sound", "wav", "audio/wav")));
        // Assets of another account answer as if they did not exist.
        Assert.Equal(404, await ComposeAsync(max, image, sound));
        // Both ids belong to Ida here, but one of them is of the wrong kind for its place.
        Assert.Equal((400, 400), (await ComposeAsync(ida, sound, sound), await ComposeAsync(ida, image, image)));
        Assert.Equal(204, await ComposeAsync(ida, image, sound));
        var ambiance = Assert.Single((await ida.GetAsync("/api/ambiances")).Body.GetProperty("ambiances").EnumerateArray());
        var listed = Assert.Single((await ida.GetAsync(Assets + "?kind=sound")).Body.GetProperty("assets").EnumerateArray());
        Assert.Equal(listed.GetRawText(), ambiance.GetProperty("sound").GetRawText());
        var (path, asset, file) = ($"/api/ambiances/{ambiance.GetProperty("id")}", $"{Assets}/{sound}", listed.GetProperty("url").GetString()!);

        // The order matters: the sound is refused with 409 while the ambiance holds it, then the
        // ambiance goes, and deleting that again gives 404.
        foreach (var (caller, target, status) in new[] { (max, path, 404), (max, asset, 404), (ida, asset, 409), (ida, path, 204), (ida, path, 404) })
            Assert.Equal(status, (int)(await caller.DeleteAsync(target)).Status);

        // Deleting the ambiance left its sound in place; the file disappears only with the asset
        // itself.
        Assert.Equal("audio/wav", (await ida.GetAsync(file)).Headers.ContentType?.MediaType);
        Assert.Equal(HttpStatusCode.NoContent, (await ida.DeleteAsync(asset)).Status);
        Assert.Equal(HttpStatusCode.NotFound, (await ida.GetAsync(file)).Status);

        await ComposeAsync(ida, image, null); // an asset in use must not keep its owner from being erased
        // The result is the number of deleted rows, so 1 means that the account is gone although
        // its ambiance still uses the image.
        Assert.Equal(1, await _backend.ReadAsync(db => db.Accounts.Where(account => account.Id == ida.Id).ExecuteDeleteAsync()));
    }

    private static Task<TestAnswer> AddAsync(TestCaller caller, string kind, string file, string mime) =>
        caller.PostAsync(Assets, Upload.Form(Files.GetValueOrDefault(file), "x." + file, mime, ("kind", kind)));

    private static int IdOf(TestAnswer answer) => answer.Body.GetProperty("asset").GetProperty("id").GetInt32();

    private static async Task<int> ComposeAsync(TestCaller caller, int image, int? sound) =>
        (int)(await caller.PostAsync("/api/ambiances", new { title = "Soir", image_asset_id = image, sound_asset_id = sound })).Status;
}
