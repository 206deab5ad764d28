/*
 * Checks the random generator, the drawing of values without repetition, and the cipher with its
 * text decoding. RndHandler holds the seed that Rnd and RndArray also draw from, so a test that
 * seeds it gets repeatable results. The array is compared with a simple sorted set, the cipher
 * with fixed bytes.
 */
using Tovin.Toolbox.Randomness;

namespace Tovin.Toolbox.Tests.Randomness;

public class RandomnessTests
{
    [Fact]
    public void TheGeneratorReachesThePublishedCheckValue()
    {
        RndHandler.RndSeed(1);
        // ToArray makes the 10,000 draws happen. LINQ's Last may call the selector of a range just
        // once, which would give the first draw.
        var tenThousandth = Enumerable.Range(0, 10_000).Select(_ => RndHandler.Rnd()).ToArray()[^1];
        Assert.Equal(1043618065.0 / int.MaxValue + 2.33e-10, tenThousandth);
    }

    [Fact]
    public void DrawsFillTheirRangesAndNoMore()
    {
        RndHandler.RndSeed(7);
        // MinMax includes both ends, and a maximum below the minimum gives the minimum. RndRange
        // leaves out its upper end, and between -2 and 2 the lower one does not turn up either.
        Assert.Equal([-1, 0, 1, 2], Seen(() => Rnd.MinMax(-1, 2)));
        Assert.Equal([3], Seen(() => Rnd.MinMax(3, 1)));
        Assert.Equal([0], Seen(() => Rnd.Max(-5)));
        Assert.Equal([-1, 0, 1], Seen(() => RndHandler.RndRange(-2, 2)));
        Assert.Equal([uint.MaxValue - 2, uint.MaxValue - 1], Seen(() => RndHandler.RndRange(uint.MaxValue - 2, uint.MaxValue)));
        Assert.InRange(Seen(Rnd.Get)[^1], int.MaxValue / 2, int.MaxValue - 1);

        // With 500 draws, missing one of four values is practically impossible. Sorting puts the
        // largest draw last.
        static T[] Seen<T>(Func<T> draw) => [.. Enumerable.Range(0, 500).Select(_ => draw()).Distinct().Order()];
    }

    [Theory]
    [InlineData(1u)]
    [InlineData(10u)]
    [InlineData(64u)]
    public void AnArrayTakesTheDrawnOneOfItsFreeValues(uint count)
    {
        var random = new Random(1);
        var array = new RndArray(count);
        var all = Enumerable.Range(0, (int)count).Select(value => (uint)value);
        var free = new SortedSet<uint>(all);
        for (var step = 0; step < 3000; step++)
        {
            var (value, seed, action) = ((uint)random.Next((int)count), (uint)random.Next(), random.Next(6));
            if (action == 0)
            {
                Assert.Equal(free.Add(value), array.SetValueAsAvailable(value));
            }
            else if (action == 1)
            {
                Assert.Equal(free.Remove(value), array.SetValueAsChoosen(value));
            }
            else
            {
                // An empty array is refilled by the next choice, not by the one that empties it,
                // so the count left can be zero in between.
                free.UnionWith(free.Count == 0 ? all : []);
                RndHandler.RndSeed(seed);
                // The draw is a rank among the free values in ascending order: with 2, 5 and 9
                // free, a draw of 1 gives 5. Seeding again below lets the array repeat this very
                // draw, so it must draw once and over the same range.
                var expected = free.ElementAt(Rnd.Max(free.Count - 1));
                free.Remove(expected);
                RndHandler.RndSeed(seed);
                Assert.Equal(expected, array.ChooseValue());
            }
            Assert.Equal((uint)free.Count, array.GetNbrLeft());
        }

        array.Destroy();
        Assert.Throws<IndexOutOfRangeException>(() => array.ChooseValue());
    }

    [Theory]
    [InlineData(5u)]
    [InlineData(0u)]
    public void ANewCycleNeverRepeatsTheLastValueEvenWithoutASeed(uint seed)
    {
        RndHandler.RndSeed(seed);
        var array = new RndArray(3, bEnsureNoRepeat: true);
        var last = array.ChooseValue();
        for (var cycle = 0; cycle < 200; cycle++)
        {
            // Without the rule, one cycle in three would start with the previous value, so 200
            // cycles would show a failure.
            array.Reset();
            var first = array.ChooseValue();
            Assert.NotEqual(last, first);
            last = first;
        }
    }

    [Fact]
    public void TheCipherKeepsTheFormatOfExistingFiles()
    {
        var cipher = new RC4();
        cipher.SetKey("Clé");
        // Both from a separate implementation. The published cipher begins the same and goes on differently.
        Assert.Equal("9654F205101E90EAD8", Convert.ToHexString(cipher.Encrypt("Plaintext")!));
        Assert.Equal("002A2132C8D72A00", Convert.ToHexString(cipher.Encrypt(new byte[3000])![^8..]));
        // Encrypting twice restores the text, which requires each call to restart the key stream.
        Assert.Equal("déjà vu", cipher.EncryptToString(cipher.Encrypt("déjà vu")));

        cipher.SetKey(null);
        Assert.Null(cipher.Encrypt("text"));
        cipher.SetKey("");
        Assert.Throws<InvalidOperationException>(() => cipher.Encrypt("text"));
    }

    [Theory]
    [InlineData("EFBBBF4142", "\uFEFFAB")]
    [InlineData("0000FEFF00000041", "\uFEFFA")]
    [InlineData("2B2F76382D41", "\uFEFFA")]
    [InlineData("FEFF00410042", "\uFEFFAB")]
    [InlineData("FFFE41004200", "\uFEFFAB")]
    [InlineData("2B2F7638", "+/v8")]
    public void TextIsDecodedByItsMarkFromFiveBytesOn(string bytes, string text) => Assert.Equal(text, RC4.DecodeText(Convert.FromHexString(bytes)));
}
