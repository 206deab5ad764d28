using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.App;

/// <summary>The answers to the questionnaire, and what follows from them for the home screen and for the user.</summary>
/// <param name="scales">In the order of <see cref="QUESTION_KEYS"/>.</param>
/// <param name="wishes">In the order of <see cref="WISH_KEYS"/>.</param>
public sealed class QuestionAnswers(IReadOnlyList<int> scales, IReadOnlyList<bool> wishes, int scaleMin, int scaleMax)
{
    private const int ScaleCount = 6;

    /// <summary>
    /// What each answer calls for: first the scales, which count when they lie on the named side of their middle, then the
    /// wishes. The names are the server's.
    /// </summary>
    private static readonly Rule[] Rules =
    [
        new("autonomous_tasks", -1, Hint.Agenda, EViewType.TimeTimer, EViewType.ReflexiveTime, EViewType.UsefullAppsOrga),
        new("flexible", -1, Hint.Social, EViewType.CampusInfos, EViewType.CalmMeDown, EViewType.PreRecordedMessages),
        new("sensory", 1, Hint.Level, EViewType.CampusInfos, EViewType.CalmMeDown, EViewType.PreRecordedMessages),
        new("forgetful", 1, Hint.Agenda, EViewType.MyInfos, EViewType.ToDoLists),
        new("focus_trouble", 1, Hint.None, EViewType.TimeTimer, EViewType.MyGarden),
        new("stressed", 1, Hint.Alert, EViewType.TimeTimer, EViewType.MyGarden),
        new("organize_time", 1, Hint.Agenda, EViewType.TimeTimer, EViewType.ToDoLists, EViewType.ActivityReport),
        new("campus_info", 1, Hint.Social, EViewType.CampusInfos),
        new("manage_energy", 1, Hint.None, EViewType.ReflexiveTime, EViewType.MyEnergy),
        new("motivation", 1, Hint.Social, EViewType.TimeTimer, EViewType.ReflexiveTime, EViewType.MyGarden),
        new("communicate", 1, Hint.Social, EViewType.PreRecordedMessages, EViewType.UsefullAppsUnderstand),
    ];

    public static IReadOnlyList<string> QUESTION_KEYS { get; } = [.. Rules[..ScaleCount].Select(rule => rule.Key)];

    public static IReadOnlyList<string> WISH_KEYS { get; } = [.. Rules[ScaleCount..].Select(rule => rule.Key)];

    /// <summary>What the summary points out besides the tools.</summary>
    [Flags]
    private enum Hint
    {
        None = 0,
        Agenda = 1,
        Social = 2,
        Level = 4,
        Alert = 8,
    }

    /// <summary>The tools for the home screen.</summary>
    public IEnumerable<EViewType> widgets => Fired().SelectMany(rule => rule.Widgets).Distinct();

    /// <summary>The paragraphs of the summary as text ids; none when nothing was answered.</summary>
    public IReadOnlyList<string> Summarise()
    {
        if (Sides().All(side => side == 0))
            return [];
        var hints = Fired().Aggregate(Hint.None, (all, rule) => all | rule.Hint);
        string?[] paragraphs =
        [
            "Thanks",
            Fired().Any() ? "SomeWidgets" : null,
            (hints & (Hint.Agenda | Hint.Social)) switch { Hint.Agenda => "Agenda", Hint.Social => "Social", Hint.None => null, _ => "AgendaAndSocial" },
            (hints & (Hint.Level | Hint.Alert)) switch { Hint.Level => "Level", Hint.Alert => "Alert", Hint.None => null, _ => "LevelAndAlert" },
        ];
        return [.. paragraphs.OfType<string>().Select(name => "PopupQuestionsDone_Body_" + name)];
    }

    /// <summary>The record for the server.</summary>
    public string ToJson() => JSON.Serialize(new Dictionary<string, object?>
    {
        ["version"] = 1,
        ["scale_min"] = scaleMin,
        ["scale_max"] = scaleMax,
        ["scales"] = QUESTION_KEYS.Zip(scales).ToDictionary(pair => pair.First, pair => (object?)pair.Second),
        ["wishes"] = WISH_KEYS.Where((_, index) => wishes[index]),
    });

    /// <summary>For each rule the side on which its answer lies, 0 for the middle.</summary>
    private IEnumerable<int> Sides() =>
        scales.Select(answer => Math.Sign(2 * answer - scaleMin - scaleMax)).Concat(wishes.Select(isOn => isOn ? 1 : 0));

    private IEnumerable<Rule> Fired() => Rules.Zip(Sides()).Where(pair => pair.First.Side == pair.Second).Select(pair => pair.First);

    private sealed record Rule(string Key, int Side, Hint Hint, params EViewType[] Widgets);
}
