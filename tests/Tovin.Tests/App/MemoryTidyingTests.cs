/*
 * Checks that memory is tidied once after a quiet spell, and only if enough was allocated, little
 * was added between looks and nothing is playing.
 */
using Avalonia.Headless.XUnit;
using Tovin.App;

namespace Tovin.Tests;

public class MemoryTidyingTests : ProgramTest
{
    [AvaloniaTheory]
    [InlineData(MemoryTidying.WorthBytes, 0, false, 1)]
    [InlineData(MemoryTidying.WorthBytes - 1, 0, false, 0)]
    [InlineData(MemoryTidying.WorthBytes, MemoryTidying.QuietBytes + 1, false, 0)]
    [InlineData(MemoryTidying.WorthBytes, 0, true, 0)]
    public void The_window_is_held_only_once_when_it_is_worth_it_and_nothing_happens(long allocated, long eachLook, bool isPlaying, int expected)
    {
        var (lifetime, occasion, tidied) = (new Lifetime(), new Signal(), 0);
        // The lambda reads the parameter anew at each look, so the growth added in the loop is
        // seen.
        new MemoryTidying(() => allocated, () => isPlaying, () => tidied++).Watch(lifetime, occasion);
        for (var look = 0; look < 10; look++)
        {
            occasion.Raise();
            Assert.Equal(look == 0 ? 0 : expected, tidied); // never at the tap itself
            allocated += eachLook;
            Pass(MemoryTidying.QuietTime);
        }
        lifetime.End();
    }
}
