using System.Runtime.CompilerServices;
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Controls.Presenters;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.VisualTree;
using FluentIcons.Avalonia;
using Tovin.Accounts;
using Tovin.Calendar;
using Tovin.Gallery;
using Tovin.Reflective;
using Tovin.Social;

namespace Tovin.Tests;

/// <summary>Opens every screen, popup and control of the gallery. With TOVIN_PICTURES=folder it keeps their pictures.</summary>
public sealed class SceneTests : ProgramTest
{
    private static readonly Type[] Views = [.. typeof(Menu).Assembly.GetTypes().Where(IsView)];

    /// <summary>Searches and pickers lose nothing that matters, chats keep what is typed.</summary>
    private static readonly Type[] WithoutQuestion =
    [
        typeof(MenuLogin), typeof(MenuConversationDetail), typeof(MenuReflectiveChat), typeof(MenuRelationshipRequest),
        typeof(PopupAgendaEventSearch), typeof(PopupCalendar), typeof(PopupColorPicker), typeof(PopupInputField),
    ];

    private readonly List<(string What, WeakReference View)> _seen = [];
    private readonly List<string> _forgetful = [];

    public static MatrixTheoryData<string, string> Groups => new(Scenes.groups.Keys, Pictures.skins);

    protected override bool isPainted => true;

    [AvaloniaTheory]
    [MemberData(nameof(Groups))]
    public async Task Every_scene_opens_without_a_fault_and_leaves_nothing_behind(string group, string skin)
    {
        var folder = Environment.GetEnvironmentVariable("TOVIN_PICTURES");
        await OpenAsAsync("lea");
        foreach (var scene in Scenes.groups[group])
        {
            Pictures.Wear(skin); // each time: the program puts the user's skin back as its clock goes on
            window.zoom = folder == null ? GetZoom(scene.Name + skin) : 1;
            await ShowAsync(scene);
            Pictures.Write(window, folder, $"{scene.Name}-{skin}");
            CheckLayout(scene);
            CheckLeaving(scene);
        }
        Assert.True(_forgetful.Count == 0, "What is typed there goes without a question:\n" + string.Join('\n', _forgetful));
        var kept = await FindKeptAsync();
        Assert.True(kept.Length == 0, "Closed, but something still holds them:\n" + string.Join('\n', kept));
    }

    [AvaloniaFact]
    public void Every_screen_and_popup_has_a_scene_of_its_name()
    {
        var without = Views.Select(view => view.Name).Except(Scenes.all.Select(scene => scene.Subject)).ToList();
        Assert.True(without.Count == 0, "Without a scene in Tovin.Gallery: " + string.Join(", ", without));
        Assert.Distinct(Scenes.all.Select(scene => scene.Name));
    }

    [AvaloniaFact]
    public async Task A_popup_that_goes_on_listening_is_found()
    {
        await OpenAsAsync("lea");
        await ShowAsync(new Scene("Ui/PopupInfo", _ =>
        {
            var popup = app.popupManager.Tell("Oubli", "Personne ne me lâche.");
            app.menuManager.onCurrentChanged.Listen(app.lifetime, popup.InvalidateVisual); // the wrong lifetime
            return Task.CompletedTask;
        }));
        Assert.Equal(["PopupInfo of Ui/PopupInfo"], await FindKeptAsync());
    }

    /// <summary>The frame of the tools is seen in their scenes.</summary>
    private static bool IsView(Type type) =>
        (type.IsSubclassOf(typeof(Menu)) || type.IsSubclassOf(typeof(Popup))) && !type.IsAbstract && type != typeof(MenuWidgetBase);

    /// <summary>One of the nine steps, for each name always the same.</summary>
    private static double GetZoom(string name) => 0.8 + name.Sum(letter => letter) % 9 * 0.1;

    private async Task ShowAsync(Scene scene)
    {
        await stage.ShowAsync(scene);
        NoteViews(scene);
        CheckTemplates(scene);
        if (Views.Any(view => view.Name == scene.Subject))
        {
            CheckNames(scene);
            CheckOrder(scene);
        }
    }

    /// <summary>The lean templates have no place for some things, and would leave them out without a word.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void CheckTemplates(Scene scene)
    {
        var cut = window.GetVisualDescendants().OfType<ContentControl>()
            .Where(box => box.GetVisualChildren().FirstOrDefault() is Border { Name: "Box", Child: (SymbolIcon or ContentPresenter) and var part }
                && (part is SymbolIcon ? box.Content : Look.GetIcon(box), Look.GetEndIcon(box), Look.GetDetail(box)) is not (null, null, null))
            .Select(box => $"{box.GetType().Name} {box.Name}").ToList();
        Assert.True(cut.Count == 0, $"Not shown whole in {scene.Name}: {string.Join(", ", cut)}");
    }

    /// <summary>Everything has found its place; and in the usual window with the usual letters, words have room at every zoom.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void CheckLayout(Scene scene)
    {
        var shown = window.GetVisualDescendants().OfType<Control>().Where(part => part.IsEffectivelyVisible).ToList();
        var unfinished = shown.Where(part => !part.IsMeasureValid || !part.IsArrangeValid).Select(part => $"{part.GetType().Name} {part.Name}").ToList();
        Assert.True(unfinished.Count == 0, $"Not laid out in {scene.Name} at {window.zoom:P0}: {string.Join(", ", unfinished)}");
        if (UITextStyleManager.scale != 1 || window.Width < 430 || Views.All(view => view.Name != scene.Subject))
            return;
        var broken = shown.OfType<TextBlock>().Where(label => label is not SelectableTextBlock && HasBrokenWord(label)).Select(label => label.Text).ToList();
        Assert.True(broken.Count == 0, $"A word is broken in {scene.Name} at {window.zoom:P0}: {string.Join(", ", broken)}");
    }

    private static bool HasBrokenWord(TextBlock label) => label.TextLayout.TextLines.Skip(1).Select(line => line.FirstTextSourceIndex)
        .Any(cut => cut < label.Text?.Length && char.IsLetterOrDigit(label.Text[cut - 1]) && char.IsLetterOrDigit(label.Text[cut]));

    /// <summary>Whatever the keyboard can come to has a name for a screen reader.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void CheckNames(Scene scene)
    {
        var view = (Control?)app.popupManager.topPopup ?? app.menuManager.currentMenu;
        var unnamed = (view == null ? [] : FocusKeeper.StopsIn(view))
            .Where(stop => string.IsNullOrWhiteSpace(ControlAutomationPeer.CreatePeerForElement(stop).GetName()))
            .Select(stop => $"{stop.GetType().Name} {stop.Name}").ToList();
        Assert.True(unnamed.Count == 0, $"Without a name in {scene.Name}: {string.Join(", ", unnamed)}");
    }

    /// <summary>On one line the keyboard goes from left to right.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void CheckOrder(Scene scene)
    {
        var view = (Control?)app.popupManager.topPopup ?? app.menuManager.currentMenu;
        var stops = (view == null ? [] : FocusKeeper.StopsIn(view)).Select(stop => (Stop: stop, Name: ControlAutomationPeer.CreatePeerForElement(stop).GetName())).ToList();
        var back = stops.Zip(stops.Skip(1)).Where(step => LeadsBack(step.First.Stop, step.Second.Stop))
            .Select(step => $"from {step.First.Name} to {step.Second.Name}").ToList();
        Assert.True(back.Count == 0, $"The keyboard goes back to the left in {scene.Name}: {string.Join(", ", back)}");
    }

    private bool LeadsBack(Control from, Control to)
    {
        var (left, right) = (GetSeenBeside(from, to), GetSeenBeside(to, from));
        return left.Right <= right.Left && left.Center.Y > right.Top && left.Center.Y < right.Bottom;
    }

    /// <summary>Without what is scrolled out of an area that the other one does not lie in: empty where nothing is left.</summary>
    private Rect GetSeenBeside(Control other, Control control) => control.GetVisualAncestors().OfType<ScrollViewer>()
        .Where(area => !area.IsVisualAncestorOf(other)).Aggregate(GetBox(control), (box, area) => box.Intersect(GetBox(area)));

    private Rect GetBox(Control control) => new Rect(control.Bounds.Size).TransformToAABB(control.TransformToVisual(window)!.Value);

    /// <summary>Whoever has typed into a form is asked before it is left.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void CheckLeaving(Scene scene)
    {
        var view = (Control?)app.popupManager.topPopup ?? app.menuManager.currentMenu;
        if (view == null || view.GetType().Name != scene.Subject || WithoutQuestion.Contains(view.GetType())
            || FocusKeeper.StopsIn(view).OfType<TextBox>().FirstOrDefault(box => !box.IsReadOnly) is not { } input)
        {
            return;
        }
        input.Focus();
        window.KeyTextInput("7");
        if (((IView)view).leaveQuestion == null)
            _forgetful.Add($"{scene.Name}: {input.Name}");
    }

    /// <summary>A method of its own, so that no variable of the test holds a view.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private void NoteViews(Scene scene)
    {
        var shown = window.GetVisualDescendants().OfType<Control>().Where(control => control is Menu or Popup || control.GetType().Name == scene.Subject).ToList();
        if (Views.Any(view => view.Name == scene.Subject))
            Assert.True(shown.Any(view => view.GetType().Name == scene.Subject && view.IsEffectivelyVisible), $"{scene.Name} does not show its view");
        _seen.AddRange(shown.Select(view => ($"{view.GetType().Name} of {scene.Name}", new WeakReference(view))));
    }

    /// <summary>Closes everything and names what outlives that. The toolkit lets go of a view only some pictures later.</summary>
    private async Task<string[]> FindKeptAsync()
    {
        await stage.ClearAsync();
        for (var round = 0; round < 10 && _seen.Any(one => one.View.IsAlive); round++)
        {
            await stage.SettleAsync();
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        return [.. _seen.Where(one => one.View.IsAlive).Select(one => one.What).Distinct()];
    }
}
