using Avalonia;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Shows every key to the screen reader before the program gets it, which the toolkit does not do on Linux. Without it typing
/// is silent, and the reader's own commands press the program's buttons.
/// </summary>
public sealed class SpokenKeys(IKeyListener reader)
{
    private const int PatienceInMilliseconds = 500;

    /// <summary>The keys that are down and that the reader knows of.</summary>
    private readonly Dictionary<PhysicalKey, (bool isTaken, bool isSecret)> _down = [];
    private Task<bool> _answer = Task.FromResult(false);

    /// <summary>Class handlers come before all others. The result ends the watch.</summary>
    public IDisposable[] Watch() =>
    [
        InputElement.KeyDownEvent.AddClassHandler<Window>(OnKeyDown, RoutingStrategies.Tunnel),
        InputElement.KeyUpEvent.AddClassHandler<Window>(OnKeyUp, RoutingStrategies.Tunnel),
        WindowBase.IsActiveProperty.Changed.AddClassHandler<Window>((window, _) => OnActiveChanged(window)),
    ];

    private static KeyStroke StrokeOf(KeyEventArgs e, bool isPress, bool isSecret) => new(e.PhysicalKey, e.KeyModifiers, isPress, e.KeySymbol, isSecret);

    /// <summary>What is typed on the eye of a password field goes into the field too.</summary>
    private static bool IsSecret(KeyEventArgs e) => (e.Source as Visual).FindAncestorOfType<TextBox>(includeSelf: true) is { PasswordChar: not '\0' };

    private void OnActiveChanged(Window window)
    {
        if (ControlAutomationPeer.FromElement(window) is not SpokenWindow spoken)
            return;
        if (window.IsActive)
            Dispatcher.UIThread.Post(() => spoken.ComeBack(reader.isListening), DispatcherPriority.Background);
        else
            spoken.GoAway();
    }

    private void OnKeyDown(Window window, KeyEventArgs e)
    {
        Shell.current?.accessibility.isReaderListening = reader.isListening;
        if (!reader.isListening || !_answer.IsCompleted) // a reader that hangs must not hold up every key
            return;
        _answer = reader.OfferAsync(StrokeOf(e, true, IsSecret(e)));
        e.Handled = WaitForAnswer();
        _down[e.PhysicalKey] = (e.Handled, IsSecret(e));
        if (!e.Handled && !IsSecret(e) && e.Source is TextBox box && ControlAutomationPeer.FromElement(window) is SpokenWindow spoken)
            SpokenCaret.Follow(box, e, spoken.Say);
    }

    /// <summary>A key of a password may come up when the focus has already gone on.</summary>
    private void OnKeyUp(Window window, KeyEventArgs e)
    {
        if (!_down.Remove(e.PhysicalKey, out var press))
            return;
        _ = reader.OfferAsync(StrokeOf(e, false, press.isSecret));
        e.Handled = press.isTaken;
    }

    /// <summary>The reader asks the program about the focus before it answers. Further keys wait, as their priority is lower.</summary>
    private bool WaitForAnswer()
    {
        for (var waited = 0; waited < PatienceInMilliseconds && !_answer.Wait(1); waited++)
            Dispatcher.UIThread.RunJobs(DispatcherPriority.Default);
        return _answer is { IsCompleted: true, Result: true };
    }
}
