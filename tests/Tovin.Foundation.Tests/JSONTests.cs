using System.Globalization;
using System.Numerics;

namespace Tovin.Foundation.Tests;

public class JSONTests
{
    [Theory]
    // What every document uses.
    [InlineData("""{"b": [1, -2.5, "x"], "a": {"t": true, "f": false, "n": null}}""", """{"b":[1,-2.5,"x"],"a":{"t":true,"f":false,"n":null}}""")]
    [InlineData("""{"a":1,"b":2,"a":3}""", """{"a":3,"b":2}""")]
    [InlineData("""["\"\\\/\b\f\n\r\t", "\u00e9é\ud83d\ude00"]""", """["\"\\/\b\f\n\r\t","\u00e9\u00e9\ud83d\ude00"]""")]
    // Numbers keep their value, however they are written.
    [InlineData("[1E-05, 1e5, 1.5E+3, 9223372036854775807, 9223372036854775808, 1e999]", "[1E-05,100000,1500,9223372036854775807,9.223372036854776E+18,null]")]
    // Forgiven: commas.
    [InlineData("[,1 2,,3,]", "[1,2,3]")]
    [InlineData("[1\u00a02\u2028true]", "[1,2,true]")]
    [InlineData("""{"a":1 "b":2,}""", """{"a":1,"b":2}""")]
    // Not forgiven: the broken object or array is null, what surrounds it stays.
    [InlineData("""{"a":foo,"b":NaN}""", """{"a":null,"b":null}""")]
    [InlineData("""{a:1}""", "null")]
    [InlineData("[1,foo]", "null")]
    [InlineData("[:]", "[null]")]
    [InlineData("[1,{\"a\":2}", "null")]
    [InlineData("<html>", "null")]
    [InlineData("", "null")]
    // An unclosed string or escape ends with the text.
    [InlineData("\"abc", "\"abc\"")]
    [InlineData("\"abc\\", "\"abc\"")]
    public void ReadsAndWrites(string text, string expected) =>
        Assert.Equal(expected, JSON.Serialize(JSON.Deserialize(text)));

    [Fact]
    public void RefusesWhatCannotBeReadSafely()
    {
        Assert.Throws<FormatException>(() => JSON.Deserialize("\"\\u00zz\""));
        Assert.Throws<FormatException>(() => JSON.Deserialize("\"\\u00"));
        Assert.Throws<FormatException>(() => JSON.Deserialize(new string('[', 1_000_000)));
        Assert.NotNull(JSON.Deserialize(string.Concat(Enumerable.Repeat("[{},[]],", 1000)).Insert(0, "[") + "]"));
    }

    [Fact]
    public void WritesTheProgramsOwnValuesWhateverTheLanguage()
    {
        CultureInfo.CurrentCulture = new CultureInfo("fr-FR");
        var values = new Dictionary<string, object?>
        {
            ["float"] = 0.1f,
            ["infinite"] = double.PositiveInfinity,
            ["unknown"] = float.NaN,
            ["day"] = DayOfWeek.Monday,
            ["array"] = new[] { 1, 2 },
            ["query"] = new[] { "a" }.Where(text => text != ""),
            ["map"] = new Dictionary<int, bool> { [7] = true },
        };

        Assert.Equal("""{"float":0.1,"infinite":null,"unknown":null,"day":"Monday","array":[1,2],"query":["a"],"map":{"7":true}}""", JSON.Serialize(values));
    }

    [Fact]
    public void LaysOutObjectsAndVectors()
    {
        var values = new Dictionary<string, object?>
        {
            ["flat"] = new Vector2(1, 2.5f),
            ["list"] = new object[] { 1, new Vector3(1, 2, 3) },
            ["empty"] = new Dictionary<string, int>(),
        };
        const string Compact = """{"flat":[{"x":1,"y":2.5}],"list":[1,{"x":1,"y":2,"z":3}],"empty":{}}""";

        Assert.Equal(Compact, JSON.Serialize(values));
        Assert.Equal(
            "\n{\n\t\"flat\":[\n\t{\n\t\t\"x\":1,\n\t\t\"y\":2.5\n\t\t\n\t}],\n\t\"list\":[1,\n\t{\n\t\t\"x\":1,\n\t\t\"y\":2,\n\t\t\"z\":3\n\t}],"
            + "\n\t\"empty\":\n\t{\n\n\t}\n}",
            JSON.Serialize(values, bPretty: true));
        Assert.Equal(Compact, JSON.Serialize(JSON.Deserialize(JSON.Serialize(values, bPretty: true))));
    }
}
