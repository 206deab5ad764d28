namespace Tovin.Backend;

/// <summary>A part of the help's site.</summary>
sealed record HelpSection(string Slug, string Title, HelpArticle[] Articles)
{
    public string Path => "/aide/" + Slug;

    public string PathOf(HelpArticle article) => $"{Path}/{article.Slug}";
}

/// <summary>How to do one thing. Steps and tip are <see cref="FrenchText"/>, and what stands between pairs of asterisks is bold.</summary>
/// <param name="Topics">The class names of the screens, and the names of the bubbles, that offer it.</param>
/// <param name="VideoSeconds">The length of the video that has its slug as name; 0 without one.</param>
sealed record HelpArticle(string Slug, string Title, string[] Topics, string[] Steps, string Tip, int VideoSeconds = 0)
{
    public string VideoPath => VideoSeconds > 0 ? $"/aide/videos/{Slug}.mp4" : "";

    public HelpTopic Describe(HelpSection section, string topic)
    {
        var steps = string.Join('\n', Steps.Select((step, index) => $"{index + 1}. {step}"));
        return new(
            topic,
            section.Slug,
            Slug,
            Title,
            Meta: (VideoSeconds > 0 ? $"{VideoSeconds}\u00a0s · " : "") + $"{Steps.Length} étapes",
            FrenchText.Tu(steps),
            FrenchText.Vous(steps),
            FrenchText.Tu(Tip),
            FrenchText.Vous(Tip),
            VideoPath,
            section.PathOf(this));
    }
}

/// <summary>An article as the program gets it.</summary>
sealed record HelpTopic(
    string Topic,
    string SectionSlug,
    string ArticleSlug,
    string Title,
    string Meta,
    string StepsMd,
    string StepsMdVous,
    string TipMd,
    string TipMdVous,
    string VideoUrl,
    string PageUrl);
