/*
 * Checks the documents interface from end to end: kinds, names, owners, malformed requests, sizes
 * and campuses. Requests go through callers of a running backend, and the answers are compared
 * with the media rows that CountFilesAsync reads from the database. The backends come from
 * fixtures and outlive a single test, so most tests add accounts of their own and count by owner.
 * The campus test signs in to the sample backend instead and removes its document.
 */
using System.Net;
using System.Net.Http.Headers;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public class DocumentTests(PlainBackend plain, SampleBackend samples)
{
    private const string All = "/api/documents";

    private readonly TestBackend _backend = plain.Backend;

    [Fact]
    public async Task Document_changes_its_kind_and_leaves_nothing_of_the_former()
    {
        var ida = await _backend.AddAccountAsync();
        var file = await ida.PostAsync(All, Pdf(("name", "Cours"), ("description", "Lundi"), ("context", "campus_info")));
        var path = PathOf(file);
        Assert.Equal(("file", "application/pdf"), (file.TextOf("type"), file.TextOf("media_mime")));

        // A PUT without a file keeps the stored one. The description left out is emptied, but the
        // context left out stays as it was.
        var renamed = await ida.PutAsync(path, Upload.Form(null, "", "", ("name", "Notes")));
        Assert.Equal(("Notes", "", "campus_info"), (renamed.TextOf("name"), renamed.TextOf("description"), renamed.TextOf("context")));
        Assert.StartsWith("%PDF", (await _backend.Anybody.GetAsync(renamed.TextOf("media_url")!)).Text);

        // Giving an address turns the file into a link and removes its media row. The preview
        // image with a file: address is dropped without refusing the request.
        var link = await ida.PatchAsync(path, new { external_url = "https://example.org/a", preview_title = "A", preview_image_url = "file:///x" });
        Assert.Equal(("url", null, null), (link.TextOf("type"), link.TextOf("media_url"), link.TextOf("preview_image_url")));
        Assert.Equal(0, await CountFilesAsync(ida));
        // Sending the same address again keeps the preview title, while a different address clears
        // it, since the title belonged to the former page.
        Assert.Equal("A", (await ida.PatchAsync(path, new { external_url = "https://example.org/a" })).TextOf("preview_title"));
        Assert.Null((await ida.PatchAsync(path, new { external_url = "https://example.org/b" })).TextOf("preview_title"));

        var text = await ida.PatchAsync(path, new { text_content = "Salle 12" });
        Assert.Equal(("text", null, "Salle 12"), (text.TextOf("type"), text.TextOf("external_url"), text.TextOf("text_content")));

        // A PUT with a file turns the text back into a file, so the document has passed through
        // all three kinds and must hold no text now.
        Assert.Null((await ida.PutAsync(path, Pdf())).TextOf("text_content"));
        Assert.Equal(HttpStatusCode.NoContent, (await ida.DeleteAsync(path)).Status);
        Assert.Equal(("[]", 0), ((await ida.GetAsync(All + "?context=all")).Text, await CountFilesAsync(ida)));
    }

    [Fact]
    public async Task Name_is_given_once_and_strangers_reach_nothing()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        // The five requests run at once, so the name must be claimed in one step: exactly one gets
        // 200 and the others 409.
        var tries = await Task.WhenAll(Enumerable.Range(0, 5).Select(_ => ida.PostAsync(All, Pdf(("name", "Cours")))));
        Assert.Equal([200, 409, 409, 409, 409], tries.Select(answer => (int)answer.Status).Order());
        // Names are compared with their case, so "cours" is accepted beside "Cours".
        var other = await ida.PostAsync(All, Pdf(("name", "cours")));
        Assert.Equal(HttpStatusCode.Conflict, (await ida.PutAsync(PathOf(other), Pdf(("name", "Cours")))).Status);
        // The refused PUT brought a new file with it, yet the former file must still be there.
        Assert.Equal(HttpStatusCode.OK, (await ida.GetAsync(other.TextOf("media_url")!)).Status);

        TestAnswer[] stolen =
            [await max.PutAsync(PathOf(other), Pdf()), await max.PatchAsync(PathOf(other), new { }), await max.DeleteAsync(PathOf(other))];

        Assert.All(stolen, answer => Assert.Equal(HttpStatusCode.NotFound, answer.Status));
        // Ida's two files are the winner of the five and "cours". The four refused posts and the
        // refused PUT have left none, nor have the attempts by max.
        Assert.Equal(("[]", 2, 0), ((await max.GetAsync(All)).Text, await CountFilesAsync(ida), await CountFilesAsync(max)));
        // A name has to be unique only within one account.
        Assert.Equal(HttpStatusCode.OK, (await max.PostAsync(All, Pdf(("name", "Cours")))).Status);
    }

    /// <summary>
    /// The JSON cases include a lone surrogate, a blank name, a document without content, a type
    /// that contradicts its content and a number sent as text. An establishment that is well formed
    /// but not found gives 404 instead of 400. The multipart cases lack a boundary, break off
    /// early, have a header line without a colon, a campus that is no number, or the charset utf-7.
    /// </summary>
    [Theory]
    [InlineData("application/json", "", 400)]
    [InlineData("application/json", "null", 400)]
    [InlineData("application/json", """{"name":"\ud800","text_content":"a"}""", 400)]
    [InlineData("application/json", """{"name":" ","text_content":"a"}""", 400)]
    [InlineData("application/json", """{"name":"a"}""", 400)]
    [InlineData("application/json", """{"name":"a","type":"url","text_content":"a"}""", 400)]
    [InlineData("application/json", """{"name":"a","external_url":"javascript:alert(1)"}""", 400)]
    [InlineData("application/json", """{"name":"a","text_content":"a","context":"other"}""", 400)]
    [InlineData("application/json", """{"name":"a","text_content":"a","campus_id":"1"}""", 400)]
    [InlineData("application/json", """{"name":"a","text_content":"a","establishment_id":1}""", 404)]
    [InlineData("multipart/form-data; charset=utf-8", "x", 400)]
    [InlineData("multipart/form-data; boundary=b", "--b\r\nContent-Disposition: form-data; name=\"name\"\r\n\r\ncut off", 400)]
    [InlineData("multipart/form-data; boundary=b", "--b\r\nno header\r\n\r\na\r\n--b--\r\n", 400)]
    [InlineData("multipart/form-data; boundary=b", "--b\r\nContent-Disposition: form-data; name=\"campus_id\"\r\n\r\nx\r\n--b--\r\n", 400)]
    [InlineData("multipart/form-data; boundary=b", "--b\r\nContent-Disposition: form-data; name=a\r\nContent-Type: a/b; charset=utf-7\r\n\r\nx\r\n--b--", 400)]
    public async Task Junk_is_refused(string type, string body, int status)
    {
        var ida = await _backend.AddAccountAsync();

        // The body is sent as plain text under the given type, because MultipartFormDataContent
        // would write a well-formed one.
        Assert.Equal(status, (int)(await ida.PostAsync(All, new StringContent(body, MediaTypeHeaderValue.Parse(type)))).Status);
    }

    /// <summary>
    /// The limit is inclusive: 20,000,000 bytes pass and one more gives 413, while an empty file
    /// gives 400. Names made of path parts are accepted.
    /// </summary>
    [Theory]
    [InlineData(20_000_000, "../../x.png", 200)]
    [InlineData(10, "..", 200)]
    [InlineData(20_000_001, "x.pdf", 413)]
    [InlineData(0, "x.pdf", 400)]
    public async Task File_is_judged_by_its_bytes_not_its_name(int size, string name, int status)
    {
        var ida = await _backend.AddAccountAsync();

        var answer = await ida.PostAsync(All, Upload.Form(new byte[size], name, "image/png", ("name", "x")));

        Assert.Equal(status, (int)answer.Status);
        // The bytes are all zero and match no image, so the declared image/png gives way to the
        // general type. Each zero byte decodes to one character, so the length of the text equals
        // the size.
        if (status == 200)
            Assert.Equal(("application/octet-stream", size), (answer.TextOf("media_mime"), (await ida.GetAsync(answer.TextOf("media_url")!)).Text.Length));
    }

    [Fact]
    public async Task Campus_is_one_of_the_own_establishment_and_zero_takes_it_away()
    {
        var lea = await samples.Backend.SignInAsync("lea");
        var campuses = await samples.Backend.ReadAsync(db => db.Campuses.ToDictionaryAsync(campus => campus.Name, campus => campus.Id));
        // ToDictionary would throw if two campuses had the same name, so the names used here are
        // unique in the sample data.
        var path = PathOf(await lea.PostAsync(All, new { type = "text", name = "Essai", text_content = "a", campus_id = campuses["Nord"] }));

        Assert.Equal(HttpStatusCode.NotFound, (await lea.PatchAsync(path, new { campus_id = campuses["Grand-Pré"] })).Status);
        // A PATCH that does not mention the campus keeps it, and the refused one before has not
        // changed it either. Only an explicit 0 clears it.
        Assert.Equal(campuses["Nord"], (await lea.PatchAsync(path, new { text_content = "b" })).Body.GetProperty("campus_id").GetInt32());
        Assert.Null((await lea.PatchAsync(path, new { campus_id = 0 })).TextOf("campus_id"));
        // The sample backend is shared, so the document must not stay in the account of lea.
        await lea.DeleteAsync(path);
    }

    /// <summary>
    /// The content begins with the PDF signature, so it is recognised as a PDF by its bytes.
    /// Without fields, no name is sent.
    /// </summary>
    private static MultipartFormDataContent Pdf(params (string, string)[] fields) =>
        Upload.Form("%PDF-1.4"u8.ToArray(), "cours.pdf", "application/pdf", fields);

    /// <summary>
    /// Needs an answer that carries a document, since a refusal has no id to read.
    /// </summary>
    private static string PathOf(TestAnswer document) => $"{All}/{document.Body.GetProperty("id")}";

    /// <summary>
    /// Counts rows in the database, not files on the disk.
    /// </summary>
    private Task<int> CountFilesAsync(TestCaller owner) => _backend.ReadAsync(db => db.MediaFiles.CountAsync(file => file.AccountId == owner.Id));
}
