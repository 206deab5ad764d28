/*
 * Checks period arithmetic and the lenient reading of reflective records without opening a window
 * or a server. JSON text goes in through Read, the record is built from the resulting dictionary
 * and written out again. The comparison is with a whole string, so key order counts too.
 */
using System.Globalization;
using Tovin.Reflective;

namespace Tovin.Tests;

public class ReflectiveRecordTests
{
    /// <summary>
    /// Weeks run from Monday to Sunday, so Sunday 16 March still belongs to the week of the 10th.
    /// Six months include the anchor's own month: 31 March reaches back to 1 October.
    /// </summary>
    [Theory]
    [InlineData("day", "2025-03-12 18:30", "2025-03-12", "2025-03-12")]
    [InlineData("week", "2025-03-16", "2025-03-10", "2025-03-16")]
    [InlineData("Month", "2025-03-10", "2025-03-10", "2025-03-16")] // unknown, so a week
    [InlineData("month", "2024-02-15", "2024-02-01", "2024-02-29")]
    [InlineData("6months", "2025-03-31", "2024-10-01", "2025-03-31")]
    [InlineData("year", "2025-03-12", "2025-01-01", "2025-12-31")]
    public void A_period_lies_around_its_day(string period, string anchor, string first, string last) =>
        Assert.Equal((Day(first), Day(last)), ReflectivePeriodExtensions.FromApiString(period).PeriodRange(Day(anchor)));

    [Fact]
    public void Odd_values_are_read_leniently()
    {
        // 42.9 is cut to 42, and "VOUS" in capitals is not recognised and gives "tu".
        Assert.Equal(
            """{"enabled":false,"address_form":"tu","warmth":42,"encouragement":50,"default_period":"week","send_indicator_summary":true}""",
            JSON.Serialize(new ReflectivePrefs(Read("""{"enabled":null,"warmth":42.9,"address_form":"VOUS"}""")).ToApiDict()));
        Assert.Equal(
            """{"topics":["a","3"],"requests":[],"conclusions":[]}""",
            JSON.Serialize(new ReflectiveSynthesis(Read("""{"structured":{"topics":["a",null,3]}}""")).BuildStructuredDict()));
        // The bare 7 is no object and is dropped, which leaves one session.
        var session = Assert.Single(new ReflectiveSessionList(Read("""{"items":[7,{"closed_at":"","status":"?"}]}""")).items);
        Assert.True(session is { closedAt: null, isOpen: true });
        Assert.False(new ReflectiveMessage(Read("""{"metadata":{"pending_action":{"confirmed_at":""}}}""")).IsResolved);
    }

    private static DateTime Day(string text) => DateTime.Parse(text, CultureInfo.InvariantCulture);

    private static Dictionary<string, object?> Read(string json) => (Dictionary<string, object?>)JSON.Deserialize(json)!;
}
