/*
 * Checks conversions with a fallback, flag arrays, run-length coding, array searches, temperatures
 * and the singleton. Each test stands alone, and most pair a normal case with one that must fail
 * or be refused.
 */
using Tovin.Foundation;
using Tovin.Toolbox.Objects;
using Tovin.Toolbox.Values;

namespace Tovin.Toolbox.Tests.Values;

public class ValueToolsTests
{
    private sealed class Shared : Singleton<Shared>;

    [Fact]
    public void ATryFailsSoftlyOnlyForMissingValuesAndUnreadableTexts()
    {
        // Tuple parts are evaluated from left to right, so the variable is read after the call has
        // set it.
        Assert.Equal((true, 12), (TryConvertTools.ToInt32("12", out var number, 7), number));
        Assert.Equal((false, 7), (TryConvertTools.ToInt32("1.5", out number, 7), number));
        Assert.Equal((false, 7), (TryConvertTools.ToInt32(null, out number, 7), number));
        Assert.Equal((false, '?'), (TryConvertTools.ToChar("ab", out var unit, '?'), unit));
        Assert.Equal(7, TryConvertTools.ToDoubleFromNumberOrInt("1,5", 7));
        // A number out of range or a type that cannot be converted still throws, instead of giving
        // the fallback.
        Assert.Throws<OverflowException>(() => TryConvertTools.ToInt16(70000L, out _));
        Assert.Throws<InvalidCastException>(() => TryConvertTools.ToBool(new List<object?>(), out _));
    }

    [Fact]
    public void FlagsGoBySlotAndWrapAfter32()
    {
        var keys = new EnumArray<ConsoleKey, bool> { [1] = true };

        // Bits 0, 2 and 31 are set, and the flag set before in slot 1 is cleared. Slots from 32 on
        // repeat the bits, so 32 and 34 are set as well.
        keys.FromUInt(0x8000_0005);

        Assert.Equal([0, 2, 31, 32, 34], Enumerable.Range(0, 40).Where(slot => keys[slot]));
        Assert.Equal(0x8000_0005, keys.ToUInt());
    }

    [Fact]
    public void RunsComeBackAndDamagedOnesAreRefused()
    {
        var random = new Random(1);
        int[] values = [.. Enumerable.Range(0, 500).Select(_ => random.Next(3))];

        // A run is stored as its length and then its value.
        Assert.Equal([3, 7, 2, 4], UtilsArray.Sequentialize([7, 7, 7, 4, 4]));
        Assert.Equal(values, UtilsArray.Desequentialize(UtilsArray.Sequentialize(values)));
        // A run with a negative length adds nothing.
        Assert.Equal([5], UtilsArray.Desequentialize([-2, 9, 1, 5]));
        Assert.Throws<FormatException>(() => UtilsArray.Desequentialize([1]));
        // Two such lengths add up to more than an int holds, and this must be noticed before the
        // result is built.
        Assert.Throws<FormatException>(() => UtilsArray.Desequentialize([int.MaxValue, 1, int.MaxValue, 1]));
    }

    [Fact]
    public void SearchesByTypeAndById()
    {
        object[] errors = [new ArgumentNullException(), new ArgumentException()];
        IIdentifiable[] named = [new StringIdentifiable("a"), new StringIdentifiable("b")];

        // The single search wants the exact type and skips the derived exception, while the plural
        // one accepts both.
        Assert.Same(errors[1], UtilsArray.GetElementByType<ArgumentException>(errors));
        Assert.Equal(errors, UtilsArray.GetElementsByType<ArgumentException>(errors));
        // The first fitting type in the list wins, so Exception comes before object.
        Assert.Equal(typeof(Exception), new[] { typeof(string), typeof(Exception), typeof(object) }.FirstAssignableTypeForObject(errors[0]));
        Assert.Same(named[1], UtilsArray.GetElementFromId(named, "b"));
        // Elements are matched by id, so a new object with the id "a" counts as the same, but the
        // bare string "b" does not.
        Assert.True(UtilsArray.AreSameElements(named, [new StringIdentifiable("a"), named[1]]));
        Assert.False(UtilsArray.AreSameElements(named, [named[0], "b"]));
        Assert.False(UtilsArray.AreSameElements(named, [named[0]]));
    }

    [Fact]
    public void ConvertsTemperatures() => Assert.Equal((212, 100), (UtilsUnit.CelsiusToFahrenheit(100.0), UtilsUnit.FahrenheitToCelsius(212.0)));

    [Fact]
    public void ASingletonIsMadeAnewAfterItsEnd()
    {
        var first = Shared.instance;
        Assert.Same(first, Shared.instance);

        // Dropping the instance lets the next access create another.
        Shared.DestroyInstance();

        Assert.False(Shared.IsInstanceValid());
        Assert.NotSame(first, Shared.instance);
    }
}
