namespace Tovin.Guides;

/// <summary>A short tour over the live screens, as the server publishes it.</summary>
/// <param name="triggers">The names of the screens and popups that start it.</param>
/// <param name="end">The closing words; without them there is no last bubble.</param>
/// <param name="tutos">Articles that are offered with the closing words.</param>
public sealed record AppGuide(string id, List<string> triggers, FrenchText title, List<AppGuide.Step> steps, FrenchText end, List<HelpTopic> tutos)
{
    /// <summary>How the user goes on from a step.</summary>
    public enum Advance
    {
        /// <summary>With the next button.</summary>
        Next = 0,

        /// <summary>By pressing the target.</summary>
        Tap = 1,

        /// <summary>With the next button, once the target has been used.</summary>
        Do = 2,
    }

    /// <param name="anchor">An id of <see cref="GuideAnchors"/>; empty for a step that points at nothing.</param>
    /// <param name="isOptional">Its target is there only for some users, so it is not waited for.</param>
    public sealed record Step(string key, string anchor, Advance advance, FrenchText text, bool isOptional);

    /// <summary>None for a guide without id or without steps.</summary>
    public static AppGuide? FromDic(Dictionary<string, object?>? data)
    {
        var guide = new AppGuide(
            Text(data, "id"),
            [.. (DicTools.GetValueListAsStringArray(data, "triggers") ?? []).OfType<string>()],
            FrenchText.Read(data, "title"),
            [.. Objects(data, "steps").Select(ReadStep)],
            FrenchText.Read(data, "end"),
            [.. Objects(data, "tutos").Select(HelpTopic.FromDic).Where(article => article.canBeOpened)]);
        return guide is { id: not "", steps.Count: > 0 } ? guide : null;
    }

    public static Advance ParseAdvance(string text) => text switch
    {
        "tap" => Advance.Tap,
        "do" => Advance.Do,
        _ => Advance.Next,
    };

    private static Step ReadStep(Dictionary<string, object?> step) =>
        new(Text(step, "key"), Text(step, "anchor"), ParseAdvance(Text(step, "advance")), FrenchText.Read(step, "text"), DicTools.GetValue(step, "optional") is true);

    private static IEnumerable<Dictionary<string, object?>> Objects(Dictionary<string, object?>? data, string key) =>
        (DicTools.GetValue(data, key) as List<object?> ?? []).OfType<Dictionary<string, object?>>();

    private static string Text(Dictionary<string, object?>? data, string key) => DicTools.GetValueString(data, key) ?? "";
}
