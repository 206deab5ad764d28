/*
 * Lets the user set the period and the duration behind one detector's alert, with two sliders and
 * a reset button. All three go through Store, which writes to the detector's settings and then
 * brings both sliders and labels up to date through ShowValues. One class serves noise and light
 * alike: m_menuId decides which settings are read and written and which explanations are shown.
 */
using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>How much loud or bright time, within how long a period, raises an alert. Which detector is meant follows from the screen's id.</summary>
public partial class MenuDetectionSettings : Menu
{
    private readonly AppManager _app = AppManager.instance!;

    public MenuDetectionSettings()
    {
        InitializeComponent();
        _periodSlider.OnUserChange(value => Store((int)Math.Round(value), settings.duration));
        _durationSlider.OnUserChange(value => Store(settings.period, (int)Math.Round(value)));
        _resetButton.Click += (_, _) => Store(DetectionSettings.PERIOD_DEFAULT, DetectionSettings.DURATION_DEFAULT);
    }

    public override bool showsNavBar => true;

    private bool isNoise => m_menuId == MenuId.MenuNoiseSettings;

    private DetectionSettings settings => isNoise ? _app.noiseDetector.settings : _app.brightLightDetector.settings;

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        TextLocalisation.SetId(_periodExplain, isNoise ? "MenuNoiseSettings_Period_Explain" : "MenuLightSettings_Period_Explain");
        TextLocalisation.SetId(_durationExplain, isNoise ? "MenuNoiseSettings_Duration_Explain" : "MenuLightSettings_Duration_Explain");
        ShowValues();
    }

    private static void Show(Slider slider, TextBlock label, string textId, int position, int seconds)
    {
        slider.SetValue(position);
        label.Text = $"{L.Get(textId)} {TimeFormat.Sec(seconds)}";
        AccessibleElement.Ensure(slider).runtimeLabel = $"{L.Get(textId)} {AccessibilityLabels.SpokenDuration(seconds)}";
    }

    /// <summary>
    /// Keeps the duration within the period. With a duration of 10 (100 seconds), moving the period
    /// from 2 minutes to 1 stores 6, as one minute holds only six steps of ten seconds.
    /// </summary>
    private void Store(int period, int duration)
    {
        if ((period, duration) == (settings.period, settings.duration))
            return;
        (settings.period, settings.duration) = (period, Math.Min(duration, period * 6));
        ShowValues();
    }

    private void ShowValues()
    {
        // The range is set before the value, because the longest duration follows from the period:
        // 2 minutes allow 12 steps, 1 minute only 6.
        _durationSlider.SetRange(1, settings.period * 6);
        Show(_periodSlider, _periodLabel, "MenuDetectionSettings_Period", settings.period, settings.period * 60);
        Show(_durationSlider, _durationLabel, "MenuDetectionSettings_Duration", settings.duration, settings.duration * 10);
    }
}
