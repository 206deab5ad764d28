/*
 * Fills a popup with a switch for each served group of guides once the guide list has been
 * refreshed. A switch writes the seen mark of its guides at once, while restarting them waits
 * until the popup closes.
 */
namespace Tovin.Guides;

/// <summary>One switch for each group of guides: on, they start again when their screens open.</summary>
public partial class PopupGuides : Popup
{
    private readonly AppManager _app = AppManager.instance!;
    private bool _switchedOn;

    public PopupGuides()
    {
        InitializeComponent();
        _okButton.Click += (_, _) => ClosePopup();
        Run(() => BuildAsync(_app.guideService.RefreshAsync()));
    }

    protected override void OnClosed()
    {
        // True once a switch was turned on, even if it was turned off again later.
        if (_switchedOn)
            _app.guideRunner.OfferCurrentMenu();
    }

    private async Task BuildAsync(Task fetching)
    {
        _notice.Show("Global_Loading");
        await fetching.WaitAsync(closing);
        var served = GuideGroups.Served(_app.guideService.guides);
        if (served.Count == 0)
        {
            // No rows have been added on this path, so a retry, which runs the whole method again,
            // cannot double them.
            _notice.ShowFailure(() => Run(() => BuildAsync(_app.guideService.FetchAsync())), "PopupGuides_Unavailable");
            return;
        }
        _notice.Hide();
        _bodyLabel.IsVisible = true;
        TextLocalisation.SetId(_bodyLabel, "PopupGuides_Body");
        _rows.Children.AddRange(served.Select(one => MakeRow(one.group, one.guides)));
    }

    private SkinnedToggleIcon MakeRow(GuideGroups.Group group, List<AppGuide> guides)
    {
        // One unseen guide is enough for on: of three guides with two seen, the switch starts on,
        // and turning it off marks all three as seen.
        var row = new SkinnedToggleIcon { id = group.key, Content = group.label, IsChecked = guides.Any(guide => !AppGuideService.IsSeen(guide.id)) };
        row.OnUserChange(isOn =>
        {
            guides.ForEach(guide => AppGuideService.SetSeen(guide.id, !isOn));
            _switchedOn |= isOn;
        });
        return row;
    }
}
