/*
 * Pins down what the two speech caches throw away and when. The clip cache in memory goes by the
 * order of first storing, while the cache of MP3 renders on disk goes by size, last use and age.
 * Time comes from the test's own clock, and a newly loaded cache over the same folder plays the
 * part of a restart.
 */
using Tovin.Voice;

namespace Tovin.Tests;

public class SpeechCacheTests : ProgramTest
{
    private static string folder => Path.Combine(AppPaths.data, "edge");

    [Fact]
    public void The_oldest_clip_goes_however_often_it_was_played()
    {
        var (cache, clip) = (new ClipCache(), new Clip([0], 1, 1));
        // Storing "0" again in each round must not renew it: with "50" the cache holds one clip
        // too many, and "0" is the one to go.
        for (var number = 0; number <= 50; number++)
        {
            cache.Store("0", clip);
            cache.Store($"{number}", clip);
        }
        Assert.Equal(Enumerable.Range(1, 50), Enumerable.Range(0, 51).Where(number => cache.Find($"{number}") != null));
    }

    [Fact]
    public void Renders_beyond_the_size_go_by_their_last_use()
    {
        var cache = Load();
        // The first two renders fill the cap to the byte, so both stay. The lookup then makes
        // "read" the more recently used, and one byte more pushes out "unread".
        cache.Put("v", "read", new byte[EdgeMp3Cache.CapBytes - 1]);
        time.Advance(TimeSpan.FromSeconds(1));
        cache.Put("v", "unread", [1]);
        time.Advance(TimeSpan.FromSeconds(1));
        Assert.True(Has(cache, "read"));
        Assert.Equal(2, Directory.GetFiles(folder, "*.mp3").Length);

        cache.Put("v", "new", [1]);

        Assert.Equal([true, false, true], new[] { "read", "unread", "new" }.Select(text => Has(cache, text)));
        Assert.Equal(2, Directory.GetFiles(folder, "*.mp3").Length);
    }

    [Fact]
    public void Renders_last_a_week_from_their_first_storing_and_none_outlives_its_index()
    {
        Load().Put("v", "a", [1]);
        time.Advance(TimeSpan.FromDays(7));
        Assert.True(Has(Load(), "a"));
        // Storing the same text again does not restart the week: exactly seven days still count,
        // one tick more does not.
        Load().Put("v", "a", [2]);
        time.Advance(TimeSpan.FromTicks(1));
        Assert.False(Has(Load(), "a"));
        Assert.Empty(Directory.GetFiles(folder, "*.mp3"));

        Load().Put("v", "b", [1]);
        // With an unreadable index the age of a render is unknown, so loading deletes the MP3 and
        // writes an empty index.
        File.WriteAllText(Path.Combine(folder, "index.json"), "{damaged");
        Load();
        Assert.Equal("""{"entries":[]}""", File.ReadAllText(Directory.GetFiles(folder).Single()));
    }

    private static bool Has(EdgeMp3Cache cache, string text) => cache.TryGet("v", text, out _);

    private static EdgeMp3Cache Load()
    {
        var cache = new EdgeMp3Cache(folder);
        cache.Init();
        return cache;
    }
}
