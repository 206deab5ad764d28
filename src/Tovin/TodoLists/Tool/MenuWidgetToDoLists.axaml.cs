/*
 * Runs the to-do tool as tabs of sections, with ShowTab and UpdateViews at its centre. ShowTab
 * makes the empty sections of a tab and ends in UpdateViews, which fills them from the lists or
 * the templates, or shows that there is nothing. Changes of lists, templates, calendar events and
 * the day lead to UpdateViews too. Until _isTabSettled is set, UpdateViews may itself call ShowTab
 * to go to the first tab with content.
 */
using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.Calendar;
using static Tovin.TodoLists.TodoListView;
using static Tovin.TodoLists.UserTodoLists;
using static Tovin.TodoLists.UserTodoTemplates;

namespace Tovin.TodoLists;

/// <summary>The to-do tool: what belongs to events, what stands by itself, and the templates. It follows every change of them.</summary>
public partial class MenuWidgetToDoLists : MenuWidgetBase
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly UserTodoLists _lists = AppManager.instance!.userManager.todoLists;
    private readonly UserTodoTemplates _templates = AppManager.instance!.userManager.todoTemplates;
    private readonly bool _hasTemplates = AppManager.instance!.configManager.features.HasTodoListTemplates;
    /// <summary>
    /// Holds the sections of the current tab only; ShowTab empties and refills it.
    /// </summary>
    private readonly Dictionary<Category, TodoListCategoryView> _categories = [];
    private Tab _currentTab;

    /// <summary>Until the lists have come or the user has chosen, it is not known which tab has something to show.</summary>
    private bool _isTabSettled;

    /// <summary>The lists that were open before the last change: one that goes under another heading stays open.</summary>
    private HashSet<string> _openListIds = [];

    public MenuWidgetToDoLists()
    {
        InitializeComponent();
        _createListButton.Click += (_, _) => OnCreateListClicked();
        _addStandaloneTaskButton.Click += (_, _) => OnAddStandaloneTaskClicked();
        _useTemplateButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupChooseTodoTemplate>().Init(OnTemplateChosen);
        _lists.onChanged.Listen(lifetime, UpdateViews);
        _templates.onChanged.Listen(lifetime, UpdateViews);
        _app.calendarManager.onCalendarEventAction.Listen(lifetime, UpdateViews);
        Clock.onDayChanged.Listen(lifetime, UpdateViews); // at midnight today's lists become late
        // Must come before the anchors below, because GetElem looks for a tab that InitTabs makes.
        InitTabs();
        GuideAnchors.Register(this, "NewList", _createListButton);
        GuideAnchors.Register(this, "Tabs", _tabs);
        GuideAnchors.Register(this, "StandaloneTab", _tabs.GetElem(nameof(Tab.Standalone)));
        // Opening the tool is a new try: one failed load is enough to read both again.
        if (_lists.hasFailed || _templates.hasFailed)
            _app.Run(() => _app.userManager.FetchTodoListsAsync());
    }

    /// <summary>The names stand in text ids.</summary>
    public enum Tab
    {
        EventLinked,
        Standalone,
        Templates,
    }

    /// <summary>The names stand in text ids.</summary>
    public enum Category
    {
        Today,
        Overdue,
        General,
        Scheduled,
        Completed,
    }

    private IEnumerable<Tab> tabs => Enum.GetValues<Tab>().Where(tab => tab != Tab.Templates || _hasTemplates);

    /// <summary>
    /// Made anew at each use, so that it sorts by the present lists, event dates and day.
    /// </summary>
    private TodoSections sections =>
        new(_lists.todoLists, list => _app.calendarManager.GetItemFromId(list.eventId)?.startDateWithOverride, Clock.Now.Date);

    /// <summary>For the warm-up, which comes before the user's lists: the first card takes far longer than the next.</summary>
    internal void ShowSample()
    {
        // Relies on InitTabs having filled _categories.
        var (category, view) = _categories.First();
        view.Show<TodoList>([], [new(new() { [TodoRecord.KEY_ID] = "0", [TodoRecord.KEY_TITLE] = "0" })], list => MakeCard(list, category));
        _viewsRoot.IsVisible = true;
    }

    private void InitTabs()
    {
        _tabs.InitElems(tabs.Select(tab => new ScrollTabElem($"{tab}", $"MenuWidgetTodoLists_Tab_{tab}")), tab =>
        {
            // Set before ShowTab, whose UpdateViews would otherwise leave an empty tab that the
            // user has just chosen.
            _isTabSettled = true;
            ShowTab(Enum.Parse<Tab>(tab.id));
        });
        ShowTab(GetFirstNonEmptyTab());
    }

    /// <summary>
    /// The order of the enum decides; when no tab has content, it is EventLinked.
    /// </summary>
    private Tab GetFirstNonEmptyTab() => tabs.FirstOrDefault(TabHasContent, Tab.EventLinked);

    /// <summary>
    /// Templates count only once the lists are loaded; if they came first, the tool would open on
    /// Templates although lists may follow.
    /// </summary>
    private bool TabHasContent(Tab tab) => tab == Tab.Templates
        ? _lists.isLoaded && _templates.todoTemplates.Count > 0
        : _lists.todoLists.Any(list => (list.eventId != null) == (tab == Tab.EventLinked));

    private void ShowTab(Tab tab)
    {
        _currentTab = tab;
        _tabs.SetElemSelected($"{tab}");
        _notice.Hide();
        // The cards go with their sections, so a tab that is shown again starts with new ones.
        _categories.Clear();
        _viewsRoot.Children.Clear();
        foreach (var category in tab == Tab.Templates ? [Category.General] : TodoSections.CategoriesOf(tab))
            _viewsRoot.Children.Add(_categories[category] = MakeCategory(category));
        _viewsRoot.FindAncestorOfType<ScrollViewer>()?.ScrollToHome();
        ApplyTabWording();
        UpdateViews();
    }

    private TodoListCategoryView MakeCategory(Category category)
    {
        var view = new TodoListCategoryView();
        view.SetLabel(_currentTab == Tab.Templates ? null : $"MenuWidgetTodoLists_Category_{category}");
        // OnStandaloneListsReordered takes its positions as places in the open lists without
        // event, so dragging in another section would move the wrong list.
        view.lists.SetEnabled(_currentTab == Tab.Standalone && category == Category.General);
        view.lists.onReordered += OnStandaloneListsReordered;
        view.lists.onCommit += CommitStandaloneListsReorder;
        return view;
    }

    private void ApplyTabWording()
    {
        var isTemplates = _currentTab == Tab.Templates;
        _noTask.TitleId = isTemplates ? "PopupChooseTodoTemplate_Empty" : "MenuWidgetTodoLists_NoTasks";
        _noTask.BodyId = isTemplates ? "TodoLists_TemplatesHint" : null;
        TextLocalisation.SetId(_createListButton, isTemplates ? "MenuWidgetTodoLists_NewListTemplate" : "MenuWidgetTodoLists_CreateList");
        TextLocalisation.SetId(_addStandaloneTaskButton, isTemplates ? "MenuWidgetTodoLists_NewTaskTemplate" : "MenuWidgetTodoLists_AddStandaloneTask");
        _useTemplateButton.IsVisible = _hasTemplates && !isTemplates;
    }

    private void UpdateViews()
    {
        // ShowTab sets _currentTab before it calls back here, so the inner call finds the same tab
        // and goes no deeper. The outer call then goes on with the new tab.
        if (!_isTabSettled && _lists.isLoaded && GetFirstNonEmptyTab() is var first)
        {
            // With the lists loaded but empty and the templates still to come, the choice stays
            // open, so that Templates can yet be shown.
            _isTabSettled = _templates.isLoaded || TabHasContent(first);
            if (first != _currentTab)
                ShowTab(first);
        }
        if (_currentTab == Tab.Templates)
            BuildTemplatesTab();
        else
            BuildListsTab();
        var firstShown = _categories.Values.FirstOrDefault(category => category.IsVisible);
        _viewsRoot.IsVisible = firstShown != null;
        // While the load state is visible, an empty tab does not claim that there are no tasks.
        _noTask.IsVisible = firstShown == null && !_loadState.IsVisible;
        if (firstShown != null)
            GuideAnchors.RegisterList(this, "List", firstShown.firstRows);
    }

    private void BuildListsTab()
    {
        _loadState.ShowStateOf(_lists);
        var cards = _categories.Values.SelectMany(view => view.lists.madeRows).Cast<TodoListView>();
        // Must be gathered before Show, which may drop the card of a list that moves to another
        // section. After a change of tab the sections are new and the set becomes empty.
        _openListIds = [.. cards.Where(card => card.isExpanded).Select(card => card.id)];
        var found = sections;
        foreach (var (category, view) in _categories)
            view.Show(found.GetHolders(_currentTab, category), found.GetLists(_currentTab, category), list => MakeCard(list, category));
    }

    private TodoListView MakeCard(TodoList list, Category category)
    {
        var (isHidden, isDone) = (IsHiddenList(list), category == Category.Completed);
        var card = new TodoListView();
        card.SetHeaderHidden(isHidden);
        // A hidden list can stand in two sections: with 3 open and 2 done tasks, one card shows
        // the 3 and the one under Completed the 2.
        var filter = !isHidden ? ItemFilter.All : isDone ? ItemFilter.DoneOnly : ItemFilter.ActiveOnly;
        // A hidden list has no header to open it by, so it starts expanded. A list that was open
        // and is now completed gets a closed card under Completed.
        card.Init(list, true, isHidden || (!isDone && _openListIds.Contains(list.id)), false, filter);
        if (list.id == _newListId)
            card.RegisterNewListAnchors();
        return card;
    }

    private void BuildTemplatesTab()
    {
        _loadState.ShowStateOf(_templates);
        // The template that holds the single tasks is shown only when it exists and has tasks.
        List<TodoTemplate> holders = _templates.GetStandaloneTasksTemplate() is { items.Count: > 0 } holder ? [holder] : [];
        _categories[Category.General].Show(holders, _templates.listTemplates, template =>
        {
            var card = new TodoTemplateView();
            card.SetHeaderHidden(IsHiddenTemplate(template));
            card.Init(template, true, true);
            return card;
        });
    }
}
