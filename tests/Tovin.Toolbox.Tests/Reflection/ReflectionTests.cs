/*
 * Checks the lookup of extension methods by reflection and the storing of a rectangle. The lookup
 * runs against the Samples class below, whose signatures each stand for one rule, so changing one
 * changes what a case proves.
 */
using System.Drawing;
using Tovin.Toolbox.Reflection;

namespace Tovin.Toolbox.Tests.Reflection;

public class ReflectionTests
{
    [Theory]
    [InlineData(nameof(Samples.Overloaded), typeof(string), typeof(string))]
    [InlineData(nameof(Samples.Overloaded), typeof(float), null)]
    [InlineData(nameof(Samples.Alone), typeof(string), typeof(int))]
    [InlineData(nameof(Samples.OfTheBase), typeof(int), null)]
    [InlineData(nameof(Samples.NoExtension), typeof(int), null)]
    public void AnExtensionIsFoundByItsExactTypeAndAmongOverloadsByItsParameters(string name, Type asked, Type? found)
    {
        var method = typeof(MemoryStream).GetExtensionMethod(typeof(Samples).Assembly, name, [asked]);
        // Parameter 0 is the extended stream, so the asked type is compared with parameter 1.
        Assert.Equal(found, method?.GetParameters()[1].ParameterType);
    }

    [Fact]
    public void ARectangleSurvivesStoring()
    {
        // The fifth number is ignored, while fewer than four throw.
        var stored = Stored.AndReadBack(SerializableRect.FromFloatArray([1, 2, 3, 4, 5]));
        Assert.Equal(new RectangleF(1, 2, 3, 4), (RectangleF)stored);
        Assert.Throws<IndexOutOfRangeException>(() => SerializableRect.FromFloatArray([1, 2, 3]));
    }
}

internal static class Samples
{
    public static void Overloaded(this MemoryStream stream, int number) { }

    public static void Overloaded(this MemoryStream stream, string text) { }

    internal static void Alone(this MemoryStream stream, int number) { }

    /// <summary>
    /// Extends the base class, so a search on MemoryStream does not find it.
    /// </summary>
    public static void OfTheBase(this Stream stream, int number) { }

    public static void NoExtension(MemoryStream stream, int number) { }
}
