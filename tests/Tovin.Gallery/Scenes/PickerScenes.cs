/*
 * Sets up the calendar, timer and colour popups, and a column of date inputs, each in one fixed
 * state. The array holds delegates, which get a popup to fill once their scene is shown. Time and
 * Color build such scenes from a few values, and Field is the do-nothing listener handed to the
 * calendar popup.
 */
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Gallery;

/// <summary>Date, time and colour pickers.</summary>
static class PickerScenes
{
    private static readonly DateTime Day = new(2025, 10, 18);

    public static readonly Scene[] All =
    [
        Scene.Popup<PopupCalendar>("Pickers/PopupCalendar", popup => popup.SetDatePicker(new Field(), Day)),
        Scene.Popup<PopupCalendar>("Pickers/PopupCalendar empty", popup => popup.SetDatePicker(new Field(), null)),
        Scene.Popup<PopupCalendar>("Pickers/PopupCalendar far date", popup =>
        {
            popup.SetDatePicker(new Field(), Day);
            popup._calendarCtrl.ShowMonthAndYearPicker(true);
        }),
        Scene.Popup<PopupCalendar>("Pickers/PopupCalendar wrong date", popup =>
        {
            popup.SetDatePicker(new Field(), Day);
            popup._calendarCtrl.ShowMonthAndYearPicker(true);
            // February has no 30th, so this text has the shape of a date without being one.
            popup._calendarCtrl._typedDate.Type("30/02/2026");
        }),
        Time("Pickers/PopupRollingTimer", 15.5f * 3600, showSeconds: false, showHours: true),
        Time("Pickers/PopupRollingTimer all wheels", 86399, showSeconds: true, showHours: true),
        Time("Pickers/PopupRollingTimer duration", 25 * 60, showSeconds: true, showHours: false),
        Color("Pickers/PopupColorPicker", Colors.SteelBlue, "#B9DFC0", "#F6CFA8", "#ACD2EC"),
        Color("Pickers/PopupColorPicker known", Avalonia.Media.Color.Parse("#B9DFC0"), "#B9DFC0", "#F6CFA8", "#ACD2EC", "#E53935", "#2E6BB0"),
        Color("Pickers/PopupColorPicker empty", Colors.White),
        Scene.Of("Pickers/SkinnedInputDate", () =>
        {
            var (empty, full, wrong) = (new SkinnedInputDate(), new SkinnedInputDate(), new SkinnedInputDate { CanType = true });
            full.SetValue(5, 3, 26);
            // Read day first, this text asks for month 13. The input gets its value by typing,
            // hence CanType on it alone.
            wrong.Type("5/13/2026");
            return new StackPanel { Spacing = 16, Children = { empty, full, wrong } };
        }),
    ];

    /// <summary>
    /// The time is in seconds: 15.5 × 3600 = 55800 is 15:30, and 86399 is 23:59:59, the last second
    /// of a day.
    /// </summary>
    private static Scene Time(string name, float time, bool showSeconds, bool showHours) => Scene.Popup<PopupRollingTimer>(name, popup =>
    {
        popup.InitTimer(time);
        popup.ShowSeconds(showSeconds);
        popup.ShowHours(showHours);
    });

    private static Scene Color(string name, Color color, params string[] last) => Scene.Popup<PopupColorPicker>(name, popup =>
    {
        // Replaces the stored colours before InitColor runs. With no codes it writes an empty
        // list, so that colours stored by an earlier scene are gone.
        PlayerPrefs.SetString("color_picker_colors", JSON.Serialize(last.Select(code =>
            (new PopupColorPicker.ColorData(Avalonia.Media.Color.Parse(code)) { s = 0.2f, l = 1, x = 0.3f, y = 0.6f }).GetDataAsDic())));
        popup.InitColor(color);
    });

    private sealed class Field : SkinnedInputDate.IValueChanged
    {
        public void OnDateValueChanged(SkinnedInputDate input, int day, int month, int year)
        {
        }
    }
}
