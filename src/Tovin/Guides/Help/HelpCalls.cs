/*
 * Two GET calls for the help, each with ten seconds to answer: one reads a single article, the
 * other the list of a topic.
 */
namespace Tovin.Guides;

/// <summary>Reads the first article of a topic.</summary>
public sealed class WebServiceApiHelpTopic(string topic)
    : WebServiceBase<HelpTopic>(RequestType.GET, $"/api/help/topics/{topic}", Answer.Object(HelpTopic.FromDic))
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(10);
}

/// <summary>Lists the articles of a topic.</summary>
public sealed class WebServiceApiHelpTopicArticles(string topic)
    : WebServiceBase<List<HelpTopic>>(RequestType.GET, $"/api/help/topics/{topic}/articles", Answer.Object(ReadItems))
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(10);

    /// <summary>
    /// Entries that are no objects, or have neither video nor page, are dropped. A missing list
    /// throws, so it is not taken for an empty one.
    /// </summary>
    private static List<HelpTopic> ReadItems(Dictionary<string, object?> answer) =>
        DicTools.GetValue(answer, "items") is List<object?> items
            ? [.. items.OfType<Dictionary<string, object?>>().Select(HelpTopic.FromDic).Where(article => article.canBeOpened)]
            : throw new FormatException("no items list");
}
