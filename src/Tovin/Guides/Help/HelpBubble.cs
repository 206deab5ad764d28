/*
 * Shows a question mark that opens a popup with a title and a body, both found by text ids.
 * Setting Topic derives the two ids, and SetLocKeys takes them as they are. Explain shows the
 * texts at once and, when the title id yields a topic, lets OfferVideoAsync add a video button
 * later.
 */
using Avalonia.Controls;
using Avalonia.Layout;
using FluentIcons.Common;

namespace Tovin.Guides;

/// <summary>A question mark after a caption. It explains in a few sentences, and offers a video where the server has one.</summary>
public class HelpBubble : Button
{
    private string _titleLocKey = "";
    private string _bodyLocKey = "";

    public HelpBubble()
    {
        Classes.Add("icon");
        VerticalAlignment = VerticalAlignment.Center;
        Look.SetIcon(this, Symbol.QuestionCircle);
        // The text is read through a getter, since the ids are set only after construction.
        var spoken = AccessibleElement.Ensure(this);
        (spoken.labelKey, spoken.valueGetter) = ("MenuHelpButton_Name", () => TextOf(_titleLocKey));
        Click += (_, _) => Explain();
    }

    /// <summary>Names both texts, and the article that goes with them.</summary>
    public string Topic
    {
        // Cut out of the title id: HelpBubble_Sleep_Title gives Sleep, and an id of another form
        // gives an empty string.
        get => HelpTopicService.TopicFromTitleKey(_titleLocKey) ?? "";
        set => SetLocKeys(HelpTopicService.BUBBLE_PREFIX + value + HelpTopicService.TITLE_SUFFIX, HelpTopicService.BUBBLE_PREFIX + value + "_Body");
    }

    protected override Type StyleKeyOverride => typeof(Button);

    public void SetLocKeys(string titleKey, string bodyKey)
    {
        (_titleLocKey, _bodyLocKey) = (titleKey, bodyKey);
        AccessibleElement.Ensure(this).SetNodeProperties();
    }

    private static string TextOf(string key) => key == "" ? "" : L.Get(key);

    private static async Task OfferVideoAsync(PopupInfo message, string topic)
    {
        var help = AppManager.instance!.helpTopics;
        // Read before the fetch, which fills the cache and would hide that the button comes late.
        var comesLate = !help.TryGetCached(topic, out _);
        if (await help.FetchAsync(topic, message.lifetime.closing) is not { hasVideo: true } article)
            return;
        message.ShowVideoButton(article.WithShortMeta(L.Get("HelpBubble_WatchVideo")), OpenVideo, animate: comesLate);

        void OpenVideo()
        {
            message.ClosePopup();
            article.Open();
        }
    }

    private void Explain()
    {
        var message = Shell.current!.popups.Tell(TextOf(_titleLocKey), TextOf(_bodyLocKey));
        if (Topic != "")
            message.lifetime.Run(() => OfferVideoAsync(message, Topic));
    }
}
