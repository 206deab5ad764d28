using System.Globalization;
using System.Text;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>
/// Answers a calendar in the form in which programs exchange them. It leaves event by event: there may be tens of thousands,
/// each with its own copy of a long text.
/// </summary>
sealed class FeedAnswer(string name, IEnumerable<FeedEvent> events) : IResult
{
    /// <summary>In bytes. What is longer goes on in the next line, after a space.</summary>
    private const int LongestLine = 75;

    /// <summary>Few readers at a time have their turn, and a slow one must not keep the others waiting for hours.</summary>
    private static readonly TimeSpan TimeToTake = TimeSpan.FromMinutes(1);

    public async Task ExecuteAsync(HttpContext context)
    {
        context.Response.ContentType = FeedFile.ContentType;
        var time = context.RequestServices.GetRequiredService<TimeProvider>();
        using var limit = new CancellationTokenSource(TimeToTake, time);
        using var end = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, context.RequestAborted);
        await using var answer = new StreamWriter(context.Response.Body, bufferSize: 16_000);
        try
        {
            foreach (var piece in Write(time.GetUtcNow().UtcDateTime))
                await answer.WriteAsync(piece, end.Token);
        }
        catch (OperationCanceledException)
        {
            context.Abort(); // a half calendar must not look whole
        }
    }

    /// <summary>The calendar in pieces, the same text builder each time.</summary>
    internal IEnumerable<StringBuilder> Write(DateTime now)
    {
        var text = new StringBuilder();
        Add("BEGIN:VCALENDAR");
        Add("VERSION:2.0");
        Add("PRODID:-//Tovin//Tovin//FR");
        Add("X-WR-CALNAME:" + Escape(name));
        yield return text;
        foreach (var item in events)
        {
            text.Clear();
            Add("BEGIN:VEVENT");
            Add("UID:" + item.Uid);
            Add("DTSTAMP" + Time(now, isDay: false));
            Add("DTSTART" + Time(item.Times.Start, item.Times.AllDay));
            Add("DTEND" + Time(item.Times.End, item.Times.AllDay));
            Add("SUMMARY:" + Escape(item.Words.Title));
            Add("LOCATION:" + Escape(item.Words.Location));
            Add("DESCRIPTION:" + Escape(item.Words.Description));
            Add("END:VEVENT");
            yield return text;
        }
        text.Clear();
        Add("END:VCALENDAR");
        yield return text;

        void Add(string line)
        {
            var (begin, length) = (0, 0);
            for (var index = 0; index < line.Length;)
            {
                Rune.DecodeFromUtf16(line.AsSpan(index), out var letter, out var taken);
                length += letter.Utf8SequenceLength;
                if (length > LongestLine)
                {
                    text.Append(line, begin, index - begin).Append("\r\n ");
                    (begin, length) = (index, 1 + letter.Utf8SequenceLength);
                }
                index += taken;
            }
            text.Append(line, begin, line.Length - begin).Append("\r\n");
        }
    }

    private static string Time(DateTime time, bool isDay) => isDay
        ? $";VALUE=DATE:{Days.Of(time):yyyyMMdd}"
        : ":" + time.ToString(EventReader.RecurrenceIdFormat, CultureInfo.InvariantCulture);

    /// <summary>Strict readers refuse a whole file for one control character.</summary>
    private static string Escape(string? text)
    {
        text = (text ?? "").Replace(@"\", @"\\").Replace(";", @"\;").Replace(",", @"\,").Replace("\n", @"\n");
        return text.Any(letter => char.IsControl(letter) && letter != '\t') ? string.Concat(text.Where(letter => !char.IsControl(letter) || letter == '\t')) : text;
    }
}
