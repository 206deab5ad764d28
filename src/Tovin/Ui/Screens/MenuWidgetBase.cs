using Tovin.Accounts;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Ui;

/// <summary>The base of the tools' screens: names the tool in the top bar and reports when it was in use.</summary>
public class MenuWidgetBase : Menu
{
    private EViewType? _viewType;

    public override bool showsNavBar => true;

    /// <summary>The tool that the screen stands for; called before the screen opens.</summary>
    public void SetViewType(EViewType viewType)
    {
        var isFirst = _viewType == null;
        _viewType = viewType;
        if (isFirst)
            Report(EventsManager.EventType.WIDGET_OPENED);
    }

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        UpdateLayout(); // the top bar is there only after it
        if (MenuWidget_Top.FindIn(this) is not { } topBar)
            return;
        topBar.onBackClicked += OnBackClicked;
        if (_viewType is { } viewType)
            topBar.TitleId = NameIdOf(viewType);
    }

    public override void Desactivation()
    {
        if (_viewType != null)
            Report(EventsManager.EventType.WIDGET_CLOSED);
        base.Desactivation();
    }

    protected virtual void OnBackClicked() => Back();

    private void Report(EventsManager.EventType type) =>
        AppManager.instance?.eventsManager.SendEvent(type, new() { ["feature"] = _viewType.ToString() });
}
