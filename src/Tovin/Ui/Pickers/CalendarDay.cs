using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>One day of the month grid.</summary>
public class CalendarDay : RadioButton
{
    private readonly TextBlock _number = new();

    public CalendarDay() => Content = _number;

    public DateTime date { get; private set; }

    public void Show(DateTime day, int month, DateTime today, DateTime? chosen)
    {
        date = day;
        _number.Text = day.Day.ToString(AccessibilityLabels.culture);
        Classes.Set("outside", day.Month != month);
        Classes.Set("today", day == today);
        this.SetValue(day == chosen);
        AutomationProperties.SetName(this, AccessibilityLabels.SpokenDay(day));
    }

    /// <summary>On the chosen day Enter is left to the popup, which then confirms.</summary>
    protected override void OnKeyDown(KeyEventArgs e)
    {
        if (e.Key != Key.Enter || IsChecked != true)
            base.OnKeyDown(e);
    }
}
