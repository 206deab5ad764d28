using System.Globalization;
using Microsoft.AspNetCore.Http;

namespace Tovin.Backend;

/// <summary>Reads forms, those that bring a file too. A damaged one ends the request.</summary>
static class Uploads
{
    public static async Task<IFormCollection> ReadUploadAsync(this HttpRequest request, int maxBytes = 0)
    {
        if (!request.HasFormContentType)
            throw Failure.Invalid();
        try
        {
            var form = await request.ReadFormAsync(request.HttpContext.RequestAborted);
            return form.Files.Any(file => file.Length > maxBytes) ? throw Failure.TooLarge() : form;
        }
        // The form is malformed, ends too early or names a character set that is switched off. A full disk has its own number.
        catch (Exception e) when (e is InvalidDataException or NotSupportedException || (e is IOException and not BadHttpRequestException && IsCutOff(e)))
        {
            throw Failure.Invalid();
        }
    }

    public static string? Text(this IFormCollection form, string key) => form[key].FirstOrDefault();

    public static int? Number(this IFormCollection form, string key) => form.Text(key) switch
    {
        null => null,
        var text => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : throw Failure.Invalid(),
    };

    private static bool IsCutOff(Exception exception) => exception.HResult == new IOException().HResult;
}
