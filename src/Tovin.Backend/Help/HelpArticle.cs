namespace Tovin.Backend;

/// <summary>A part of the help's site.</summary>
sealed record HelpSection(string Slug, string Title, HelpArticle[] Articles)
{
    public string Path => "/aide/" + Slug;

    public string PathOf(HelpArticle article) => $"{Path}/{article.Slug}";
}

/// <summary>How to do one thing. In steps and tip, what stands between pairs of asterisks is bold.</summary>
/// <param name="Topics">The class names of the screens, and the names of the bubbles, that offer it.</param>
/// <param name="VideoSeconds">The length of the video that has its slug as name; 0 without one.</param>
sealed record HelpArticle(string Slug, string Title, string[] Topics, string[] Steps, string Tip, int VideoSeconds = 0)
{
    public string VideoPath => VideoSeconds > 0 ? $"/aide/videos/{Slug}.mp4" : "";

    public HelpTopic Describe(HelpSection section, string topic) => new(
        topic,
        section.Slug,
        Slug,
        Title,
        Meta: (VideoSeconds > 0 ? $"{VideoSeconds}\u00a0s · " : "") + $"{Steps.Length} étapes",
        StepsMd: string.Join('\n', Steps.Select((step, index) => $"{index + 1}. {step}")),
        Tip,
        VideoPath,
        section.PathOf(this));
}

/// <summary>An article as the program gets it.</summary>
sealed record HelpTopic(
    string Topic, string SectionSlug, string ArticleSlug, string Title, string Meta, string StepsMd, string TipMd, string VideoUrl, string PageUrl);
