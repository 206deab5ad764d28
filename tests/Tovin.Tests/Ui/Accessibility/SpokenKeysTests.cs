using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Threading;

namespace Tovin.Tests.Ui;

/// <summary>Keys on their way past a screen reader, and what is said of the caret.</summary>
public sealed class SpokenKeysTests : ProgramTest, IKeyListener
{
    private readonly List<KeyStroke> _offered = [];
    private readonly TextBox _box = new() { Text = "un thé\nvert", AcceptsReturn = true };
    private readonly IDisposable[] _watch;
    private readonly Window _window;
    private Task<bool> _answer = Task.FromResult(false);

    public SpokenKeysTests()
    {
        _watch = new SpokenKeys(this).Watch();
        _window = new Window { Content = _box };
        _window.Show();
        _box.Focus();
        _box.CaretIndex = 3;
    }

    public bool isListening => true;

    public Task<bool> OfferAsync(KeyStroke stroke)
    {
        _offered.Add(stroke);
        return _answer;
    }

    public override ValueTask DisposeAsync()
    {
        Array.ForEach(_watch, handler => handler.Dispose());
        _window.Close();
        return base.DisposeAsync();
    }

    [AvaloniaTheory]
    [InlineData(true, 3)]
    [InlineData(false, 4)]
    public void A_command_of_the_reader_does_not_reach_the_program(bool isCommand, int caret)
    {
        _answer = Task.FromResult(isCommand);
        Press(PhysicalKey.ArrowRight);
        Assert.Equal(caret, _box.CaretIndex);
        Assert.Equal([true, false], _offered.Select(stroke => stroke.isPress));
    }

    [AvaloniaFact]
    public void A_reader_that_hangs_holds_up_one_key_and_loses_none()
    {
        _answer = new TaskCompletionSource<bool>().Task;
        Press(PhysicalKey.ArrowRight);
        Press(PhysicalKey.ArrowRight);
        Assert.Equal((5, 2), (_box.CaretIndex, _offered.Count));
    }

    [AvaloniaFact]
    public void A_letter_of_a_password_stays_secret_when_it_comes_up_elsewhere()
    {
        _box.PasswordChar = '•';
        _window.KeyPressQwerty(PhysicalKey.S, RawInputModifiers.None);
        _window.Content = null;
        _window.KeyReleaseQwerty(PhysicalKey.S, RawInputModifiers.None);
        Assert.Equal([true, true], _offered.Select(stroke => stroke.isSecret));
    }

    [AvaloniaTheory]
    [InlineData(PhysicalKey.ArrowRight, RawInputModifiers.None, "h")]
    [InlineData(PhysicalKey.ArrowLeft, RawInputModifiers.Control, "un")]
    [InlineData(PhysicalKey.ArrowDown, RawInputModifiers.None, "vert")]
    [InlineData(PhysicalKey.End, RawInputModifiers.Shift, "thé")]
    [InlineData(PhysicalKey.Backspace, RawInputModifiers.None, "Accessibility_Space")]
    public void The_caret_says_where_it_is(PhysicalKey key, RawInputModifiers modifiers, string expected)
    {
        L.LoadPackagedTexts();
        var said = new List<string>();
        _window.AddHandler(InputElement.KeyDownEvent, (_, e) => SpokenCaret.Follow(_box, e, said.Add), Avalonia.Interactivity.RoutingStrategies.Tunnel);
        Press(key, modifiers);
        Assert.Equal([LocText.GetOr(expected, expected)], said);
    }

    private void Press(PhysicalKey key, RawInputModifiers modifiers = RawInputModifiers.None)
    {
        _window.KeyPressQwerty(key, modifiers);
        _window.KeyReleaseQwerty(key, modifiers);
        Dispatcher.UIThread.RunJobs();
    }
}
