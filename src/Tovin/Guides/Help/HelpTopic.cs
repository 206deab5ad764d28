using Tovin.Documents;

namespace Tovin.Guides;

/// <summary>An article of the help. What the server leaves out is empty.</summary>
/// <param name="topic">The screen or bubble that it explains.</param>
/// <param name="meta">Short facts, joined by a middle dot.</param>
public sealed record HelpTopic(
    string topic, string sectionSlug, string articleSlug, string title, string meta, FrenchText stepsMd, FrenchText tipMd, string videoUrl, string pageUrl)
{
    public bool hasVideo => videoUrl != "";

    public bool canBeOpened => hasVideo || pageUrl != "";

    public string shortMeta => meta.Split('·')[0].Trim();

    public static HelpTopic FromDic(Dictionary<string, object?> record)
    {
        return new(
            Text("topic"), Text("section_slug"), Text("article_slug"), Text("title"), Text("meta"),
            FrenchText.Read(record, "steps_md"), FrenchText.Read(record, "tip_md"), Text("video_url"), Text("page_url"));

        string Text(string key) => DicTools.GetValueString(record, key) ?? "";
    }

    /// <summary>A label, followed by the first of the facts when there is one.</summary>
    public string WithShortMeta(string label) => shortMeta == "" ? label : $"{label} · {shortMeta}";

    /// <summary>Plays its video in a popup. Without one its page opens in the browser.</summary>
    public void Open()
    {
        if (hasVideo)
            Shell.current?.popups.OpenPopup<PopupHelpVideo>().Init(this);
        else
            OpenInBrowser(pageUrl);
    }

    /// <summary>Opens a page of the help, and says so when no browser takes it. An empty path opens nothing.</summary>
    public static void OpenInBrowser(string path)
    {
        if (L.isFormal && path.StartsWith(PopupHelpTopics.SITE_HELP_PATH, StringComparison.Ordinal))
            path += "?forme=vous";
        if (path != "")
            Shell.current?.lifetime.Run(() => OutsideLink.OpenAsync(HelpTopicService.AbsoluteUrl(path)));
    }
}
