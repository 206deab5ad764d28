namespace Tovin.Reflective;

/// <summary>One saved version in the editor.</summary>
public class ReflectiveSynthesisHistoryRow : ReflectiveCard
{
    public const int EXCERPT_MAX_CHARS = 200;

    /// <summary>Fills a new one.</summary>
    public ReflectiveSynthesisHistoryRow SetSynthesis(ReflectiveSynthesis synthesis, Action<ReflectiveSynthesis> onTap)
    {
        Click += (_, _) => onTap(synthesis);
        AddLine(L.Get("MenuReflectiveSynthesis_Version").Replace("%VERSION%", $"{synthesis.version}"), "Text strong");
        AddLine($"{DateOf(synthesis.createdAt)} {UtilsDateFormat.GetTimeToString(synthesis.createdAt.InLocalZone())}", "Caption soft");
        AddLine(Excerpt(synthesis.body ?? ""), "Label");
        return this;
    }

    /// <summary>Never cut in the middle of an emoji.</summary>
    private static string Excerpt(string body) => body.Length <= EXCERPT_MAX_CHARS
        ? body
        : body[..(char.IsLowSurrogate(body[EXCERPT_MAX_CHARS]) ? EXCERPT_MAX_CHARS - 1 : EXCERPT_MAX_CHARS)] + "…";
}
