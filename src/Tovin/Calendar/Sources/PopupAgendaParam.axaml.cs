namespace Tovin.Calendar;

/// <summary>What else the agenda offers: calendars, tags, search and the user's own feed. Each opens on top of it.</summary>
public partial class PopupAgendaParam : Popup
{
    public PopupAgendaParam()
    {
        InitializeComponent();
        var popups = AppManager.instance!.popupManager;
        _sourcesButton.Click += (_, _) => popups.OpenPopup<PopupAgendaSources>();
        _tagsButton.Click += (_, _) => popups.OpenPopup<PopupTagCategories>();
        _searchButton.Click += (_, _) => popups.OpenPopup<PopupAgendaEventSearch>();
        _subscriptionButton.Click += (_, _) => popups.OpenPopup<PopupAgendaSubscription>();
        GuideAnchors.Register(this, "Sources", _sourcesButton);
    }
}
