/*
 * Writes each mail or text message as one file in the outbox folder and erases the old ones. File
 * names begin with a UTC time stamp and end with a running number; the cleaning relies on the
 * first, the counter on the second, so the name format must change in all these places together.
 */
using System.Globalization;

namespace Tovin.Backend;

/// <summary>A mail, mostly with a link. <c>Kind</c> names its file.</summary>
sealed record Mail(string Kind, string To, string Subject, string Text, string Link = "", string LinkText = "");

/// <summary>Where mails and text messages go: as files that the user of this computer can open.</summary>
sealed class OutboxFolder(DataFolder folder, TimeProvider time)
{
    /// <summary>As long as a deleted account is kept: letters name people and hold links.</summary>
    private static readonly TimeSpan Life = AccountsFeature.DeletedLife;

    /// <summary>
    /// Goes on from the highest number in the folder, or from 0 when it is empty. The folder must
    /// exist when this object is made.
    /// </summary>
    private int _number = Directory.GetFiles(folder.Outbox).Select(NumberOf).DefaultIfEmpty().Max();

    public Task SendAsync(Mail mail) => WriteAsync(mail.Kind, "html", $"""
        <!DOCTYPE html>
        <html lang="fr">
        <head><meta charset="utf-8"><title>{HtmlPage.Text(mail.Subject)}</title></head>
        <body>
        <p>À : {HtmlPage.Text(mail.To)}</p>
        <h1>{HtmlPage.Text(mail.Subject)}</h1>
        <p>{HtmlPage.Text(mail.Text)}</p>
        {Link(mail)}
        </body>
        </html>
        """);

    public Task SendSmsAsync(string kind, string phone, string text) => WriteAsync(kind, "txt", $"À : {phone}\n\n{text}\n");

    /// <summary>
    /// Age is read from the name, not from the file's own date. Stamps have a fixed width, so
    /// ordinal order is order in time; a name that starts with a letter sorts after them and stays.
    /// </summary>
    public void EraseOld()
    {
        var oldest = Stamp(time.GetUtcNow() - Life);
        foreach (var letter in Directory.GetFiles(folder.Outbox).Where(letter => string.CompareOrdinal(Path.GetFileName(letter), oldest) < 0))
            DataFolder.TryDelete(letter);
    }

    /// <summary>
    /// The invariant culture keeps the calendar the same on every computer; another one would upset
    /// the order.
    /// </summary>
    private static string Stamp(DateTimeOffset moment) => moment.ToString("yyyyMMdd-HHmmss", CultureInfo.InvariantCulture);

    /// <summary>
    /// Takes what follows the last hyphen, so a kind may have hyphens itself:
    /// "…-some-kind-0007.html" gives 7. Anything else counts as 0.
    /// </summary>
    private static int NumberOf(string letter) =>
        int.TryParse(Path.GetFileNameWithoutExtension(letter).Split('-')[^1], CultureInfo.InvariantCulture, out var number) ? number : 0;

    private static string Link(Mail mail) =>
        mail.Link == "" ? "" : $"""<p><a href="{HtmlPage.Text(mail.Link)}">{HtmlPage.Text(mail.LinkText)}</a></p>""";

    private async Task WriteAsync(string kind, string extension, string content)
    {
        // The atomic increment gives simultaneous letters different names; without it the later
        // write would replace the earlier file.
        var name = $"{Stamp(time.GetUtcNow())}-{kind}-{Interlocked.Increment(ref _number):0000}.{extension}";
        await File.WriteAllTextAsync(Path.Combine(folder.Outbox, name), content);
    }
}
