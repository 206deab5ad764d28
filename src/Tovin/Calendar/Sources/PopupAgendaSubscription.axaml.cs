/*
 * Shows the address of the user's own feed and lets the user copy, open or replace it. Fetching
 * and replacing both go through ApplyFeed twice, first as busy and then with the answer. ApplyFeed
 * alone sets _feed and the controls, which show one of three states: busy, an address, or a
 * failure with a retry.
 */
namespace Tovin.Calendar;

/// <summary>The address at which other calendar programs can read the user's agenda: to copy, to open, or to replace.</summary>
public partial class PopupAgendaSubscription : Popup
{
    private static readonly TimeSpan CopiedTime = TimeSpan.FromSeconds(1.5);

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _feedback;
    private PersonalFeed? _feed;

    public PopupAgendaSubscription()
    {
        InitializeComponent();
        _feedback = new Latest(lifetime);
        _copyButton.Click += (_, _) => Run(CopyAsync);
        _webcalButton.Click += (_, _) => Run(OpenWebcalAsync);
        _regenerateButton.Click += (_, _) => OnRegenerateClicked();
        Run(FetchFeedAsync);
    }

    private async Task FetchFeedAsync()
    {
        ApplyFeed(null, isBusy: true);
        // The closing token ends this read with the popup, since nobody else needs its answer.
        ApplyFeed(await new WebServiceApiCalendarGetFeed().ReadAsync(closing));
    }

    /// <summary>Who closes the popup meanwhile must not believe that the old address has stopped working.</summary>
    private async Task RotateFeedAsync()
    {
        ApplyFeed(null, isBusy: true);
        // Takes no closing token, so the replacement can finish and report a failure after the
        // popup has closed. A failure gives null, and the retry then offered only fetches the
        // feed; it does not replace the address again.
        var feed = await _app.SaveAsync(new WebServiceApiCalendarRotateFeed(), new(lifetime) { title = L.Get("PopupAgendaSubscription_Regenerate"), textId = "Global_Error" });
        if (isOpen)
            ApplyFeed(feed);
    }

    private void ApplyFeed(PersonalFeed? feed, bool isBusy = false)
    {
        _feed = feed;
        _urlLabel.Text = feed?.url;
        _address.IsVisible = _copyButton.IsEnabled = feed != null;
        // The webcal address is optional, so this button can be off while copying is possible.
        _webcalButton.IsEnabled = !string.IsNullOrEmpty(feed?.webcalUrl);
        _regenerateButton.IsEnabled = !isBusy;
        _state.Hide();
        if (feed == null && !isBusy)
            _notice.ShowFailure(() => Run(FetchFeedAsync));
        else
            _notice.Show(isBusy ? "Global_Loading" : null);
        // The copy button is disabled while busy and cannot keep the focus. It goes to the copy
        // button or the retry, but not while another popup is on top.
        if (!isBusy && _app.popupManager.topPopup == this)
            (feed != null ? _copyButton : _notice._retry).Focus();
    }

    private async Task CopyAsync()
    {
        if (_feed != null && await _copyButton.CopyAsync(_feed.url))
            _feedback.After(CopiedTime, () => TextLocalisation.SetId(_copyButton, "Global_Copy"));
    }

    private async Task OpenWebcalAsync()
    {
        if (!await WebLink.OpenAsync(_feed?.webcalUrl, allowCalendar: true))
            _state.Show("PopupAgendaSubscription_NoProgram", "info");
    }

    private void OnRegenerateClicked()
    {
        var question = _app.popupManager.Ask(
            "PopupAgendaSubscription_RegenerateConfirm_Title", "PopupAgendaSubscription_RegenerateConfirm_Body", "PopupAgendaSubscription_RegenerateConfirm_Valid");
        question.SetDestructive();
        question.onValidPopup += () => _app.Run(RotateFeedAsync);
    }
}
