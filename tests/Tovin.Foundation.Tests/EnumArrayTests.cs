namespace Tovin.Foundation.Tests;

public class EnumArrayTests
{
    private enum Sparse { Last = -1, First = 0, Second = 5, Third = 10 }

    [Fact]
    public void TablesHaveASlotForEachMember()
    {
        var table = new EnumArray<Sparse, string> { [Sparse.Third] = "3", [Sparse.Last] = "last" };

        Assert.Equal([null, null, "3", "last"], table);
        Assert.Equal("3", table[Sparse.Third]);
        Assert.Throws<IndexOutOfRangeException>(() => table[(Sparse)7]);

        var copy = new EnumArray<Sparse, string>(table) { [2] = "changed" };
        copy.ToArray()[3] = "lost";
        Assert.Equal(("3", "changed", "last"), (table[Sparse.Third], copy[Sparse.Third], copy[Sparse.Last]));
    }
}
