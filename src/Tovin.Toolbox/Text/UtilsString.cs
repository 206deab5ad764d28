using System.Globalization;
using Tovin.Foundation;

namespace Tovin.Toolbox.Text;

/// <summary>Capital letters, numbered names, and a masking of texts.</summary>
public static class UtilsString
{
    // Texts masked by earlier builds can only be read while these stay as they are.
    private const char key = '\u0081';
    private const string randomObfuscatingKey = "7d1c52e8-a94b-4f06-b3e7-58c0d6f2a19b";

    /// <summary>The first letter in upper case and all others in lower case.</summary>
    public static string? Capitalize(string? str) =>
        string.IsNullOrEmpty(str) ? str : char.ToUpper(str[0], Region.current) + str[1..].ToLower(Region.current);

    /// <summary>Masks a text against a casual glance, or unmasks it. This protects nothing: anyone can undo it.</summary>
    public static string EncryptDecrypt(string textToEncrypt) => string.Concat(textToEncrypt.Select(unit => (char)(unit ^ key)));

    /// <summary>As <see cref="EncryptDecrypt"/>, with a fixed tail. It protects nothing either.</summary>
    public static string Encrypt(string textToEncrypt) => EncryptDecrypt(textToEncrypt + randomObfuscatingKey);

    /// <exception cref="ArgumentOutOfRangeException">The text is too short to come from <see cref="Encrypt"/>.</exception>
    public static string Decrypt(string? textToEncrypt) =>
        string.IsNullOrEmpty(textToEncrypt) ? "" : EncryptDecrypt(textToEncrypt)[..^randomObfuscatingKey.Length];

    /// <summary>The name itself when it is free, else the name with the first free number in place of the one it ends with.</summary>
    public static string GetFirstAvailableNumberedName(string stringToFit, IEnumerable<string> alreadyUsedStrings, string separator)
    {
        var used = alreadyUsedStrings as HashSet<string> ?? [.. alreadyUsedStrings];
        var parts = stringToFit.Split(separator);
        var (stem, width) = int.TryParse(parts[^1], CultureInfo.InvariantCulture, out var number)
            ? (string.Join(separator, parts[..^1]), number < 1 ? parts.Length - 1 : parts.Length)
            : (stringToFit, 1);

        // A set is finite, so a free number always comes.
        var name = stringToFit;
        for (var counter = 1L; used.Contains(name); counter++)
            name = stem + separator + counter.ToString($"D{width}", CultureInfo.InvariantCulture);
        return name;
    }
}
