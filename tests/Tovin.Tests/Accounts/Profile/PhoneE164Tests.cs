/*
 * Checks that PhoneE164.Normalize turns the many ways of writing a number into a plus and digits,
 * with 33 as the country when none is given, and answers null when it cannot.
 */
using Tovin.Accounts;

namespace Tovin.Tests;

public class PhoneE164Tests
{
    /// <summary>
    /// Eight digits such as 33333333 are too few to contain the country already, so 33 is put in
    /// front. Sixteen digits after the plus are refused.
    /// </summary>
    [Theory]
    [InlineData("06 39 98 01 12", "+33639980112")]
    [InlineData("+33 6 39 98 01 12", "+33639980112")]
    [InlineData("0033 639980112", "+33639980112")]
    [InlineData("33639980112", "+33639980112")]
    [InlineData("639980112", "+33639980112")]
    [InlineData("(+33) 6.39.98.01.12", "+33639980112")]
    [InlineData("06 39 98 01 12 +", "+33639980112")]
    [InlineData("0044 20 7946 0958", "+442079460958")]
    [InlineData("+1 (212) 555-0142", "+12125550142")]
    [InlineData("33333333", "+3333333333")]
    [InlineData("1234", null)]
    [InlineData("+0639980112", null)]
    [InlineData("+1234567890123456", null)]
    [InlineData("zéro six", null)]
    [InlineData(null, null)]
    public void Numbers_are_understood_however_they_are_written(string? raw, string? number) => Assert.Equal(number, PhoneE164.Normalize(raw));
}
