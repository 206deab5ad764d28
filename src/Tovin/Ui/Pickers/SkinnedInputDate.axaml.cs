using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>
/// A date written as the language writes it. In a form the whole box opens the calendar;
/// with <see cref="CanType"/>, as in the calendar itself, the date is typed.
/// </summary>
public partial class SkinnedInputDate : UserControl, ITextLocalizer
{
    private bool _monthFirst;
    private string _separator = "/";

    public SkinnedInputDate()
    {
        InitializeComponent();
        m_datePickerButton.Click += (_, _) => OpenDate();
        m_dateInputField.OnUserChange(_ => OnTyped());
        m_dateInputField.LostFocus += (_, _) => Validate();
        var element = AccessibleElement.Ensure(m_datePickerButton);
        element.labelKey = "FieldLabeledDate_Open";
        element.valueGetter = SpokenDate;
        L.AddTextLocalizerListener(this);
        OnLanguageChanged();
    }

    /// <summary>What is wrong with a date. The texts are named after the members.</summary>
    public enum Error { NotCompleted, YearNotValid, MonthNotValid, DayNotValid, DateTooOld, None }

    public interface IValueChanged
    {
        /// <summary>The user chose a date. All three are 0 when a choice was taken back and there was none before.</summary>
        void OnDateValueChanged(SkinnedInputDate input, int day, int month, int year);
    }

    public interface IErrorDetected
    {
        void OnErrorDetected(SkinnedInputDate input, Error error);
    }

    public interface IOpenDate
    {
        void OnDateButtonClicked(SkinnedInputDate input);
    }

    public InterfaceDelegate<IValueChanged> ValueChangedCallback { get; } = new();

    public InterfaceDelegate<IErrorDetected> ErrorDetectedCallback { get; } = new();

    public InterfaceDelegate<IOpenDate> OpenDateCallback { get; } = new();

    public int Day { get; private set; }

    public int Month { get; private set; }

    public int Year { get; private set; }

    /// <summary>Whether the date is typed here instead of chosen in the calendar.</summary>
    public bool CanType
    {
        get => m_dateInputField.IsVisible;
        set => (m_dateInputField.IsVisible, m_datePickerButton.IsVisible) = (value, !value);
    }

    /// <summary>Shows a date without telling anybody; a day of 0 or less shows none.</summary>
    public void SetValue(int day, int month, int year)
    {
        (Day, Month, Year) = (day, month, year is >= 0 and < 100 ? year + 2000 : year);
        ShowError(Error.None);
        RefreshValue();
    }

    /// <summary>Puts the cursor into the box: typing replaces the date, or goes on with what was begun elsewhere.</summary>
    public void Type(string? begun = null)
    {
        UpdateLayout(); // only what has been laid out can take the focus
        m_dateInputField.Focus();
        m_dateInputField.SelectAll();
        if (begun == null)
            return;
        m_dateInputField.Text = begun;
        m_dateInputField.CaretIndex = begun.Length;
    }

    /// <summary>Called when typing has ended: says what is missing, unless the date is whole.</summary>
    public bool Validate()
    {
        var error = string.IsNullOrWhiteSpace(m_dateInputField.Text) ? Error.None : Read(m_dateInputField.Text, out _, out _, out _);
        if (error != Error.None)
        {
            TriggerErrorDetected(error);
            return false;
        }
        ShowError(error);
        RefreshValue();
        return true;
    }

    /// <summary>Shows what is wrong with the date and tells the listeners.</summary>
    public void TriggerErrorDetected(Error error)
    {
        ShowError(error);
        foreach (var listener in ErrorDetectedCallback)
            listener.OnErrorDetected(this, error);
    }

    public void OnLanguageChanged()
    {
        _monthFirst = L.Get("Global_Date_MonthDayOrder") == "MMdd";
        _separator = L.Get("Global_Date_Separator");
        m_dateInputField.PlaceholderText = L.Get("Global_Date_InputPlaceHolder");
        RefreshValue();
    }

    /// <summary>Takes day, month and year from a typed text. Blanks, points and dashes separate as well, and eight digits need nothing between them.</summary>
    internal Error Read(string text, out int day, out int month, out int year)
    {
        (day, month, year) = (0, 0, 0);
        var parts = text.Split([' ', '.', '-', '/', .. _separator], StringSplitOptions.RemoveEmptyEntries);
        if (parts is [{ Length: 8 } digits])
            parts = [digits[..2], digits[2..4], digits[4..]];
        if (parts is not [var first, var second, { Length: >= 4 } last])
            return Error.NotCompleted;
        if (!int.TryParse(last, out year) || year is < CalendarController.FirstYear or > CalendarController.LastYear)
            return Error.YearNotValid;
        if (!int.TryParse(_monthFirst ? first : second, out month) || month is < 1 or > 12)
            return Error.MonthNotValid;
        if (!int.TryParse(_monthFirst ? second : first, out day) || day < 1 || day > DateTime.DaysInMonth(year, month))
            return Error.DayNotValid;
        return Error.None;
    }

    /// <summary>Reports a date as soon as it is whole. What is merely unfinished is no error yet.</summary>
    private void OnTyped()
    {
        var error = Read(m_dateInputField.Text ?? "", out var day, out var month, out var year);
        ShowError(error == Error.NotCompleted ? Error.None : error);
        if (error != Error.None)
            return;
        (Day, Month, Year) = (day, month, year);
        foreach (var listener in ValueChangedCallback)
            listener.OnDateValueChanged(this, day, month, year);
    }

    private void ShowError(Error error)
    {
        m_errorLabel.IsVisible = error != Error.None;
        m_dateInputField.Classes.Set("wrong", error != Error.None);
        TextLocalisation.SetId(m_errorLabel, error == Error.None ? null : "Global_Date_Error" + error);
    }

    private void OpenDate()
    {
        foreach (var listener in OpenDateCallback)
            listener.OnDateButtonClicked(this);
    }

    private void RefreshValue()
    {
        var (first, second) = _monthFirst ? (Month, Day) : (Day, Month);
        var text = Day > 0 ? $"{first:00}{_separator}{second:00}{_separator}{Year:0000}" : null;
        m_dateInputField.SetValue(text);
        m_datePickerButton.Content = text ?? m_dateInputField.PlaceholderText;
        m_datePickerButton.Classes.Set("empty", text == null);
        AccessibleElement.Ensure(m_datePickerButton).SetNodeProperties();
    }

    private string? SpokenDate() => Read(m_dateInputField.Text ?? "", out var day, out var month, out var year) == Error.None
        ? AccessibilityLabels.SpokenDay(new DateTime(year, month, day))
        : m_dateInputField.Text;
}
