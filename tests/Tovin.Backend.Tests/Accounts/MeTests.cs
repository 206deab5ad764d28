using System.Net;
using System.Net.Http.Headers;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Tovin.Backend.Tests;

public class MeTests
{
    [Theory]
    [InlineData("2004-05-06T00:00:00Z", "2004-05-06")]
    [InlineData("0001-01-01T00:00:00Z", null)]
    [InlineData(null, "2001-02-03")]
    public async Task Profile_keeps_what_is_null_and_takes_the_day_of_birth(string? sent, string? kept)
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        await caller.PostAsync("/api/profile", new { pseudo = "Ida", birthdate = "2001-02-03T00:00:00Z", hobbies = "Piscine" });

        var answer = await caller.PostAsync("/api/profile", new { pseudo = (string?)null, birthdate = sent, hobbies = (string?)null, emotion = "Happy;Fit", avatar_url = "//evil" });

        Assert.Equal(HttpStatusCode.NoContent, answer.Status);
        var profile = (await caller.GetAsync("/api/me")).Body.GetProperty("profile");
        Assert.Equal(("Ida", "Piscine", "Happy;Fit", kept, null), (
            profile.GetProperty("pseudo").GetString(),
            profile.GetProperty("hobbies").GetString(),
            profile.GetProperty("emotion").GetString(),
            profile.GetProperty("birthdate").GetString(),
            profile.GetProperty("avatar_url").GetString()));
    }

    [Fact]
    public async Task Pseudo_of_somebody_else_is_refused_and_nothing_is_saved()
    {
        await using var backend = await TestBackend.StartAsync();
        var (ida, _) = (await backend.RegisterAsync("ida"), await backend.RegisterAsync("max"));

        Assert.Equal("pseudo_taken", (await ida.PostAsync("/api/profile", new { pseudo = "MAX", firstname = "Ida" })).Error);

        Assert.Equal("", (await ida.GetAsync("/api/me")).Body.GetProperty("profile").GetProperty("firstname").GetString());
    }

    [Theory]
    [InlineData(1, new[] { 3, 1 }, 200, 2)]
    [InlineData(1, new[] { 4 }, 400, 0)]
    [InlineData(null, new int[0], 200, null)]
    [InlineData(99, new int[0], 404, null)]
    public async Task Campuses_must_be_of_the_establishment(int? establishment, int[] campuses, int status, int? selected)
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var caller = await backend.SignInAsync("hugo");

        var answer = await caller.PatchAsync("/api/me", new { establishment_id = establishment, campus_ids = campuses });

        Assert.Equal(status, (int)answer.Status);
        if (status == 200)
        {
            var place = answer.Body.GetProperty("establishment");
            Assert.Equal(selected, establishment is null ? null : place.GetProperty("campuses_selected").GetArrayLength());
            Assert.Equal(establishment is null ? 0 : 5, (await caller.GetAsync("/api/establishments/me/documents")).Body.GetArrayLength());
        }
    }

    [Fact]
    public async Task Avatar_is_drawn_anew_and_replaces_the_former()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        var first = await UploadAsync(caller, Jpeg(2000, 1000));
        var second = await UploadAsync(caller, Jpeg(100, 100));
        Assert.Equal(HttpStatusCode.BadRequest, (await UploadAsync(caller, "no picture"u8.ToArray())).Status);
        Assert.Equal((HttpStatusCode.RequestEntityTooLarge, "too_large"), await UploadAsync(caller, new byte[5_050_000]) is var large ? (large.Status, large.Error) : default);

        var url = second.Body.GetProperty("url").GetString()!;
        Assert.Equal(url, (await caller.GetAsync("/api/me")).Body.GetProperty("avatar").GetProperty("url").GetString());
        Assert.Equal("image/jpeg", (await backend.Anybody.GetAsync(url)).Headers.ContentType!.MediaType);
        Assert.Equal(HttpStatusCode.NotFound, (await backend.Anybody.GetAsync(first.Body.GetProperty("url").GetString()!)).Status);
    }

    [Fact]
    public async Task Phone_counts_once_its_code_is_right()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        Assert.Equal(HttpStatusCode.BadRequest, (await caller.PostAsync("/api/me/phone", new { phone = "0639980112" })).Status);
        Assert.Equal(HttpStatusCode.Conflict, (await caller.PostAsync("/api/me/phone", new { phone = "+33139980112" })).Status);
        Assert.Equal("…12", (await caller.PostAsync("/api/me/phone", new { phone = "+33639980112" })).Body.GetProperty("to_masked").GetString());
        var code = Regex.Match(backend.LastLetter(), "[0-9]{6}(?=\\.)").Value;
        var wrong = code == "000000" ? "000001" : "000000";

        for (var tries = 0; tries < 5; tries++)
            Assert.False((await caller.PostAsync("/api/me/phone/verify", new { code = wrong })).Body.GetProperty("verified").GetBoolean());
        Assert.Equal("too_many", (await caller.PostAsync("/api/me/phone/verify", new { code })).Error);
        Assert.False((await caller.GetAsync("/api/me")).Body.GetProperty("phone_verified").GetBoolean());

        await caller.PostAsync("/api/me/phone", new { phone = "+33639980112" });
        code = Regex.Match(backend.LastLetter(), "[0-9]{6}(?=\\.)").Value;
        Assert.True((await caller.PostAsync("/api/me/phone/verify", new { code })).Body.GetProperty("verified").GetBoolean());
        Assert.Equal("+33639980112", (await caller.GetAsync("/api/me")).Body.GetProperty("phone").GetString());
    }

    private static Task<TestAnswer> UploadAsync(TestCaller caller, byte[] picture)
    {
        var file = new ByteArrayContent(picture) { Headers = { ContentType = new MediaTypeHeaderValue("image/jpg") } };
        return caller.PostAsync("/api/media/avatar", new MultipartFormDataContent { { file, "avatar", "avatar.jpg" } });
    }

    private static byte[] Jpeg(int width, int height)
    {
        using var picture = new SKBitmap(width, height);
        return picture.Encode(SKEncodedImageFormat.Jpeg, 80).ToArray();
    }
}
