using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Media;
using Tovin.Calendar;

namespace Tovin.Tests.Ui;

/// <summary>The pickers, used by keyboard and pointer in the real window.</summary>
public sealed class PickerTests : ProgramTest, SkinnedInputDate.IValueChanged
{
    /// <summary>A finger that rests this long before it leaves gives the wheel no swing.</summary>
    private static readonly TimeSpan Hold = TimeSpan.FromSeconds(0.15);

    private readonly List<string> _told = [];

    public PickerTests() : base(new DateTime(2026, 3, 5, 13, 0, 0)) => Open();

    void SkinnedInputDate.IValueChanged.OnDateValueChanged(SkinnedInputDate input, int day, int month, int year) => _told.Add($"{day}/{month}/{year}");

    [AvaloniaTheory]
    [InlineData("05/03/2026", "None 5/3/2026", "None 3/5/2026")]
    [InlineData("5.3.2026", "None 5/3/2026", "None 3/5/2026")]
    [InlineData("05032026", "None 5/3/2026", "None 3/5/2026")]
    [InlineData("29/02/2024", "None 29/2/2024", "MonthNotValid")]
    [InlineData("29/02/2025", "DayNotValid", "MonthNotValid")]
    [InlineData("5/3/26", "NotCompleted", "NotCompleted")]
    [InlineData("5/3", "NotCompleted", "NotCompleted")]
    [InlineData("5/3/20266", "YearNotValid", "YearNotValid")]
    [InlineData("5/mars/2026", "MonthNotValid", "DayNotValid")]
    public void A_typed_date_is_read_in_the_order_of_the_language(string text, string inFrench, string inEnglish)
    {
        var input = new SkinnedInputDate();
        L.SetLanguage(SystemLanguage.French);
        Assert.Equal(inFrench, Read());
        L.SetLanguage(SystemLanguage.English);
        Assert.Equal(inEnglish, Read());

        string Read()
        {
            var error = input.Read(text, out var day, out var month, out var year);
            return error == SkinnedInputDate.Error.None ? $"{error} {day}/{month}/{year}" : error.ToString();
        }
    }

    [AvaloniaTheory]
    [InlineData("31/1/2024", "PageDown", "29/2/2024")]
    [InlineData("1/3/2025", "Left", "28/2/2025")]
    [InlineData("29/12/2025", "Down", "5/1/2026")]
    [InlineData("1/3/2026", "Home", "23/2/2026")]
    [InlineData("31/12/2199", "Right", "")]
    [InlineData("", "Enter", "5/3/2026")]
    public void Every_day_chosen_by_key_is_told_and_Escape_gives_the_first_one_back(string opening, string key, string told)
    {
        var popup = OpenCalendar(opening);
        Press(Enum.Parse<Key>(key));
        Assert.Equal(told, string.Join(" ", _told));
        Assert.True(popup.isOpen);

        Press(Key.Escape);
        Assert.Equal(opening == "" ? "0/0/0" : opening, _told[^1]);
        Assert.False(popup.isOpen);
    }

    [AvaloniaFact]
    public void A_far_date_is_typed_at_once_and_a_wrong_one_is_explained_before_anything_closes()
    {
        var popup = OpenCalendar("5/3/2026");
        foreach (var digit in "31021998")
            window.KeyTextInput(digit.ToString());
        Press(Key.Enter);
        Assert.True(popup.isOpen);
        Assert.Equal(L.Get("Global_Date_ErrorDayNotValid"), popup._calendarCtrl._typedDate.m_errorLabel.Content);
        Assert.Empty(_told);

        popup._calendarCtrl._typedDate.Type();
        window.KeyTextInput("28/2/1998");
        Press(Key.Enter);
        Assert.False(popup.isOpen);
        Assert.Equal(["28/2/1998"], _told);
    }

    [AvaloniaFact]
    public void The_31st_stays_wanted_while_the_wheel_passes_short_months()
    {
        var calendar = OpenCalendar("31/1/2026")._calendarCtrl;
        calendar.ShowMonthAndYearPicker(true);
        calendar._months.Focus();
        Press(Key.Up);
        Press(Key.Up);
        Assert.Equal(["28/2/2026", "31/3/2026"], _told);
    }

    [AvaloniaTheory]
    [InlineData("drag up two rows", "34500 38100")]
    [InlineData("flick up", "34500 38100 81300")]
    [InlineData("tap the row below", "34500")]
    [InlineData("wheel", "34500")]
    [InlineData("Up", "34500")]
    [InlineData("Down", "27300")]
    [InlineData("End", "81300")] // beyond the last time: the wheels go back to it
    [InlineData("type 12", "5700 45300")]
    public void A_time_wheel_is_moved_in_every_way_and_tells_each_time_within_the_range(string way, string told)
    {
        var popup = Open<PopupRollingTimer>();
        popup.InitTimer(8 * 3600 + 35 * 60);
        popup.SetRange(0, 22 * 3600 + 35 * 60);
        popup.SetOnTimerChanged(time => _told.Add($"{time:0}"));
        var center = popup._hours.TranslatePoint(new Rect(popup._hours.Bounds.Size).Center, window)!.Value;
        switch (way)
        {
            case "drag up two rows":
                Drag(popup._hours, center, 96, Hold);
                break;
            case "flick up":
                Drag(popup._hours, center, 96, TimeSpan.Zero);
                break;
            case "tap the row below":
                Drag(popup._hours, center + new Point(0, 48 * zoom), 0, TimeSpan.Zero);
                break;
            case "wheel":
                window.MouseWheel(center, new Vector(0, -1));
                break;
            case "type 12":
                window.KeyTextInput("1");
                window.KeyTextInput("2");
                break;
            default:
                Press(Enum.Parse<Key>(way));
                break;
        }
        Assert.Equal(told, string.Join(" ", _told));
        Press(Key.Escape);
        Assert.Equal("30900", _told[^1]);
    }

    [AvaloniaFact]
    public void The_sliders_go_on_from_the_colour_in_use_wherever_it_came_from()
    {
        app.userManager.tags.Refresh([new(new() { ["id"] = "1", ["label"] = "Sport", ["color"] = "#B06A5C" })], null);
        var popup = Open<PopupColorPicker>();
        popup.InitColor(Color.Parse("#6FA287"));
        Check("#6FA287");
        Press((Button)popup._tagColorButtonRoot.Children[0]);
        Check("#B06A5C");
        popup._colorLabel.Focus();
        popup._colorLabel.Text = "5c7ab0";
        Check("#5C7AB0");

        void Check(string expected)
        {
            popup._colorSaturation.Value += 0.01;
            var (color, now) = (Color.Parse(expected), popup._colorSampler.selectedColor);
            Assert.InRange(Math.Abs(color.R - now.R) + Math.Abs(color.G - now.G) + Math.Abs(color.B - now.B), 0, 3);
        }
    }

    [AvaloniaFact]
    public void The_last_five_colours_are_kept_and_a_wrong_code_or_a_light_colour_is_not_taken()
    {
        string[] codes = ["#111111", "#222222", "#333333", "#444444", "#555555", "#666666", "#444444"];
        foreach (var code in codes)
        {
            var popup = Open<PopupColorPicker>();
            popup.onColorChanged += color => _told.Add(UtilsColor.ToHTML(color));
            popup.InitColor(Colors.White);
            popup._colorLabel.Focus();
            foreach (var wrong in new[] { "#12345", "#FFFFF0" })
            {
                popup._colorLabel.Text = wrong;
                Press(Key.Enter);
                Assert.True(popup.isOpen);
            }
            popup._colorLabel.Text = code;
            Press(Key.Enter);
            Assert.False(popup.isOpen);
        }
        Assert.Equal(codes, _told);

        var last = Open<PopupColorPicker>();
        last.InitColor(Color.Parse("#555555"));
        var offered = last._colorButtons.Children.Cast<ColorPickerColorButton>().Select(button => ((ISolidColorBrush)button._image.Fill!).Color);
        Assert.Equal(["#444444", "#666666", "#555555", "#333333", "#222222"], offered.Select(color => UtilsColor.ToHTML(color)));
    }

    private PopupCalendar OpenCalendar(string date)
    {
        var popup = Open<PopupCalendar>();
        popup.SetDatePicker(this, date == "" ? null : DateTime.ParseExact(date, "d/M/yyyy", null));
        return popup;
    }

    private T Open<T>() where T : Popup, new() => app.popupManager.OpenPopup<T>();

    /// <summary>The events bear times of their own, so that the swing does not depend on how fast this computer is.</summary>
    private void Drag(Control wheel, Point from, double up, TimeSpan hold)
    {
        using var mouse = new Pointer(Pointer.GetNextFreeId(), PointerType.Mouse, true);
        var held = new PointerPointProperties(RawInputModifiers.LeftMouseButton, PointerUpdateKind.LeftButtonPressed);
        var to = from - new Point(0, up * zoom);
        wheel.RaiseEvent(new PointerPressedEventArgs(wheel, mouse, window, from, 1000, held, default));
        wheel.RaiseEvent(new PointerEventArgs(InputElement.PointerMovedEvent, wheel, mouse, window, (from + to) / 2, 1005, held, default));
        wheel.RaiseEvent(new PointerEventArgs(InputElement.PointerMovedEvent, wheel, mouse, window, to, 1010, held, default));
        wheel.RaiseEvent(new PointerReleasedEventArgs(wheel, mouse, window, to, 1010 + (ulong)hold.TotalMilliseconds, default, default, MouseButton.Left));
    }

    private static void Press(Button button) => button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));

    private void Press(Key key) => window.KeyPress(key, RawInputModifiers.None, PhysicalKey.None, null);
}
