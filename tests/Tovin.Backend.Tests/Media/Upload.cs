/*
 * Prepares uploads for the tests: bytes come from a resource embedded in the backend's assembly
 * and go, with text fields, into one multipart form.
 */
namespace Tovin.Backend.Tests;

/// <summary>Forms with a file, as the program sends them.</summary>
static class Upload
{
    /// <summary>One of the files of the sample data.</summary>
    public static byte[] Sample(string name)
    {
        using var bytes = new MemoryStream();
        // The stream is null when no resource has that name, so a misspelled name fails at the
        // copy.
        using var file = typeof(BackendHost).Assembly.GetManifestResourceStream(name)!;
        file.CopyTo(bytes);
        return bytes.ToArray();
    }

    public static MultipartFormDataContent Form(byte[]? file, string name, string mime, params (string Key, string Value)[] fields)
    {
        var form = new MultipartFormDataContent();
        // Null leaves the file part out, for requests that lack it.
        if (file is not null)
            form.Add(new ByteArrayContent(file) { Headers = { ContentType = new(mime) } }, "file", name);
        foreach (var (key, value) in fields)
            form.Add(new StringContent(value), key);
        return form;
    }

    public static string? TextOf(this TestAnswer answer, string key) => answer.Body.GetProperty(key).GetString();
}
