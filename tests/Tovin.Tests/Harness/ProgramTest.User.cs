using System.Diagnostics;
using System.Runtime.CompilerServices;
using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Platform;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.Gallery;

namespace Tovin.Tests;

// The user: finds what a screen reader finds and presses what a mouse can hit. Texts are named by their id or as they
// stand. While the user waits for one, the clock runs, but only as long as the program waits for no answer.
public abstract partial class ProgramTest
{
    private int _pressCount;

    /// <summary>Clicks on a button, as soon as a click reaches it.</summary>
    /// <param name="times">2 for a double click.</param>
    protected async Task PressAsync(string text, int times = 1)
    {
        var place = default(Point);
        var button = await FindAsync<Button>(text, button => button.IsEffectivelyEnabled && IsInReach(button, out place));
        var (spot, isClicked, isMissed) = (Apart(place), false, false);
        using (button.AddDisposableHandler(Button.ClickEvent, (_, _) => isClicked = true, handledEventsToo: true))
        using (window.AddDisposableHandler(InputElement.PointerPressedEvent, SpareOthers, RoutingStrategies.Tunnel))
        {
            window.MouseDown(spot, MouseButton.Left);
            window.MouseUp(spot, MouseButton.Left);
        }
        if (isMissed || (!isClicked && button.TranslatePoint(new Rect(button.Bounds.Size).Center, window) != place))
        {
            await PressAsync(text, times); // an answer of the server has moved or replaced it under the pointer
            return;
        }
        for (var count = 2; count <= times; count++)
            ClickAgain(spot, count);

        // An answer may come between aiming and pressing, and put something else there.
        void SpareOthers(object? sender, PointerPressedEventArgs e)
        {
            if (e.Source is Visual hit && IsPartOf(button, hit))
                return;
            e.Handled = isMissed = true;
            e.PreventGestureRecognition();
        }
    }

    /// <summary>Presses a button at once, wherever it is, as a screen reader does.</summary>
    protected void PressNow(string text)
    {
        window.UpdateLayout();
        Look(text).OfType<Button>().First().RaiseEvent(new(Button.ClickEvent));
    }

    /// <summary>One click, and no second try: the held answers come between the button's going down and its coming up.</summary>
    protected async Task PressAcrossAnswerAsync(string text)
    {
        await UntilAsync(() => server.isHolding);
        var place = default(Point);
        await FindAsync<Button>(text, button => button.IsEffectivelyEnabled && IsInReach(button, out place));
        var spot = Apart(place);
        window.MouseDown(spot, MouseButton.Left);
        server.Release();
        await UntilAsync(() => !WebServiceBase.isAnyRunning);
        await stage.SettleAsync();
        window.MouseUp(spot, MouseButton.Left);
    }

    /// <summary>A double click, between whose halves the held calls are answered.</summary>
    protected async Task PressTwiceAcrossAnswerAsync(string text)
    {
        var place = default(Point);
        await FindAsync<Button>(text, button => button.IsEffectivelyEnabled && IsInReach(button, out place));
        var spot = Apart(place);
        window.MouseDown(spot, MouseButton.Left);
        window.MouseUp(spot, MouseButton.Left);
        server.Release();
        await UntilAsync(() => !server.isHolding);
        await stage.SettleAsync();
        window.UpdateLayout();
        ClickAgain(spot, 2);
    }

    /// <summary>A test is so fast that two presses on one spot would be a double click.</summary>
    protected Point Apart(Point place) => place + new Point(_pressCount++ % 2 * 8, 0);

    protected void PressKey(PhysicalKey key, RawInputModifiers modifiers = RawInputModifiers.None)
    {
        window.KeyPressQwerty(key, modifiers);
        window.KeyReleaseQwerty(key, modifiers);
    }

    /// <summary>Presses the window's own close button, for which the toolkit offers tests no way.</summary>
    protected void PressWindowClose()
    {
        var closing = (Func<WindowCloseReason, bool>)GetHidden(typeof(IWindowImpl), "Closing", window);
        closing(WindowCloseReason.WindowClosing);
    }

    /// <summary>Types over what a field holds.</summary>
    protected async Task FillAsync(string field, string text)
    {
        var box = await FindAsync<TextBox>(field, box => box.IsEffectivelyEnabled);
        box.Focus();
        box.SelectAll();
        window.KeyTextInput(text);
    }

    /// <summary>Waits until the text stands on the screen.</summary>
    protected Task SeeAsync(string text) => FindAsync<Control>(text);

    /// <summary>Waits until this screen is open, or this popup on top, and has what it asked for.</summary>
    protected async Task<T> SeeAsync<T>() where T : Control
    {
        var view = await WaitAsync(
            () => app.popupManager.topPopup as T ?? (app.popupManager.topPopup is PopupLock ? null : app.menuManager.currentMenu as T), typeof(T).Name);
        await stage.SettleAsync();
        return view;
    }

    /// <summary>Whether the text stands on the screen now.</summary>
    protected bool Sees(string text) => Look(text).Any();

    /// <summary>Waits for the control that bears the text.</summary>
    protected Task<T> FindAsync<T>(string text, Predicate<T>? isRight = null) where T : Control =>
        WaitAsync(() => Look(text).OfType<T>().FirstOrDefault(control => isRight?.Invoke(control) ?? true), text);

    /// <summary>
    /// Lets time pass at once, and with it the timers that are due. While another thread sets a timer the clock leaves the due ones
    /// to that thread, so this waits for one of its own, the last of them.
    /// </summary>
    protected void Pass(TimeSpan span)
    {
        using var passed = new ManualResetEventSlim();
        using var last = time.CreateTimer(_ => passed.Set(), null, span, Timeout.InfiniteTimeSpan);
        time.Advance(span);
        Assert.True(passed.Wait(Stage.Patience), "The timers that are due do not run");
        Dispatcher.UIThread.RunJobs();
    }

    /// <summary>Lets time pass, after every call has been answered that the wire does not hold.</summary>
    protected async Task PassAsync(TimeSpan span)
    {
        await stage.SettleAsync();
        Pass(span);
    }

    /// <summary>Waits for something that needs no time to pass: the clock stands.</summary>
    protected async Task UntilAsync(Func<bool> happened, [CallerArgumentExpression(nameof(happened))] string what = "")
    {
        for (var waited = Stopwatch.StartNew(); !happened(); await Task.Delay(5))
            Assert.False(IsHopeless(waited), "This does not come: " + what);
    }

    /// <summary>After a fault the test has failed anyway, and need not wait for the end of its patience.</summary>
    private bool IsHopeless(Stopwatch waited) => waited.Elapsed > Stage.Patience || unexpectedFaults.Any();

    private async Task<T> WaitAsync<T>(Func<T?> look, string what) where T : class
    {
        for (var waited = Stopwatch.StartNew(); ; time.Advance(TimeSpan.FromSeconds(WebServiceBase.isAnyRunning ? 0 : 0.1)))
        {
            if (look() is { } found)
                return found;
            if (IsHopeless(waited))
                Assert.Fail($"\"{what}\" does not come. There is:\n{string.Join('\n', Spoken().Select(one => one.Name))}");
            await Task.Delay(10);
        }
    }

    /// <summary>The toolkit counts clicks by real time, of which a busy computer takes too much between two.</summary>
    private void ClickAgain(Point place, int count)
    {
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        if (window.InputHitTest(place) is not Interactive hit)
            return;
        using var mouse = new Pointer(Pointer.GetNextFreeId(), PointerType.Mouse, true);
        var held = new PointerPointProperties(RawInputModifiers.LeftMouseButton, PointerUpdateKind.LeftButtonPressed);
        hit.RaiseEvent(new PointerPressedEventArgs(hit, mouse, window, place, 0, held, default, count));
        hit.RaiseEvent(new PointerReleasedEventArgs(hit, mouse, window, place, 0, default, default, MouseButton.Left));
    }

    private bool IsInReach(Control control, out Point place)
    {
        control.BringIntoView();
        window.UpdateLayout(); // else the control moves between finding its place and the click
        AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // a click goes by the last picture
        place = control.TranslatePoint(new Rect(control.Bounds.Size).Center, window)!.Value;
        return window.InputHitTest(place) is Visual hit && IsPartOf(control, hit);
    }

    private static bool IsPartOf(Control control, Visual part) => part == control || control.IsVisualAncestorOf(part);

    /// <summary>What bears the text, the shortest first.</summary>
    private IEnumerable<Control> Look(string text)
    {
        var wanted = L.HasKey(text) ? L.Get(text) : text;
        return Spoken().Where(one => one.Name.Contains(wanted)).OrderBy(one => one.Name.Length).Select(one => one.Control);
    }

    /// <summary>What a screen reader reads out.</summary>
    private IEnumerable<(string Name, Control Control)> Spoken() => Below(ControlAutomationPeer.CreatePeerForElement(window.root));

    private static IEnumerable<(string Name, Control Control)> Below(AutomationPeer peer) => peer.GetChildren()
        .SelectMany(child => Below(child).Prepend((child.GetName(), (child as ControlAutomationPeer)?.Owner!)))
        .Where(one => one.Item1 != "" && one.Item2 is { IsEffectivelyVisible: true });
}
