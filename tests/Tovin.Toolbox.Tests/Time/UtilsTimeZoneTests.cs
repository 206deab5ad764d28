/*
 * Checks zone offsets and Unix time against a fake clock that stands 10.9 seconds after the epoch,
 * with Paris as the local zone.
 */
using Microsoft.Extensions.Time.Testing;
using Tovin.Foundation;
using Tovin.Toolbox.Global;
using Tovin.Toolbox.Time;

namespace Tovin.Toolbox.Tests.Time;

public sealed class UtilsTimeZoneTests : IDisposable
{
    public UtilsTimeZoneTests()
    {
        var time = new FakeTimeProvider(DateTimeOffset.UnixEpoch.AddSeconds(10.9));
        time.SetLocalTimeZone(UtilsTimeZone.OlsonTimeZoneToTimeZoneInfo("Europe/Paris")!);
        Clock.provider = time;
    }

    public void Dispose() => Clock.provider = TimeProvider.System;

    [Theory]
    [InlineData("Asia/Katmandu", 7, 345)]
    [InlineData("America/St_Johns", 1, -210)]
    [InlineData("America/St_Johns", 7, -150)]
    [InlineData("Australia/Darwin", 7, 570)]
    [InlineData("Moon/Tycho", 7, 0)]
    public void MovesADateByTheZonesOffset(string zone, int month, int minutes)
    {
        var date = new DateTime(2025, month, 15, 12, 0, 0, DateTimeKind.Utc);

        var moved = UtilsTimeZone.OlsonTimeZoneToUTCOffset(zone, date);

        // Comparing dates ignores their kind, so it is checked separately.
        Assert.Equal((date.AddMinutes(minutes), DateTimeKind.Utc), (moved, moved.Kind));
    }

    [Fact]
    public void CountsSecondsInUtcAndOnTheLocalClock()
    {
        // Fractions are cut off, and Paris was one hour ahead of UTC in 1970: 10 + 3600 = 3610.
        Assert.Equal((10u, 3610u), (GlobalTools.GetTimeSinceUnixEpoch(bLocal: false), GlobalTools.GetTimeSinceUnixEpoch(bLocal: true)));
        Assert.Equal(new DateTime(1970, 1, 1, 1, 1, 0), GlobalTools.GetDateTimeFromUnixTimestamp(60));
    }
}
