using Avalonia;
using Avalonia.Animation;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Threading;

namespace Tovin.App;

/// <summary>
/// The base of screens that are walked through page by page. Buttons, Enter and a swipe all move the one view, which
/// alone knows the current page.
/// </summary>
public abstract class MenuWithPages : Menu
{
    private Carousel _scroll = null!;
    private Panel _points = null!;
    private Button _previous = null!;
    private Button _next = null!;
    private Button _finish = null!;

    /// <summary>Counted from 0.</summary>
    public int currentPage => _scroll.SelectedIndex;

    public int pageCount => _scroll.ItemCount;

    public override void OnMenuReady()
    {
        base.OnMenuReady();
        FocusPage();
    }

    /// <summary>Takes over the parts of the derived screen. The panel gets a point for each page; the last button is for the last page.</summary>
    protected void InitPages(Carousel scroll, Panel points, Button previous, Button next, Button finish)
    {
        (_scroll, _points, _previous, _next, _finish) = (scroll, points, previous, next, finish);
        foreach (var (index, page) in scroll.Items.Cast<MenuPage>().Index())
        {
            page.InitPage(index + 1, pageCount);
            page.Bind(HeightProperty, scroll.GetObservable(BoundsProperty, bounds => bounds.Height)); // the view itself sets its pages no limit
            points.Children.Add(new Border());
        }
        scroll.PageTransition = MotionSettings.reduceMotion || Tween.isInstant ? null : new PageSlide(TimeSpan.FromSeconds(Tween.SlideSeconds));
        previous.Click += (_, _) => scroll.Previous();
        next.Click += (_, _) => scroll.Next();
        foreach (var button in new[] { previous, next, finish }) // a double click turns one page, and never answers what was not read
            button.AddHandler(PointerPressedEvent, (_, e) => e.Handled = e.ClickCount > 1, RoutingStrategies.Tunnel);
        scroll.AddHandler(KeyDownEvent, OnAnswerKeyDown, RoutingStrategies.Tunnel);
        scroll.SelectionChanged += (_, e) =>
        {
            if (e.Source != scroll)
                return;
            ActivatePage(currentPage);
            Dispatcher.UIThread.Post(FocusPage); // once the view has taken the page
        };
        ActivatePage(0);
    }

    /// <summary>A page has become the current one, whatever brought the user there.</summary>
    protected virtual void ActivatePage(int index)
    {
        _previous.IsVisible = index > 0;
        _next.IsVisible = index < pageCount - 1;
        _finish.IsVisible = !_next.IsVisible;
        foreach (var (place, point) in _points.Children.Index())
        {
            point.Classes.Set("seen", place <= index);
            point.Classes.Set("current", place == index);
        }
    }

    /// <summary>Enter on an answer goes on; a switch is turned with the space bar.</summary>
    private void OnAnswerKeyDown(object? sender, KeyEventArgs e)
    {
        if (e.Key != Key.Enter)
            return;
        e.Handled = true;
        (_next.IsVisible ? _next : _finish).RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
    }

    /// <summary>The keyboard stands on the answer, and a screen reader says the new question.</summary>
    private void FocusPage()
    {
        UpdateLayout();
        ((MenuPage)_scroll.SelectedItem!).TakeFocus();
    }
}
