namespace Tovin.Guides;

/// <summary>Articles and videos that explain the screens, and the buttons that lead to them.</summary>
public static class HelpFeature
{
    extension(AppManager app)
    {
        public HelpTopicService helpTopics => app.Get<HelpTopicService>();
    }

    public static void AddTo(AppManager app)
    {
        app.Add(new HelpTopicService());
        MenuWidget_Top.makeHelpButton = () => new MenuHelpButton();
    }
}
