using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.App;
using Tovin.Calendar;
using Tovin.TodoLists;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.Tests.TodoLists;

/// <summary>Léa's lists in the tool, with the real server.</summary>
public class TodoToolTests : ProgramTest
{
    private const string Network = TodoMessages.NetworkError;
    private const string Revision = "Réviser les statistiques";

    private UserTodoLists lists => app.userManager.todoLists;

    private CalendarItem exam => app.calendarManager.allItems.Single(item => item.titleWithOverride == "Examen de statistiques");

    [AvaloniaFact]
    public async Task AListIsMadeFilledAndCompleted()
    {
        await OpenToolAsync("Standalone");
        await PressAsync("MenuWidgetTodoLists_CreateList");
        await PressAsync("Global_Save");
        await SeeAsync("PopupEditTodoList_Error_Empty");
        foreach (var taken in new[] { "Courses", GLOBAL_TODOLIST_TITLE })
        {
            await SaveAsync("PopupEditTodoList_Name", taken);
            await SeeAsync("PopupEditTodoList_Error_TitleInScope");
        }
        await FillAsync("PopupEditTodoList_Name", "<b>Stage</b>");
        await PressAsync("Global_Save", times: 2);
        await ClosedAsync();
        Assert.Single(server.Calls("POST /api/todo/lists"));
        Assert.True(GuideAnchors.TryFind("MenuWidgetToDoLists/NewListAddTask", out var add) && add[0].IsFocused);

        PressKey(PhysicalKey.Enter);
        await SaveAsync("PopupEditTodoItem_Name", "Lettre");
        await ClosedAsync();
        PressKey(PhysicalKey.Enter);
        await SaveAsync("PopupEditTodoItem_Name", "Lettre");
        await SeeAsync("PopupEditTodoItem_Error_Already");
        PressKey(PhysicalKey.Escape);
        await PressAsync("PopupConfirm_LeaveProfile_Valid");

        await PressAsync("Lettre");
        await SeeAsync("<b>Stage</b>\u00a0». Bravo");
        Assert.True((await OnServerAsync()).Single(list => list.title == "<b>Stage</b>").IsCompleted());
    }

    [AvaloniaFact]
    public async Task ATickShowsAtOnceGoesBackWhenItIsNotSavedAndTheLastPressDecides()
    {
        await OpenToolAsync("Standalone");
        await SeeAsync("Appartement, important");
        await PressAsync("Courses");
        var refusal = server.Refuse("PATCH /api/todo");
        using (server.Hold("PATCH /api/todo"))
        {
            await PressAsync("Pommes");
            await PressAsync("MenuWidgetTodoLists_Tab_Standalone"); // makes the cards anew
            await PressAsync("Courses");
            Assert.True((await FindAsync<CheckBox>("Pommes")).IsChecked);
        }
        await SeeAsync(Network);
        await PressAsync("Global_Ok");
        var box = await FindAsync<CheckBox>("Pommes");
        Assert.False(box.IsChecked);
        refusal.Dispose();

        server.ForgetCalls();
        using (server.Hold("PATCH /api/todo"))
        {
            await PressAsync("Pommes");
            await lists.FetchAsync(); // knows nothing of the tick yet
            Assert.True(box is { IsChecked: true, IsFocused: true });
            PressKey(PhysicalKey.Space);
            PressKey(PhysicalKey.Space);
        }
        await UntilAsync(() => List("Courses").CountItems(true) == 2);
        Assert.Single(server.Calls("PATCH /api/todo"));
        Assert.Same(box, await FindAsync<CheckBox>("Pommes"));

        using (server.Hold("PATCH /api/todo"))
        {
            PressKey(PhysicalKey.Space);
            await UntilAsync(() => server.isHolding);
            PressKey(PhysicalKey.Space);
        }
        await UntilAsync(() => server.Calls("PATCH /api/todo").Count == 3);
        await stage.SettleAsync();
        Assert.Equal((true, 2), (box.IsChecked, (await OnServerAsync()).Single(list => list.title == "Courses").CountItems(true)));
    }

    [AvaloniaFact]
    public async Task AnAnswerOlderThanAChangeDoesNotUndoIt()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        var answered = new TaskCompletionSource();
        var late = server.Answer("GET /api/todo/lists", _ =>
        {
            answered.Task.Wait();
            return "[]";
        });
        server.ForgetCalls();
        var fetch = lists.FetchAsync();
        await UntilAsync(() => server.Calls("GET /api/todo/lists").Count == 1);
        await lists.SaveAsync(() => new WebServiceApiTodoCreateList(new("Stage", null, false), null), null);
        late.Dispose();
        answered.SetResult();

        Assert.True(await fetch);
        Assert.Contains(lists.todoLists, list => list.title == "Stage");
    }

    [AvaloniaFact]
    public async Task AMovedTaskExistsOnceAndTheAgendaFollows()
    {
        await OpenToolAsync("EventLinked");
        await PressAsync("Modifier " + Revision);
        await PressAsync("PopupEditTodoList_Event_Clear");
        await PressAsync("Global_Save");
        await ClosedAsync();
        Assert.False(exam.hasTodoLists || Sees(Revision));

        await PressAsync("MenuWidgetTodoLists_Tab_Standalone");
        await PressAsync("Modifier Répondre à Inès");
        await PressAsync("PopupEditTodoList_Event");
        await PickExamAsync();
        using (server.Refuse("DELETE /api/todo"))
        {
            await PressAsync("Global_Save");
            await SeeAsync(Network);
        }
        await PressAsync("Global_Save");
        await ClosedAsync();

        Assert.True(exam.hasTodoLists);
        Assert.False(Sees("Répondre à Inès"));
        var places = (await OnServerAsync()).SelectMany(list => list.items.Where(item => item.title == "Répondre à Inès").Select(_ => list.eventId));
        Assert.Equal([exam.id], places);

        await PressAsync("MenuWidgetTodoLists_Tab_EventLinked");
        await PressAsync("Modifier Répondre à Inès");
        await PressAsync("PopupEditTodoItem_Button_Delete");
        await PressAsync("TodoLists_Delete");
        await ClosedAsync();
        Assert.False(exam.hasTodoLists || Sees("Répondre à Inès"));
    }

    [AvaloniaFact]
    public async Task TemplatesAreMadeAndUsed()
    {
        await OpenToolAsync("Standalone");
        await PressAsync("Modifier Courses");
        await PressAsync("PopupEditTodoList_Button_ToTemplate");
        await PressAsync("TodoLists_CreateTemplate");
        await PressAsync("Global_Ok");
        PressKey(PhysicalKey.Escape);

        await PressAsync("MenuWidgetTodoLists_Tab_Templates");
        await PressAsync("MenuWidgetTodoLists_NewTaskTemplate");
        await SaveAsync("PopupEditTodoTemplateItem_Name", "Sortir le verre");
        await ClosedAsync();
        await SeeAsync("Sortir le verre");

        await PressAsync("MenuWidgetTodoLists_Tab_Standalone");
        await UseTemplateAsync("Courses");
        await SeeAsync("Courses (2)");
        Assert.Equal(4, List("Courses (2)").CountItems(false));
        using (server.Refuse("POST /api/todo/templates"))
        {
            await UseTemplateAsync("Courses");
            await SeeAsync(Network);
            await PressAsync("Global_Ok");
        }

        await PressAsync("MenuWidgetTodoLists_Tab_EventLinked");
        await UseTemplateAsync("Sortir le verre");
        await PickExamAsync();
        await FindAsync<CheckBox>("Sortir le verre");
        Assert.Equal("Sortir le verre", lists.GetGlobalTodoListForEvent(exam.id)!.items.Single().title);
    }

    [AvaloniaTheory]
    [InlineData("Rendre le livre", "Répondre à Inès|Rendre le livre à la bibliothèque|Recharger la carte de bus")]
    [InlineData("Courses", "Appartement|Courses|" + GLOBAL_TODOLIST_TITLE)]
    public async Task ANewOrderIsSentOnceWhenTheUserHasFinished(string moved, string order)
    {
        await OpenToolAsync("Standalone");
        var row = await FindAsync<Avalonia.Controls.Primitives.ToggleButton>(moved);
        row.Focus();
        PressKey(PhysicalKey.ArrowDown, RawInputModifiers.Alt);
        Assert.True(row.IsFocused);
        Assert.Empty(server.Calls("PATCH /api/todo"));
        await PressAsync("ReorderDoneButton_Done");
        await stage.SettleAsync();

        var saved = (await OnServerAsync()).FindAll(list => list.eventId == null);
        IEnumerable<TodoRecord> records = row is CheckBox ? saved.Find(IsHiddenList)!.items : saved;
        Assert.Equal(order, string.Join('|', records.Select(record => record.title)));
        Assert.Single(server.Calls("PATCH /api/todo"));
    }

    [AvaloniaFact]
    public async Task ListsThatHaveNotComeAreNeitherEmptyNorMadeAgain()
    {
        server.Answer("GET /api/todo", """{"login": "Wi-Fi"}""");
        await OpenToolAsync("Standalone");
        await SeeAsync("Social_Error_Generic");
        Assert.False(Sees("MenuWidgetTodoLists_NoTasks"));
        await PressAsync("MenuWidgetTodoLists_AddStandaloneTask");
        await SaveAsync("PopupEditTodoItem_Name", "Appeler la mutuelle");
        await SeeAsync(Network);
        Assert.Empty(server.Calls("POST /api/todo"));

        server.Mend();
        await PressAsync("Global_Save");
        await ClosedAsync();
        await FindAsync<CheckBox>("Appeler la mutuelle");
        Assert.True(Sees("Courses"));
        Assert.Empty(server.Calls("POST /api/todo/lists$"));
    }

    [AvaloniaFact]
    public async Task TwoTasksAtOnceShareOneHiddenList()
    {
        await OpenAsAsync();
        await stage.SettleAsync();
        await Task.WhenAll(lists.CreateStandaloneTaskAsync(new("A", null, false), exam.id), lists.CreateStandaloneTaskAsync(new("B", null, false), exam.id));
        Assert.Single(server.Calls("POST /api/todo/lists$"));
        Assert.Equal(2, lists.GetGlobalTodoListForEvent(exam.id)!.items.Count);
    }

    [AvaloniaFact]
    public async Task WithoutTemplatesThereIsNeitherTabNorButton()
    {
        await OpenAsAsync();
        stage.SetFeatures();
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.ToDoLists);
        await SeeAsync(Revision);
        Assert.False(Sees("MenuWidgetTodoLists_Tab_Templates") || Sees("MenuWidgetTodoLists_UseTemplate"));
    }

    [AvaloniaFact]
    public async Task TheToolsScreenTakesTheToolFromTheHomeScreenAndPutsItBack()
    {
        await OpenAsAsync();
        foreach (var isAtHome in new[] { false, true })
        {
            app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Widgets);
            await PressAsync("MenuWidgets_Choose");
            await PressAsync("Widget_ToDoLists");
            await PressAsync("Global_Finish");
            app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Home);
            await SeeAsync<MenuHome>();
            while (app.popupManager.topPopup is { } question)
                question.ClosePopup();
            Assert.Equal(isAtHome, Sees("Widget_ToDoLists"));
        }
        await PressAsync("Widget_ToDoLists");
        await SeeAsync<MenuWidgetToDoLists>();
    }

    private static async Task<List<TodoList>> OnServerAsync() => (await new WebServiceApiTodoGetLists().ReadAsync())!;

    private TodoList List(string title) => lists.todoLists.Single(list => list.title == title);

    private async Task OpenToolAsync(string tab)
    {
        await Open(new Size(430, 1200)).SignInAsync("lea");
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.ToDoLists);
        await SeeAsync<MenuWidgetToDoLists>();
        await PressAsync("MenuWidgetTodoLists_Tab_" + tab);
    }

    private async Task SaveAsync(string field, string text)
    {
        await FillAsync(field, text);
        PressKey(PhysicalKey.Enter);
    }

    private async Task ClosedAsync()
    {
        await stage.SettleAsync();
        Assert.Null(app.popupManager.topPopup);
    }

    private async Task UseTemplateAsync(string title)
    {
        await PressAsync("MenuWidgetTodoLists_UseTemplate");
        await PressAsync(title);
    }

    private async Task PickExamAsync()
    {
        await SaveAsync("PopupAgendaEventSearch_Keyword", "Examen");
        await SeeAsync<PopupAgendaEventGroup>();
        await PressAsync("Examen de statistiques");
    }
}
