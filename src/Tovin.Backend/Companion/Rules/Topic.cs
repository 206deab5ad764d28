using System.Text.RegularExpressions;

namespace Tovin.Backend;

/// <summary>Something that the companion has sentences on, which stand under its name.</summary>
/// <param name="Words">How its words begin, without accents; a word that must be whole ends in <c>\b</c>.</param>
sealed record Topic(string Name, string Label, string Words)
{
    private static readonly Topic[] All =
    [
        new("energy", "Énergie", @"energie|fatig|epuis|crevee?s?\b|videe?s?\b|batterie|en forme\b|a plat\b|repos|pauses?\b|recharg|recuper"),
        new("sleep", "Sommeil", @"sommeil|dor[mst]|endor[mst]|nuits?\b|insomni|reveil|siestes?\b|cauchemar|couch(e|er|ee)\b"),
        new("stress", "Stress", @"stress|angoiss|anxi|paniq|peurs?\b|inquiet|pression|tendue?s?\b|deborde|surcharg|bruits?\b|crises?\b|nerveu"),
        new("studies", "Études", @"cours\b|examen|exams?\b|partiel|revis|etud|devoirs\b|profs?\b|professeu|fac\b|universit|td\b|amphi|expose|stage"),
        new("people", "Relations",
            @"amie?s?\b|amitie|copain|copine|famille|parents?\b|meres?\b|peres?\b|maman|papa\b|"
            + @"freres?\b|s(oe|œ)urs?\b|coloc|seule?\b|solitude|disput|camarade|gens\b"),
        new("organisation", "Organisation",
            @"organis|planning|agenda|retards?\b|oubli|taches?\b|listes?\b|procrastin|priorite|emploi du temps|routine|delais?\b"),
        new("successes", "Réussites", @"(?<!(pas|jamais|rien) )(reussi|fiere?\b|contente?\b|progres|victoire|succes|bonne note|heureu(x|se)\b)"),
    ];

    private readonly Regex _words = new($@"\b({Words})");

    /// <summary>The topics of a text, the one with the most words first.</summary>
    public static IEnumerable<Topic> In(Wording text) =>
        All.Select(topic => (topic, Count: topic._words.Count(text.Plain))).Where(one => one.Count > 0)
            .OrderByDescending(one => one.Count).Select(one => one.topic);
}
