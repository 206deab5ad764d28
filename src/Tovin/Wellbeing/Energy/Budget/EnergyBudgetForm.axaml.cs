using Avalonia.Controls;
using Avalonia.Input;
using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>The six values of the budget. The energy of a day sets how far the sliders go.</summary>
public partial class EnergyBudgetForm : UserControl
{
    private const int LeastPerDay = 10;
    private const int LeastPerEvent = 3;
    private const int MostPauses = 10;

    /// <summary>Far beyond any use; a week of it is still counted exactly.</summary>
    private const int MostPerDay = 1_000_000;

    private int _maxPerDay = LeastPerDay;

    public EnergyBudgetForm()
    {
        InitializeComponent();
        GuideAnchors.RegisterAs(this, nameof(MenuWidgetMyEnergy), "Limits", _maxPerDayInput, _alertThresholdPerDaySlider);
        input.OnUserChange(_ => onEdited?.Invoke());
        input.LostFocus += (_, _) => Commit();
        input.KeyDown += (_, e) =>
        {
            if (e.Key == Key.Enter)
                Commit();
        };
        foreach (var field in new[] { _maxPerEventSlider, _alertThresholdPerDaySlider, _alertThresholdPerWeekSlider, _pauseRemindersSlider })
            ((Slider)field.Content!).OnUserChange(_ => onEdited?.Invoke()); // at once: the field's own listeners hear of it only after a pause
        _displayToggle.OnUserChange(_ => onEdited?.Invoke());
    }

    /// <summary>The user has moved, switched or typed something.</summary>
    public event Action? onEdited;

    /// <summary>Another energy of a day was typed to its end.</summary>
    public event Action? onMaxPerDayChanged;

    /// <summary>Something stands in the text box that <see cref="Commit"/> has not taken yet.</summary>
    public bool isTyping => input.Text != $"{_maxPerDay}";

    public UserEnergySettings values => new()
    {
        maxPerDay = _maxPerDay,
        maxPerEvent = (int)Math.Round(_maxPerEventSlider.Value),
        thresholdPerDay = (int)Math.Round(_alertThresholdPerDaySlider.Value),
        thresholdPerWeek = (int)Math.Round(_alertThresholdPerWeekSlider.Value),
        pauseRemindersPerDay = (int)Math.Round(_pauseRemindersSlider.Value),
        displayInAgenda = _displayToggle.IsChecked == true,
    };

    private TextBox input => _maxPerDayInput.inputField;

    /// <summary>A value that its slider does not reach becomes the nearest one.</summary>
    public void Show(UserEnergySettings settings)
    {
        _maxPerDay = Math.Min(settings.maxPerDay, MostPerDay);
        _maxPerDayInput.SetInputText($"{_maxPerDay}");
        Show(_maxPerEventSlider, settings.maxPerEvent, LeastPerEvent, Math.Max(LeastPerEvent, _maxPerDay));
        Show(_alertThresholdPerDaySlider, settings.thresholdPerDay, 0, _maxPerDay / 2);
        Show(_alertThresholdPerWeekSlider, settings.thresholdPerWeek, 0, _maxPerDay * 7 / 2);
        Show(_pauseRemindersSlider, settings.pauseRemindersPerDay, 0, MostPauses);
        _displayToggle.SetValue(settings.displayInAgenda);
    }

    /// <summary>Takes what was typed. What is no number leaves the former one.</summary>
    public void Commit()
    {
        if (!isTyping)
            return;
        var former = _maxPerDay;
        Show(values with { maxPerDay = Math.Max(LeastPerDay, int.TryParse(input.Text, out var typed) ? typed : former) });
        onEdited?.Invoke();
        if (_maxPerDay != former)
            onMaxPerDayChanged?.Invoke();
    }

    private static void Show(FieldLabeledSlider slider, int value, int min, int max)
    {
        slider.InitSlider(min, max, 1, "0");
        slider.SetValue(Math.Clamp(value, min, max));
    }
}
