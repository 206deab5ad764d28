/*
 * Lists the articles about one screen, with a row for its guide and a button to the help site.
 * Init starts two independent tasks: FindGuideAsync reveals the guide row if the current screen
 * has a guide, and LoadAsync fetches the articles through HelpTopicService, then fills the list or
 * offers another try. Init is to be called once, as each run adds rows and handlers.
 */
using Avalonia.Controls;
using FluentIcons.Common;

namespace Tovin.Guides;

/// <summary>The help of one screen: its guide, its articles, and the way to all the others.</summary>
public partial class PopupHelpTopics : Popup
{
    internal const string SITE_HELP_PATH = "/aide/";

    /// <summary>The list's greatest height at the usual text size.</summary>
    private const double ListCap = 400;

    private readonly AppManager _app = AppManager.instance!;
    /// <summary>
    /// Leads to the whole help until Fill narrows it to the section of the first article.
    /// </summary>
    private string _sitePath = SITE_HELP_PATH;

    public PopupHelpTopics()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => ClosePopup();
        _siteButton.Click += (_, _) => HelpTopic.OpenInBrowser(_sitePath);
    }

    public void Init(string topic)
    {
        Run(FindGuideAsync);
        Run(() => LoadAsync(topic));
    }

    private static Button MakeRow(HelpTopic article)
    {
        var row = new Button { Classes = { "row" }, Content = article.title };
        Look.SetDetail(row, article.hasVideo ? article.WithShortMeta(L.Get("PopupHelpTopics_Video")) : L.Get("PopupHelpTopics_Page"));
        Look.SetIcon(row, article.hasVideo ? Symbol.PlayCircle : Symbol.DocumentText);
        Look.SetEndIcon(row, article.hasVideo ? Symbol.ChevronRight : Symbol.Open);
        row.Click += (_, _) => article.Open();
        return row;
    }

    private async Task FindGuideAsync()
    {
        if (_app.menuManager.currentMenu is not { } screen || !AppGuideService.languageSupported)
            return;
        await _app.guideService.RefreshAsync().WaitAsync(closing);
        if (_app.guideService.Find(screen.m_menuId.ToString()) is not { } guide)
            return;
        Look.SetDetail(_guideRow, L.Get("PopupHelpTopics_GuideKind"));
        _guideRow.IsVisible = true;
        _guideRow.Click += (_, _) =>
        {
            ClosePopup();
            _app.guideRunner.Replay(guide);
        };
    }

    private async Task LoadAsync(string topic)
    {
        var help = _app.helpTopics;
        _notice.Show("PopupHelpTopics_Loading");
        var articles = await help.FetchListAsync(topic, closing);
        // Articles known from before are shown even after a failed fetch; only a failure with
        // nothing to show offers another try.
        if (articles.Count > 0 || !help.ListFailed(topic))
            Fill(articles);
        else
            _notice.ShowFailure(TryAgain, "PopupHelpTopics_Empty");

        void TryAgain()
        {
            // Without this the remembered failure would answer for the next 60 seconds.
            help.ForgetList(topic);
            Run(() => LoadAsync(topic));
        }
    }

    private void Fill(List<HelpTopic> articles)
    {
        _notice.Show(articles.Count == 0 ? "PopupHelpTopics_Empty" : null);
        _sitePath = SITE_HELP_PATH + Uri.EscapeDataString(articles.FirstOrDefault()?.sectionSlug ?? "");
        _list.Children.AddRange(articles.Select(MakeRow));
        FitList();
    }

    /// <summary>A long list ends in the middle of a row, which shows that it goes on.</summary>
    private void FitList()
    {
        // The bounds of the new rows are only known after a layout.
        UpdateLayout();
        var cap = ListCap * UITextStyleManager.scale;
        // With a cap of 400 and rows 56 high without gaps, the eighth spans 392 to 448, so the
        // height becomes 420. When all rows fit, no limit is set here.
        if (_list.Children.FirstOrDefault(row => row.Bounds.Bottom > cap) is { } cut)
            _listLimit.MaxHeight = cut.Bounds.Center.Y;
    }
}
