/*
 * Checks that a dictionary container shows its source live, and that bit mask lists filter
 * correctly after being stored and read back.
 */
using Tovin.Toolbox.Collections;

namespace Tovin.Toolbox.Tests.Collections;

public class ContainerTests
{
    [Fact]
    public void ADictionaryContainerIsALiveViewAndItsCloneIsNot()
    {
        var view = new DictionaryContainer<string, int>(null);
        Assert.Equal((true, true, 0), (view.isNull, view.isNullOrEmpty, view.Count));

        Dictionary<string, int> owned = [];
        view.UpdateDatas(owned);
        Assert.Equal((false, true), (view.isNull, view.isNullOrEmpty));

        // Both are taken before the dictionaries change: the keys still follow owned, the clone
        // does not.
        var (keys, clone) = (view.Keys, view.CreateAndGetDictionaryCloneOfData());
        owned["a"] = 1;
        clone["b"] = 2;
        Assert.Equal(["a"], keys);
        Assert.Equal((1, false, false), (view["a"], view.ContainsKey("b"), clone.ContainsKey("a")));
    }

    [Theory]
    [InlineData(0b0000, "a b a")]
    [InlineData(0b0010, "a b")]
    [InlineData(0b0110, "a")]
    [InlineData(0b0111, "")]
    public void AStoredBitMaskListPicksTheTextsThatCarryAllFlags(int flags, string expected)
    {
        // An entry is picked if it has all the asked bits, so 0 picks everything. Order and
        // duplicates are kept.
        var list = new BitMaskList();
        list.List.AddRange([new("a", 0b0110), new("b", 0b0011), new("a", 0)]);
        var lists = new MasterList();
        lists.Add(Stored.AndReadBack(list).ContainerList(flags));
        Assert.Equal(expected, string.Join(' ', Stored.AndReadBack(lists)[0].List));
    }
}
