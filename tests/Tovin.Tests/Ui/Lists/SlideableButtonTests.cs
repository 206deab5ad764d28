using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Layout;
using Avalonia.Media;
using Avalonia.Threading;

namespace Tovin.Tests;

public sealed class SlideableButtonTests : ProgramTest
{
    private readonly List<string> _heard = [];

    /// <summary>The surface fills the window, with a button in its upper half.</summary>
    [AvaloniaTheory]
    [InlineData("a tap", "down up", "click")]
    [InlineData("a trembling tap", "down shake up", "click")]
    [InlineData("held, then let go", "down wait up", "long end:True")]
    [InlineData("held, carried, let go", "down wait right up", "long move end:True")]
    [InlineData("held, carried, taken back", "down wait right Escape right up", "long move end:False")]
    [InlineData("a swipe that is taken", "down right right wait up", "scroll scroll scrolled")]
    [InlineData("a swipe that is left to others", "down below wait up", "")]
    [InlineData("the button's tap", "button up", "button")]
    [InlineData("the button held", "button wait up", "long end:True")]
    [InlineData("the right button", "other", "long")]
    [InlineData("the menu key", "button up Apps", "button long")]
    public void A_press_is_told_apart(string what, string gesture, string expected)
    {
        var window = OpenSurface();
        var at = new Point(50, 80);
        foreach (var step in gesture.Split(' '))
        {
            switch (step)
            {
                case "down" or "button":
                    at = step == "button" ? new Point(50, 20) : at;
                    window.MouseDown(at, MouseButton.Left);
                    break;
                case "up":
                    window.MouseUp(at, MouseButton.Left);
                    break;
                case "wait":
                    time.Advance(TimeSpan.FromSeconds(0.6));
                    Dispatcher.UIThread.RunJobs();
                    break;
                case "other":
                    window.MouseDown(at, MouseButton.Right);
                    window.MouseUp(at, MouseButton.Right);
                    break;
                case "Apps":
                    window.KeyRelease(Key.Apps, RawInputModifiers.None, PhysicalKey.ContextMenu, null);
                    break;
                case "Escape":
                    window.KeyPress(Key.Escape, RawInputModifiers.None, PhysicalKey.Escape, null);
                    break;
                default:
                    at += step switch { "shake" => new Point(2, 2), "right" => new Point(20, 1), _ => new Point(1, 12) };
                    window.MouseMove(at);
                    break;
            }
        }
        window.Close();
        Assert.True(expected == string.Join(" ", _heard), $"{what}: {string.Join(" ", _heard)}");
    }

    private Window OpenSurface()
    {
        var button = new Button { Height = 50, VerticalAlignment = VerticalAlignment.Top, HorizontalAlignment = HorizontalAlignment.Stretch };
        button.Click += (_, _) => _heard.Add("button");
        var surface = new Panel { Background = Brushes.White, Children = { button } };
        var slideable = new SlideableButton(surface) { takesScroll = (_, direction) => direction == Orientation.Horizontal };
        slideable.onClick += _ => _heard.Add("click");
        slideable.onLongClick += () => _heard.Add("long");
        slideable.onMove += _ => _heard.Add("move");
        slideable.onMoveEnd += isLetGo => _heard.Add("end:" + isLetGo);
        slideable.onScroll += _ => _heard.Add("scroll");
        slideable.onScrollEnd += () => _heard.Add("scrolled");
        var window = new Window { Width = 100, Height = 100, Content = surface };
        window.Show();
        return window;
    }
}
