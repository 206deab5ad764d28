/*
 * Tests logging through the log file itself: Logged empties the file, runs an action and returns
 * what was written. The switches are static, so one turned on in a test stays on after it.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Debugging;

namespace Tovin.Toolbox.Tests.Debugging;

public class DebugLogTests
{
    private enum Key { Net, Label }

    [Fact]
    public void AnEntryCarriesItsStackAndAKeyedOneNeedsItsSwitch()
    {
        Assert.Matches("(?s)INFO x\n\n.*DebugLogTests.*Context: 7", Logged(() => DLog.LogWarningWebservice("x", 7)));
        Assert.Empty(Logged(() => DebugKeys.DebugLog("x", Key.Net)));
        DebugKeys.logDebugsShowState["Net"] = true;
        Assert.Contains("WARNING x", Logged(() => DebugKeys.DebugLogWarning("x", Key.Net)));
        // Net is switched on by now, yet both of these calls still write nothing.
        Assert.Empty(Logged(() => DLog.Log("x", Key.Net)) + Logged(() => DLog.Log("x", "Net")));
        Assert.False(DebugKeys.BoolVisualDebug(Key.Label));
        Assert.Throws<InvalidCastException>(() => DebugKeys.StringVisualDebug(Key.Label));
    }

    [Fact]
    public void GrowthIsMeasuredFromWhereTheHeapLastFell()
    {
        var held = new List<byte[]>();
        // The array is created in a method of its own so that no temporary in this frame keeps it
        // alive after the list is cleared.
        Hold(held);
        Trace();
        held.Clear();
        var (fallen, next) = (Trace(), Trace());
        Assert.InRange(fallen[1], long.MinValue, -20_000_000);
        // After a fall the baseline is the fallen size, so both differences in the next line are
        // measured from there.
        Assert.Equal([next[0] - fallen[0], next[0] - fallen[0]], next[1..]);

        static void Hold(List<byte[]> held) => held.Add(new byte[40_000_000]);
        static long[] Trace() => [.. Logged(MemoryLeak.ShowUsedMemory).Split("[MEM] ")[1].Split(' ').Select(long.Parse)];
    }

    private static string Logged(Action action)
    {
        var file = AppPaths.GetFile(AppPaths.data, "log.txt");
        File.WriteAllText(file, "");
        action();
        return File.ReadAllText(file);
    }
}
