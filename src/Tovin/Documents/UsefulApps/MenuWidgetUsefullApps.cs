/*
 * Lists the apps of one theme, from the server's answer or, until there is one, from those
 * packaged with the program. The constructor draws what is known at once, then has the service
 * refresh; Build runs again on each change that the service reports and on a change of language.
 * LoadAsync looks after the notice while no answer is known, and Build takes it over afterwards.
 * The derived classes only supply the key and the view type.
 */
using Avalonia.Controls;
using FluentIcons.Common;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Documents;

/// <summary>The recommended apps of one theme.</summary>
public abstract class MenuWidgetUsefullAppsBase : MenuWidgetBase, ITextLocalizer
{
    private readonly UsefulAppService _service = AppManager.instance!.usefulApps;
    private readonly RowList _viewsParent = new();
    private readonly ListNotice _notice = new();
    private readonly string _widgetKey;

    protected MenuWidgetUsefullAppsBase(string widgetKey, EViewType tool)
    {
        // Has to be set before Build and LoadAsync, which look the theme up by it.
        _widgetKey = widgetKey;
        Content = new Page
        {
            Header = new MenuWidget_Top { TitleId = NameIdOf(tool) },
            Content = new StackPanel { Children = { _notice, _viewsParent } },
        };
        GuideAnchors.RegisterList(this, "List", _viewsParent, "MenuWidgetUsefullApps");
        _service.onChanged.Listen(lifetime, Build);
        Build();
        // The refresh is started even if the theme is known already; LoadAsync then returns
        // without waiting, and news arrives through onChanged.
        Run(() => LoadAsync(_service.RefreshAsync()));
    }

    /// <summary>
    /// The rows hold texts that were already looked up, so they are made anew.
    /// </summary>
    public void OnLanguageChanged() => Build();

    /// <summary>Until the server has answered once, only the apps that the program brings along are listed.</summary>
    private async Task LoadAsync(Task fetching)
    {
        if (_service.TryGet(_widgetKey, out _))
            return;
        _notice.ShowLoading(lifetime);
        // Closing the page ends the waiting, not the fetch that the service has under way.
        await fetching.WaitAsync(closing);
        // Only a theme that is still unknown counts as a failure. Trying again comes back through
        // LoadAsync with RefreshNowAsync, so a second failure is shown in the same way.
        if (!_service.TryGet(_widgetKey, out _))
            _notice.ShowFailure(() => Run(() => LoadAsync(_service.RefreshNowAsync())));
    }

    private void Build()
    {
        if (!_service.TryGet(_widgetKey, out var items))
        {
            var packaged = UsefulAppAssets.usefulAppList.Where(app => app.widgetKey == _widgetKey);
            _viewsParent.SetRows(packaged, app => new UsefulAppView().Init(app.name, app.url, L.Get(app.textId), app.sprite));
            // Leaves before the notice is touched, so that a loading or failure notice stays above
            // the packaged apps.
            return;
        }
        _viewsParent.SetRows(
            items, app => new UsefulAppView().Init(app.name, app.url, UsefulAppService.Description(app), Symbol.AppsAddIn).LoadPicture(app.iconUrl));
        // An answer without apps is told as such; otherwise null is passed in place of a text,
        // which replaces the loading notice.
        _notice.Show(items.Count == 0 ? "MenuWidgetUsefullApps_Empty" : null);
    }
}

/// <summary>Apps for feeling well.</summary>
public sealed class MenuWidgetUsefullAppsCare() : MenuWidgetUsefullAppsBase("care", EViewType.UsefullAppsCare);

/// <summary>Apps for finding things out.</summary>
public sealed class MenuWidgetUsefullAppsInfos() : MenuWidgetUsefullAppsBase(WidgetKey, EViewType.UsefullAppsInfos)
{
    public const string WidgetKey = "infos";
}

/// <summary>Apps for getting organised.</summary>
public sealed class MenuWidgetUsefullAppsOrga() : MenuWidgetUsefullAppsBase("orga", EViewType.UsefullAppsOrga);

/// <summary>Apps for understanding and being understood.</summary>
public sealed class MenuWidgetUsefullAppsUnderstand() : MenuWidgetUsefullAppsBase("understand", EViewType.UsefullAppsUnderstand);
