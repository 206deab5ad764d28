using System.Diagnostics;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.App;
using Tovin.Gallery;
using Tovin.TodoLists;

namespace Tovin.Bench;

/// <summary>The to-do tool with 100 lists of 30 tasks: what it costs the UI thread to open it, to tick a task and to drag a row.</summary>
static class TodoBench
{
    private const int Lists = 100;
    private const int Tasks = 30;
    private const int Rounds = 9;
    private const int Steps = 120;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        stage.window.SetRenderScaling(0.1); // nearly nothing to draw: in the program the drawing has a thread of its own
        Array.ForEach(MenuIntro.WarmUps(stage.app), warmUp => warmUp()); // as behind the greeting of every start
        await stage.SignInAsync();
        await FillAsync(stage.app.userManager.todoLists, stage.app.userManager.todoTemplates);

        var opening = new List<double>();
        for (var round = 0; round <= Rounds; round++)
        {
            stage.app.menuManager.Open(MenuId.MenuHome);
            await stage.SettleAsync();
            opening.Add(Frame(() => MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.ToDoLists)));
            await stage.SettleAsync();
        }
        Console.WriteLine($"  opening: {opening[1..].Median():0} ms, at best {opening.Min():0} ms, the first time {opening[0]:0} ms; at most 100 are meant");

        var card = stage.app.menuManager.currentMenu!.FindDescendantOfType<TodoListView>()!;
        Drag("a list", stage.window, card.FindAncestorOfType<ReorderableList>()!);
        card.Expand();
        await stage.SettleAsync();
        await TickAsync(stage, card);
        Drag("a task", stage.window, card.FindDescendantOfType<ReorderableList>()!);
        await stage.SettleAsync();
        stage.Close();
    }

    private static async Task FillAsync(UserTodoLists lists, UserTodoTemplates templates)
    {
        foreach (var list in lists.todoLists.ToList())
            await lists.DeleteListAsync(list);
        var template = (await templates.SaveAsync(() => new WebServiceApiTodoCreateTemplate(new("Semaine", null, false)), null))!;
        for (var task = 1; task <= Tasks; task++)
            await new WebServiceApiTodoCreateTemplateItem(template.id, new($"Relire le chapitre {task}", null, task % 7 == 0)).RunAsync();
        for (var list = 1; list <= Lists; list++)
            await new WebServiceApiTodoApplyTemplate(template.id, $"Semaine {list}", null).RunAsync();
        await lists.FetchAsync();
        Console.WriteLine($"  {lists.todoLists.Count} lists, {lists.todoLists.Sum(list => list.items.Count)} tasks");
    }

    private static async Task TickAsync(Stage stage, TodoListView card)
    {
        var row = card.FindDescendantOfType<TodoItemView>()!;
        var (times, shown) = (new List<double>(), 0);
        for (var round = 0; round < Rounds; round++)
        {
            var wanted = !row.isSelected;
            row.FindDescendantOfType<CheckBox>()!.Focus();
            times.Add(Frame(() =>
            {
                stage.window.KeyPressQwerty(PhysicalKey.Space, RawInputModifiers.None);
                stage.window.KeyReleaseQwerty(PhysicalKey.Space, RawInputModifiers.None);
                shown += row.isSelected == wanted ? 1 : 0;
            }));
            await stage.SettleAsync();
        }
        Console.WriteLine($"  a tick: {times.Median():0.0} ms; {shown} of {Rounds} shown in the frame of their key");
    }

    /// <summary>Down and up past its neighbours. Each step counts with its quickest round, so that a busy computer does not spoil the figures.</summary>
    private static void Drag(string what, Window window, ReorderableList list)
    {
        Frame(list.EnterReorderMode);
        var at = list.FindDescendantOfType<ReorderableRowHandle>()!.TranslatePoint(new Point(24, 24), window)!.Value;
        var times = Enumerable.Repeat(double.MaxValue, Steps).ToArray();
        window.MouseDown(at, MouseButton.Left);
        for (var step = 0; step < Steps * Rounds; step++)
        {
            var watch = Stopwatch.StartNew();
            window.MouseMove(at += new Point(0, step % 60 < 30 ? 9 : -9));
            times[step % Steps] = Math.Min(times[step % Steps], watch.Elapsed.TotalMilliseconds);
        }
        window.MouseUp(at, MouseButton.Left);
        list.Commit();
        Console.WriteLine($"  dragging {what}: typically {times.Median():0.0} ms a frame, at most {times.Max():0.0} ms; at most 4 are meant");
    }

    private static double Frame(Action action)
    {
        var watch = Stopwatch.StartNew();
        action();
        Dispatcher.UIThread.RunJobs();
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        return watch.Elapsed.TotalMilliseconds;
    }
}
