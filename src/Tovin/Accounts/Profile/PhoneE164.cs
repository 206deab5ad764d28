namespace Tovin.Accounts;

/// <summary>Phone numbers in their international form: a plus sign, the country and the number, digits only.</summary>
public static class PhoneE164
{
    public const string DEFAULT_COUNTRY_CODE = "+33";

    /// <summary>The number that somebody meant, however it was written; a national one is taken for a French one. None when it cannot be a number.</summary>
    public static string? Normalize(string? raw)
    {
        var digits = string.Concat((raw ?? "").Where(char.IsAsciiDigit));
        if (digits == "")
            return null;
        var country = DEFAULT_COUNTRY_CODE[1..];
        string number;
        if (raw!.TakeWhile(letter => !char.IsAsciiDigit(letter)).Contains('+'))
            number = "+" + digits;
        else if (digits.StartsWith("00", StringComparison.Ordinal))
            number = "+" + digits[2..];
        else if (digits[0] == '0')
            number = DEFAULT_COUNTRY_CODE + digits[1..];
        else if (digits.StartsWith(country, StringComparison.Ordinal) && digits.Length > country.Length + 6)
            number = "+" + digits;
        else
            number = DEFAULT_COUNTRY_CODE + digits;
        return IsValid(number) ? number : null;
    }

    public static bool IsValid(string? e164) =>
        e164 is { Length: >= 9 and <= 16 } and ['+', >= '1' and <= '9', .. var rest] && rest.All(char.IsAsciiDigit);
}
