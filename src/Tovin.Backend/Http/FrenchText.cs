using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>Texts in which <c>[tu|vous]</c> gives the two forms of address.</summary>
static partial class FrenchText
{
    public static string Tu(string text) => Forms().Replace(text, "$1");

    public static string Vous(string text) => Forms().Replace(text, "$2");

    [GeneratedRegex(@"\[([^|\]]*)\|([^\]]*)\]")]
    private static partial Regex Forms();
}
