/*
 * Reads the dictionary once, while the object is built, into values that cannot be set again.
 * Nested dictionaries under the breakdown key become entries of their own, which GetCriterionScore
 * searches by key and GetCriterionScoreRatio brings down to a fraction. GardenLook.Of takes its
 * percentage, visual state, animals and fountain flow from here.
 */
using static Tovin.Foundation.DicTools;

namespace Tovin.Wellbeing;

/// <summary>The garden as the server has last worked it out.</summary>
public sealed class GardenState(Dictionary<string, object?>? dic)
{
    public const string KEY_EAU = "eau";
    public const string KEY_FOND = "fond";
    public const string KEY_RICHESSE = "richesse";
    public const string KEY_ELEMENTS = "elements";
    public const string KEY_ENABLED = "enabled";
    public const string KEY_SCORE_NOTE = "score_note";
    public const string KEY_VISUAL_STATE = "visual_state";
    public const string KEY_BREAKDOWN = "breakdown";
    public const string KEY_ANIMALS = "animals";
    public const string KEY_ANIMALS_MAX = "animals_max";
    public const string KEY_STAGE4_HOURS = "stage4_hours";
    public const string KEY_FOUNTAIN_FLOW = "fountain_flow";

    public const string VISUAL_STATE_DRY = "dry";
    public const string VISUAL_STATE_NORMAL = "normal";
    public const string VISUAL_STATE_LUSH = "lush";

    /// <summary>
    /// Goes with the number of water levels in GardenFountain, whose SetFlow shows no water for a
    /// level beyond its last.
    /// </summary>
    public const int MaxFountainFlow = 4;

    public float Eau { get; } = GetValueFloat(dic, KEY_EAU);

    public int Fond { get; } = GetValueInt32(dic, KEY_FOND);

    public int Richesse { get; } = GetValueInt32(dic, KEY_RICHESSE);

    /// <summary>
    /// A missing list gives an empty one, and nulls and empty strings are dropped; duplicates and
    /// order stay.
    /// </summary>
    public List<string> Elements { get; } = [.. (GetValueListAsStringArray(dic, KEY_ELEMENTS) ?? []).OfType<string>().Where(one => one != "")];

    public bool Enabled { get; } = GetValueBool(dic, KEY_ENABLED);

    /// <summary>Meant to lie between 0 and 100.</summary>
    public float ScoreNote { get; } = GetValueFloat(dic, KEY_SCORE_NOTE);

    /// <summary>
    /// Not checked against the three constants, and it may be null, for which GardenLook.Of puts
    /// the normal state.
    /// </summary>
    public string? VisualState { get; } = GetValueString(dic, KEY_VISUAL_STATE);

    /// <summary>
    /// Items that are not dictionaries are passed over. Order matters when two entries share a key,
    /// since the lookup takes the first.
    /// </summary>
    public List<CriterionBreakdownEntry> Breakdown { get; } =
        [.. (GetValueList(dic, KEY_BREAKDOWN) ?? []).OfType<Dictionary<string, object?>>().Select(entry => new CriterionBreakdownEntry(entry))];

    /// <summary>How many live in the last stage.</summary>
    public int Animals { get; } = GetValueInt32(dic, KEY_ANIMALS);

    public int AnimalsMax { get; } = GetValueInt32(dic, KEY_ANIMALS_MAX);

    public float Stage4Hours { get; } = GetValueFloat(dic, KEY_STAGE4_HOURS);

    /// <summary>
    /// Brought into range here, so 7 is read as 4 and -1 as 0.
    /// </summary>
    public int FountainFlow { get; } = Math.Clamp(GetValueInt32(dic, KEY_FOUNTAIN_FLOW), 0, MaxFountainFlow);

    /// <summary>
    /// ScoreNote itself stays as received; only this is limited and rounded, so 130 gives 100, 72.5
    /// gives 72 and 73.5 gives 74.
    /// </summary>
    public int ScorePercent => ClampPercent(ScoreNote);

    /// <summary>Halves go to the even neighbour.</summary>
    public static int ClampPercent(float value) => (int)MathF.Round(Math.Clamp(value, 0, 100));

    /// <summary>As it came; none when the server has nothing to go by.</summary>
    public float? GetCriterionScore(string? criterionKey) =>
        string.IsNullOrEmpty(criterionKey) ? null : Breakdown.Find(entry => entry.CriterionKey == criterionKey)?.Score;

    /// <summary>From 0 to 1.</summary>
    public float? GetCriterionScoreRatio(string? criterionKey) => GetCriterionScore(criterionKey) is { } score ? Math.Clamp(score / 100, 0, 1) : null;
}

/// <summary>One criterion's part in the score.</summary>
public sealed class CriterionBreakdownEntry(Dictionary<string, object?>? dic)
{
    public const string KEY_CRITERION_KEY = "criterion_key";
    public const string KEY_SCORE = "score";
    public const string KEY_WEIGHT_PERCENT = "weight_percent";
    public const string KEY_CONTRIBUTION = "contribution";

    public string? CriterionKey { get; } = GetValueString(dic, KEY_CRITERION_KEY);

    /// <summary>
    /// Stays null when there is no value, so that a criterion without a score can be told from one
    /// that scored 0.
    /// </summary>
    public float? Score { get; } = GetValue(dic, KEY_SCORE) is { } score ? ConvertTools.ToFloat(score) : null;

    public int WeightPercent { get; } = GetValueInt32(dic, KEY_WEIGHT_PERCENT);

    public float Contribution { get; } = GetValueFloat(dic, KEY_CONTRIBUTION);
}
