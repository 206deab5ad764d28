using System.Globalization;
using System.Numerics;

namespace Tovin.Foundation.Tests;

public class DicToolsTests
{
    private static readonly Dictionary<string, object?> Values = (Dictionary<string, object?>)JSON.Deserialize("""
        {"null":null, "int":12, "big":5000000000, "half":2.5, "yes":true, "text":"abc", "digits":"42", "decimal":"1.5", "comma":"1,5",
         "true":"TRUE", "day":"Friday", "dayNumber":"5", "noDay":"9", "list":["a",1,null,true,1.5], "object":{"a":1}}
        """)!;

    // A French decimal comma must not find its way into numbers that come from a server.
    public DicToolsTests() => CultureInfo.CurrentCulture = new CultureInfo("fr-FR");

    [Fact]
    public void GivesTheDefaultOnlyForWhatIsMissing()
    {
        foreach (var (dic, key) in new[] { (null, "int"), (Values, "absent"), (Values, "null") })
        {
            Assert.Equal(7, DicTools.GetValueInt32(dic, key, 7));
            Assert.Equal(7L, DicTools.GetValueLong(dic, key, 7));
            Assert.Equal(7f, DicTools.GetValueFloat(dic, key, 7));
            Assert.True(DicTools.GetValueBool(dic, key, true));
            Assert.Equal("x", DicTools.GetValueString(dic, key, "x"));
            Assert.Equal(DayOfWeek.Monday, DicTools.GetValueStringAsEnum(dic, key, DayOfWeek.Monday));
            Assert.Null(DicTools.GetValueList(dic, key));
            Assert.Null(DicTools.GetValueDictionary(dic, key));
            Assert.Null(DicTools.GetValueListAsStringArray(dic, key));
        }
        Assert.Throws<FormatException>(() => DicTools.GetValueInt32(Values, "text"));
        Assert.Throws<FormatException>(() => DicTools.GetValueFloat(Values, "comma"));
        Assert.Throws<FormatException>(() => DicTools.GetValueBool(Values, "text"));
        Assert.Throws<OverflowException>(() => DicTools.GetValueInt32(Values, "big"));
        Assert.Throws<InvalidCastException>(() => DicTools.GetValueInt32(Values, "list"));
    }

    [Fact]
    public void ConvertsBetweenNumbersTextsAndBooleans()
    {
        Assert.Equal([12, 2, 1, 42], new[] { "int", "half", "yes", "digits" }.Select(key => DicTools.GetValueInt32(Values, key)));
        Assert.Equal([12f, 2.5f, 1.5f], new[] { "int", "half", "decimal" }.Select(key => DicTools.GetValueFloat(Values, key)));
        Assert.Equal([true, true, false], new[] { "int", "true", "list" }.Select(key => DicTools.GetValueBool(Values, key)));
        Assert.Equal(["12", "2.5", "True", null], new[] { "int", "half", "yes", "object" }.Select(key => DicTools.GetValueString(Values, key)));
        Assert.Equal("a|1||True|1.5", string.Join("|", DicTools.GetValueListAsStringArray(Values, "list")!));
    }

    [Theory]
    [InlineData("day", DayOfWeek.Friday)]
    [InlineData("dayNumber", DayOfWeek.Friday)]
    [InlineData("noDay", DayOfWeek.Monday)]
    [InlineData("text", DayOfWeek.Monday)]
    public void KnowsOnlyMembersOfAnEnumeration(string key, DayOfWeek expected) =>
        Assert.Equal(expected, DicTools.GetValueStringAsEnum(Values, key, DayOfWeek.Monday));

    [Fact]
    public void ReadsTheRarerTypes()
    {
        Assert.Equal((12, 42u), (DicTools.GetValueInt16(Values, "int"), DicTools.GetValueUInt32(Values, "digits")));
        Assert.Equal(1.5, DicTools.GetValueDouble(Values, "decimal"));
        Assert.Throws<OverflowException>(() => DicTools.GetValueUInt32(Values, "big"));
        Assert.Throws<FormatException>(() => DicTools.GetValueDouble(Values, "comma"));
        Assert.Equal("xA?????", string.Concat(new object?[] { "x", 65L, "xy", true, 65.0, 70000L, null }.Select(value => ConvertTools.ToChar(value, '?'))));
        Assert.Equal(new DateTime(2025, 3, 4), ConvertTools.ToDateTime("03/04/2025"));
        Assert.True(ConvertTools.ToBool('a'));
    }

    [Fact]
    public void ReadsArraysAsTypesVectorsAndColours()
    {
        var numbers = JSON.Deserialize("""[1, "2", null, 3.5, 9]""") as List<object?>;
        var colour = new Vector4(0.1f, 0.2f, 0.3f, 1);

        Assert.Equal([1, 2, 0, 4, 9], DicTools.GetValueListAsIntArray(numbers)!);
        Assert.Equal(new Vector2(1, 2), DicTools.GetValueListAsVector2(numbers));
        Assert.Equal(new Quaternion(1, 2, 0, 3.5f), DicTools.GetValueListAsQuaternion(numbers));
        Assert.Null(DicTools.GetValueListAsVector3([1L, 2L]));
        Assert.Equal(colour, DicTools.GetValueListAsColor(JSON.Deserialize(JSON.Serialize(DicTools.GetColorAsValueList(colour))) as List<object?>));
        Assert.Equal(colour, DicTools.GetValueListAsColor(Values, "object", colour));
        Assert.Equal([DayOfWeek.Friday, default, default], DicTools.GetValueListAsEnumArray<DayOfWeek>(["Friday", "friday", null])!);
        Assert.Throws<InvalidCastException>(() => DicTools.GetValueListAsEnumArray<DayOfWeek>([5L]));
    }

    [Fact]
    public void ParsesWithoutFailing()
    {
        Assert.Equal([true, false, false, true], new[] { "1", "0", " FALSE ", "no" }.Select(text => ParseTools.ParseBoolSafe(text, true)));
        Assert.Equal((7u, 7L, 1500.0), (ParseTools.ParseUIntSafe("-1", 7), ParseTools.ParseLongSafe("1.0", 7), ParseTools.ParseDoubleSafe(" 1.5e3 ")));
        Assert.Equal((1.5f, 1.5f), (ParseTools.ParseFloatSafe("1.5"), ParseTools.ParseFloatSafe("1,5", bUseCulture: true)));
        Assert.Equal(FileShare.Read | FileShare.Delete, ParseTools.ParseEnumSafe("Read, Delete", FileShare.None));
        Assert.Equal(FileShare.Write, ParseTools.ParseEnumSafe("1025", FileShare.Write));
        Assert.Equal(FileShare.Read, ParseTools.ParseEnumSafeNoCase("READ", FileShare.None));
    }
}
