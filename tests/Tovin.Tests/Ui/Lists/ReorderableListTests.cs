/*
 * Drives a reorderable list with pointer, keyboard and direct calls, and checks order, saving,
 * focus, row building and double clicks. The constructor shows five rows, a to e, and wires the
 * list to a model: onReordered changes _order, and onCommit appends that order to _saved. Tests
 * that move rows compare these two fields with what they expect. Time is simulated, so long
 * presses and delayed announcements happen only when Wait advances the clock, and positions are
 * valid only after a layout pass.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Media;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.App;

namespace Tovin.Tests;

public sealed class ReorderableListTests : ProgramTest
{
    private const int RowHeight = 60;

    private readonly ReorderableList _list;
    private readonly List<string> _order = ["a", "b", "c", "d", "e"];
    /// <summary>
    /// Collects one entry per commit, so a double save would show up as "bacde bacde ".
    /// </summary>
    private string _saved = "";

    public ReorderableListTests()
    {
        Open();
        // Without a gap, rows lie exactly RowHeight apart, which the drag distances below count
        // on.
        _list = new ReorderableList { Gap = 0 };
        _list.SetRows(_order, MakeRow);
        // The target index counts after the removal: moving b from 1 to 3 leaves "acde", and
        // inserting at 3 gives "acdbe".
        _list.onReordered += (from, to) =>
        {
            var row = _order[from];
            _order.RemoveAt(from);
            _order.Insert(to, row);
        };
        _list.onCommit += () => _saved += string.Concat(_order) + " ";
        stage.ShowAlone(new Page { Content = _list });
        window.UpdateLayout();
    }

    [AvaloniaTheory]
    [InlineData("long press and drag", "acdbe")]
    [InlineData("dragged beyond the end", "acdeb")]
    [InlineData("handle", "acdbe")]
    [InlineData("taken back", "abcde")]
    [InlineData("finished while dragging", "acdbe")]
    [InlineData("Alt and arrow", "acbde")]
    [InlineData("arrow on the handle", "acbde")]
    public void A_row_is_moved_and_heard(string way, string expected)
    {
        var row = Place(1);
        switch (way)
        {
            case "Alt and arrow":
                Part<CheckBox>(1).Focus();
                // Moves b one place down, from index 1 to 2. Focus must travel with the row, hence
                // the check on row 2 afterwards.
                Press(Key.Down, RawInputModifiers.Alt);
                Assert.True(Part<CheckBox>(2).IsFocused);
                break;
            case "arrow on the handle":
                _list.EnterReorderMode();
                window.UpdateLayout();
                Part<ReorderableRowHandle>(1).Focus();
                Press(Key.Down);
                Assert.True(Part<ReorderableRowHandle>(2).IsFocused);
                break;
            default:
                if (way == "handle")
                {
                    _list.EnterReorderMode();
                    window.UpdateLayout();
                    // Grabs the handle instead of the row's middle. A drag from here starts
                    // without the long press that the other ways need.
                    row = Part<ReorderableRowHandle>(1).TranslatePoint(new Point(20, RowHeight / 2), window)!.Value;
                }
                window.MouseDown(row, MouseButton.Left);
                if (way != "handle")
                    Wait(0.6);
                // Two rows and 5 more is 125, which takes b from index 1 to 3; nine rows is 540,
                // past the end, and must stop at index 4. The factor zoom turns list units into
                // window units.
                var distance = new Point(0, way == "dragged beyond the end" ? 9 * RowHeight : 2 * RowHeight + 5) * zoom;
                window.MouseMove(row + distance / 2);
                window.MouseMove(row + distance);
                // Escape comes while the button is still down, so the row must go back to its
                // place and the later release must change nothing.
                if (way == "taken back")
                    Press(Key.Escape);
                // Ends the drag from outside before the release. The row keeps the place it has
                // reached, and the mouse up must not move it again.
                if (way == "finished while dragging")
                    ReorderableList.CommitActive();
                window.MouseUp(row + distance, MouseButton.Left);
                break;
        }
        Assert.Equal(expected, string.Concat(_order));
        // Compares the rows on screen with the model, since either could be right while the other
        // is not.
        Assert.Equal(expected, string.Concat(_list.Children.Select(child => ((DockPanel)((ListRow)child).Child!).Children.OfType<TextBlock>().Single().Text)));
        // The announcement comes with a delay. It counts from one: in "acdbe" b has index 3, so
        // the text ends in "position 4 sur 5".
        Wait(0.6);
        if (way != "taken back")
            Assert.EndsWith($"position {expected.IndexOf('b') + 1} sur 5", window.root.announcer.Text);
    }

    [AvaloniaTheory]
    [InlineData("Done")]
    [InlineData("Escape")]
    [InlineData("long press")]
    [InlineData("another screen")]
    [InlineData("a popup")]
    [InlineData("another list")]
    [InlineData("another tab")]
    [InlineData("closing the window")]
    [InlineData("no longer allowed")]
    public void The_new_order_is_saved_whatever_way_the_user_leaves(string way)
    {
        var row = _list.Children[0];
        // The second argument is an offset, not an index: a goes from 0 to 2, giving "bcade", then
        // back by one, giving "bacde".
        _list.MoveRow(row, 2);
        _list.MoveRow(row, -1);
        // Moves alone save nothing; the commit waits until the user leaves the mode.
        Assert.Equal("", _saved);
        switch (way)
        {
            case "Done":
                // Single also requires that exactly one such button is visible.
                window.GetVisualDescendants().OfType<ReorderDoneButton>().Single(done => done.IsEffectivelyVisible).RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
                break;
            case "Escape":
                Press(Key.Escape);
                break;
            case "long press":
                window.MouseDown(Place(1), MouseButton.Left);
                Wait(0.6);
                // Three units is far less than a row, so this long press ends the mode without
                // changing the order.
                window.MouseMove(Place(1) + new Point(0, 3));
                window.MouseUp(Place(1), MouseButton.Left);
                Assert.Null(ReorderableList.Active);
                break;
            case "another screen":
                app.menuManager.Open(MenuId.MenuLogin);
                break;
            case "a popup":
                app.popupManager.OpenPopup<PopupLangs>();
                break;
            case "another tab":
                // Taking the list out of the visual tree has to commit too, as happens when a
                // tab's content is replaced.
                _list.FindAncestorOfType<Page>()!.Content = null;
                break;
            case "closing the window":
                TovinApp.ShutDown(Gallery.Stage.Patience);
                break;
            case "another list":
                // Entering the mode on a second list must commit the first one.
                new ReorderableList().EnterReorderMode();
                break;
            default:
                _list.SetEnabled(false);
                break;
        }
        Assert.Equal("bacde ", _saved);
        // A further commit with nothing pending must not save again.
        ReorderableList.CommitActive();
        Assert.Equal("bacde ", _saved);
    }

    [AvaloniaFact]
    public void Of_a_thousand_rows_only_those_near_the_window_are_built_and_reading_is_not_disturbed()
    {
        var built = 0;
        _list.SetRows(Enumerable.Range(0, 1000), number =>
        {
            built++;
            // Uneven heights, 60 for multiples of three and 120 otherwise, keep the list from
            // getting positions right by assuming one height. They average 100, so offset 30000
            // lies near row 300.
            return new Border { Height = number % 3 == 0 ? RowHeight : 2 * RowHeight, Child = new TextBlock { Text = $"{number}" } };
        });
        window.UpdateLayout();
        Assert.InRange(built, 5, 40);

        var page = _list.FindAncestorOfType<ScrollViewer>()!;
        page.Offset = new Vector(0, 30000);
        window.UpdateLayout();
        // The count runs on from the first layout, so the limit of 80 covers both places and would
        // be broken if the jump built the rows in between.
        Assert.InRange(built, 15, 80);

        // Picks a row that starts more than 100 below the top edge, as the one being read.
        var read = _list.Children.First(row => row.TranslatePoint(default, page) is { Y: > 100 });
        var top = read.TranslatePoint(default, page)!.Value.Y;
        for (var i = 1; i <= 20; i++)
        {
            page.Offset -= new Vector(0, 20);
            window.UpdateLayout();
            // Each step up by 20 must push the row down by just 20, although rows of other heights
            // are being built above it; a jump would mean that the scroll position was corrected
            // wrongly.
            Assert.Equal(top + 20 * i, read.TranslatePoint(default, page)!.Value.Y, 0.5);
        }
    }

    [AvaloniaFact]
    public void The_keyboard_stays_where_it_is_when_the_rows_are_new_or_the_mode_ends()
    {
        Part<CheckBox>(2).Focus();
        // Builds new controls, so focus has to be carried over to the new checkbox of the same
        // row.
        _list.SetRows(_order, MakeRow);
        Assert.True(Part<CheckBox>(2).IsFocused);

        _list.EnterReorderMode();
        window.UpdateLayout();
        Part<ReorderableRowHandle>(2).Focus();
        Press(Key.Escape);
        // The focused handle belonged to the mode that Escape ended, so the next Tab shows where
        // the keyboard went: on to the first row's checkbox.
        Press(Key.Tab);
        Assert.True(Part<CheckBox>(0).IsFocused);
    }

    [AvaloniaFact]
    public void The_tab_key_reaches_every_row_also_of_a_list_far_below()
    {
        var (reached, list) = (new List<int>(), new RowList());
        list.SetRows(Enumerable.Range(0, 40), number =>
        {
            var box = new CheckBox();
            box.GotFocus += (_, _) => reached.Add(number);
            return box;
        });
        // The margin of 3000 pushes the list far below the button, so Tab has to bring rows into
        // view as it goes.
        var above = new Button { Margin = new Thickness(0, 0, 0, 3000) };
        stage.ShowAlone(new Page { Content = new StackPanel { Children = { above, list } } });
        window.UpdateLayout();
        above.Focus();
        for (var row = 0; row < list.count; row++)
            Press(Key.Tab);
        // Comparing whole sequences catches a row that is skipped, visited twice or reached out of
        // order.
        Assert.Equal(Enumerable.Range(0, 40), reached);
    }

    [AvaloniaTheory]
    [InlineData(true, "a")]
    [InlineData(false, "aa")]
    public async Task A_double_click_does_not_press_the_row_that_takes_the_place_of_the_first(bool rowGoes, string expected)
    {
        var pressed = "";
        _list.SetRows(_order, MakeButton);
        // If the first click removes row a, row b slides under the pointer, and the second click
        // must not press it. If a stays, both clicks count, giving "aa".
        await PressAsync("Row a", times: 2);
        Assert.Equal(expected, pressed);

        Button MakeButton(string text)
        {
            var button = new Button { Content = $"Row {text}" };
            button.Click += (_, _) =>
            {
                pressed += text;
                // _order itself is left unchanged, so the rebuilt list starts at b.
                if (rowGoes)
                    _list.SetRows(_order.Skip(1), MakeButton);
            };
            return button;
        }
    }

    [AvaloniaFact]
    public async Task A_double_click_is_no_tap_on_the_surface_behind_a_button_that_has_gone()
    {
        var (button, taps) = (new Button { Content = "Save" }, 0);
        // A panel without a background is not hit by the pointer in Avalonia, so the test would
        // pass for the wrong reason without this brush.
        var surface = new Panel { Background = Brushes.White };
        new SlideableButton(surface).onClick += _ => taps++;
        button.Click += (_, _) => button.IsVisible = false;
        // The button comes last and so lies on top; once hidden, it leaves the surface under the
        // pointer for the second click.
        stage.ShowAlone(new Panel { Children = { surface, button } });
        await PressAsync("Save", times: 2);
        Assert.Equal((false, 0), (button.IsVisible, taps));
    }

    [AvaloniaFact]
    public void In_two_columns_a_row_takes_the_place_of_the_one_that_it_covers()
    {
        // A low threshold, so that the list gets two columns at the window's width.
        _list.TwoColumnsFrom = 100;
        _list.InvalidateMeasure();
        window.UpdateLayout();
        Point NearLeftEdge(int row) => _list.Children[row].TranslatePoint(new Point(60, RowHeight / 2), window)!.Value;
        // Both points have the same offset within their rows, so the dragged row ends up right
        // over the other. Moving a from 0 to 1 gives "bacde".
        var (from, to) = (NearLeftEdge(0), NearLeftEdge(1));
        window.MouseDown(from, MouseButton.Left);
        Wait(0.6);
        window.MouseMove(to);
        window.MouseUp(to, MouseButton.Left);
        Assert.Equal("bacde", string.Concat(_order));
    }

    /// <summary>
    /// One checkbox, one handle and one text per row: Part finds the first two by type, and the
    /// order check expects a single text block.
    /// </summary>
    private static DockPanel MakeRow(string text) => new()
    {
        Height = RowHeight,
        Children = { new CheckBox { Classes = { "alone" } }, new ReorderableRowHandle(), new TextBlock { Text = text } },
    };

    /// <summary>
    /// Gives a point in window units, ready for mouse input. The index counts the rows that are
    /// built, and the list must be attached to the window or Value throws.
    /// </summary>
    private Point Place(int row) => _list.Children[row].TranslatePoint(new Point(200, RowHeight / 2), window)!.Value;

    private T Part<T>(int row) where T : Control => _list.Children[row].FindDescendantOfType<T>()!;

    private void Press(Key key, RawInputModifiers modifiers = RawInputModifiers.None) =>
        window.KeyPress(key, modifiers, PhysicalKey.None, null);

    private void Wait(double seconds)
    {
        // Advancing the clock makes timers due; running the dispatcher's jobs then carries out the
        // work they queued, before the test goes on.
        time.Advance(TimeSpan.FromSeconds(seconds));
        Dispatcher.UIThread.RunJobs();
    }
}
