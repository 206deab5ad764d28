using System.Globalization;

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
}
