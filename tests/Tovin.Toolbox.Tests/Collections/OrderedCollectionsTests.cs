/*
 * Compares the ordered collections with simple models built from platform types. In the long tests
 * each step does the same to both, compares the returned value and then the whole content, so a
 * fault shows at the step that causes it. The random numbers are seeded, which makes a failure
 * repeatable. The last two tests check bounds and enumeration with fixed examples.
 */
using Tovin.Toolbox.Collections;
using Pairs = Tovin.Toolbox.Collections.SortedMultiList<int, string?>;

namespace Tovin.Toolbox.Tests.Collections;

public class OrderedCollectionsTests
{
    /// <summary>Many numbers share a rank, and the order is not the natural one.</summary>
    private static readonly Comparer<int> TensDescending = Comparer<int>.Create((a, b) => b / 10 - a / 10);

    /// <summary>
    /// Within a rank, Append puts the newest last and Prepend puts it first.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void MultiSetAgreesWithAStableSortOfWhatCameIn(bool prepend)
    {
        var random = new Random(1);
        var set = new MultiSet<int>(prepend ? MultiSet<int>.Policy.Prepend : MultiSet<int>.Policy.Append, TensDescending);
        List<int> arrivals = [];
        for (var step = 0; step < 3000; step++)
        {
            // Eighty numbers in eight ranks, so equal ranks and items already held are frequent.
            var item = random.Next(80);
            var isHeld = arrivals.Contains(item);
            Assert.Equal(isHeld, set.Contains(item));
            if (random.Next(2) == 0)
                Assert.Equal(arrivals.Remove(item), set.Remove(item));
            else if (set.Add(item))
                arrivals.Insert(prepend ? 0 : arrivals.Count, item);
            else
                Assert.True(isHeld);
            Assert.Equal(arrivals.Distinct().Order(TensDescending), set.ToArray());
        }
    }

    [Theory]
    [InlineData(Pairs.Policy.Append)]
    [InlineData(Pairs.Policy.Prepend)]
    public void SortedMultiListAgreesWithAStableSortOfWhatCameIn(Pairs.Policy policy)
    {
        var random = new Random(2);
        var list = new Pairs(policy);
        List<KeyValuePair<int, string?>> model = [];
        for (var step = 0; step < 3000; step++)
        {
            // Few keys and values, null among them, so that the same pair comes up often.
            var pair = KeyValuePair.Create(random.Next(8), random.GetItems<string?>([null, "a", "b", "c", "d"], 1)[0]);
            Assert.Equal(model.Contains(pair), list.Contains(pair));
            switch (random.Next(4))
            {
                case 0:
                    Assert.Equal(model.Remove(pair), list.Remove(pair));
                    break;
                case 1:
                    // The first pair with this value in key order goes. Any stops at the
                    // successful removal, so the model is not enumerated further after it has
                    // changed.
                    Assert.Equal(model.Where(held => held.Value == pair.Value).Take(1).Any(model.Remove), list.RemoveValue(pair.Value));
                    break;
                default:
                    Assert.Equal(!model.Contains(pair), list.Add(pair.Key, pair.Value));
                    // OrderBy is stable, so putting the pair at the end or the front of the model
                    // decides its place among equal keys.
                    if (!model.Contains(pair))
                        model = [.. (policy == Pairs.Policy.Append ? model.Append(pair) : model.Prepend(pair)).OrderBy(held => held.Key)];
                    break;
            }
            Assert.Equal(model, list.Keys.Zip(list.Values, KeyValuePair.Create));
        }
    }

    [Fact]
    public void SortedSetAgreesWithThePlatformsAndKeepsTheFirstOfARank()
    {
        var random = new Random(3);
        // 38 has the rank of 31, which is already there, so it is dropped. The model is therefore
        // built without it.
        var set = new Toolbox.Collections.SortedSet<int>([31, 5, 38], TensDescending);
        var model = new System.Collections.Generic.SortedSet<int>([31, 5], TensDescending);
        for (var step = 0; step < 3000; step++)
        {
            int item = random.Next(300), other = random.Next(300);
            Assert.Equal(model.Contains(item), set.Contains(item));
            if (random.Next(3) > 0)
                Assert.Equal(model.Remove(item), set.Remove(item));
            else
                Assert.Equal(model.Add(item) | model.Add(other), set.AddRange([item, other]));
            Assert.Equal(model.ToArray(), Enumerable.Range(0, set.Count).Select(index => set[index]));
        }
    }

    [Fact]
    public void PriorityQueueServesTheSmallestNumberThenTheOldest()
    {
        var random = new Random(4);
        var queue = new PriorityQueue<int>();
        // The arrival number makes each rank unique, as the platform's queue promises no order
        // among equal priorities.
        var model = new PriorityQueue<int, (int priority, int arrival)>();
        for (var step = 0; step < 3000; step++)
        {
            if (random.Next(5) < 2 && model.TryDequeue(out var item, out var rank))
            {
                Assert.Equal((rank.priority, item, item), (queue.PeekPriority(), queue.Peek(), queue.Pop()));
                continue;
            }
            // Comparing the two extremes by subtraction would overflow and give the wrong order.
            var priority = random.GetItems([int.MinValue, -2, 0, 1, 5, int.MaxValue], 1)[0];
            queue.Add(priority, step);
            model.Enqueue(step, (priority, step));
        }
        Assert.Equal(model.UnorderedItems.OrderBy(entry => entry.Priority).Select(entry => entry.Element), queue.ToArray());

        queue.Clear();
        Assert.Equal("Priority queue does not have any element.", Assert.Throws<IndexOutOfRangeException>(() => queue.Pop()).Message);
    }

    [Fact]
    public void CopiesStayInsideTheCollectionAndTheArray()
    {
        var set = new MultiSet<int>([4, 3, 2, 1]);
        var array = new int[6];
        // With two arguments the number is a place in the array, with three it is where reading in
        // the set begins. The first call fills places 2 to 5 with 1, 2, 3, 4; the second takes
        // three elements from index 1 and puts 2, 3, 4 at the front.
        set.CopyTo(array, 2);
        set.CopyTo(array, 1, 3);
        Assert.Equal([2, 3, 4, 2, 3, 4], array);

        // Either the array has too little room or the set too few elements. With int.MaxValue the
        // sum of start and count would overflow.
        Action[] outside =
        [
            () => set.CopyTo(new int[3]), () => set.CopyTo(array, 3), () => set.CopyTo(array, 2, 3), () => set.CopyTo(array, -1, 1),
            () => set.CopyTo(array, 1, int.MaxValue), () => new Pairs([new(1, "a")]).RemoveRange(0, 2), () => _ = new MultiSet<int>(-1),
        ];
        Assert.All(outside, action => Assert.Throws<ArgumentOutOfRangeException>(action));
        // A refused copy has written nothing.
        Assert.Equal([2, 3, 4, 2, 3, 4], array);
    }

    [Fact]
    public void AnEnumeratorReadsTheLiveCollectionAndKeepsItsLastElement()
    {
        var set = new MultiSet<int>([1, 3]);
        var walk = set.GetEnumerator();
        Assert.Equal((0, true, 1), (walk.Current, walk.MoveNext(), walk.Current));
        // Added during the walk and behind the element just read, so the next step must find it.
        set.Add(2);
        // Past the end MoveNext stays false and Current keeps 3; Reset brings back the default 0.
        Assert.Equal((true, 2, true, false, false, 3), (walk.MoveNext(), walk.Current, walk.MoveNext(), walk.MoveNext(), walk.MoveNext(), walk.Current));
        walk.Reset();
        Assert.Equal((0, true, 1), (walk.Current, walk.MoveNext(), walk.Current));
    }
}
