/*
 * Checks that enum members are found by name or number; a number without a member, like null,
 * fails and gives the zero value.
 */
using Tovin.Toolbox.Values;

namespace Tovin.Toolbox.Tests.Values;

public class UtilsEnumTests
{
    [Theory]
    [InlineData("thursday", true, DayOfWeek.Thursday)]
    [InlineData("4", true, DayOfWeek.Thursday)]
    [InlineData("7", false, DayOfWeek.Sunday)]
    [InlineData(null, false, DayOfWeek.Sunday)]
    public void FindsMembersInAnyLetterCase(string? text, bool found, DayOfWeek expected)
    {
        Assert.Equal(found, UtilsEnum.FromString(out DayOfWeek day, text));
        Assert.Equal(expected, day);
    }
}
