namespace Tovin.Reflective;

/// <summary>One synthesis in the list of all.</summary>
public class ReflectiveSynthesisCard : ReflectiveCard
{
    /// <summary>Fills a new one.</summary>
    public ReflectiveSynthesisCard SetSynthesis(ReflectiveSynthesis synthesis, Action<ReflectiveSynthesis> onTap)
    {
        Click += (_, _) => onTap(synthesis);
        AddLine(synthesis.title, "Text strong", 2);
        AddLine(ReflectivePeriodLabel.Localize(synthesis.periodLabel), "Label soft");
        AddLine(DateOf(synthesis.createdAt), "Caption soft");
        var preview = string.Join(' ', (synthesis.preview ?? "").Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries));
        AddLine(synthesis.preview?.Length < synthesis.body?.Length ? preview.TrimEnd('…') + "…" : preview, "Label", 3);
        Add(ReflectiveSynthesisChip.MakeAll(synthesis.topics));
        return this;
    }
}
