using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>The calendar of a date field. Every day is told to the field at once; leaving without "Valider" gives the first date back.</summary>
public partial class PopupCalendar : Popup
{
    private SkinnedInputDate.IValueChanged? _datePicker;
    private DateTime? _initialDate;

    public PopupCalendar()
    {
        InitializeComponent();
        _calendarCtrl.OnDateSelect += OnDateSelect;
        _validButton.Click += (_, _) => OnValidClicked();
    }

    /// <param name="dateTime">The date the field holds, none while it is empty.</param>
    public void SetDatePicker(SkinnedInputDate.IValueChanged datePicker, DateTime? dateTime)
    {
        _datePicker = datePicker;
        _initialDate = dateTime;
        _calendarCtrl.SetDateTime(dateTime);
        ShowDate(dateTime);
        TakeFocus();
    }

    protected override IInputElement FirstFocus() => _calendarCtrl.focusedDay;

    protected override void OnBackgroundClicked()
    {
        RestoreInitialDate();
        base.OnBackgroundClicked();
    }

    protected override void OnCloseClicked()
    {
        RestoreInitialDate();
        base.OnCloseClicked();
    }

    private void RestoreInitialDate() => Tell(_initialDate?.Day ?? 0, _initialDate?.Month ?? 0, _initialDate?.Year ?? 0);

    private void OnDateSelect(DateTime date)
    {
        ShowDate(date);
        Tell(date.Day, date.Month, date.Year);
    }

    private void Tell(int day, int month, int year) => _datePicker?.OnDateValueChanged(_calendarCtrl._typedDate, day, month, year);

    /// <summary>Without a date there is nothing to confirm.</summary>
    private void ShowDate(DateTime? date)
    {
        _validButton.IsEnabled = date != null;
        if (date != null)
            SetTitle(UITextStyleManager.isLarge ? AccessibilityLabels.MediumDate(date.Value) : AccessibilityLabels.LongDate(date.Value));
    }

    private void OnValidClicked()
    {
        if (_calendarCtrl.Validate())
            ClosePopup();
    }
}
