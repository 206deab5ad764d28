/*
 * Binds one detector to the gauge, the two sliders and the progress towards the next alert. Init
 * has to come first, since it sets the detector that the other methods read, and it keeps that
 * detector measuring until the screen's lifetime ends. After that, each onChanged of the detector
 * leads to ShowReading, while a moved slider stores its value and goes through OnLanguageChanged,
 * which renews labels and looked-up texts before it shows the reading.
 */
using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>What the screens of noise and light share: the gauge, the way to the next alert, sensitivity and threshold.</summary>
public partial class SensorView : UserControl, ITextLocalizer
{
    private const string AnchorOwner = "MenuWidgetSensor";

    private Detector _detector = null!;
    private string _textPrefix = "";

    // A reading comes several times a second: what it is put together with is looked up once.
    private string _progress = "";
    private string _notMeasured = "";
    private string _decibels = "";
    /// <summary>
    /// Null until the first reading, which therefore always counts as a change.
    /// </summary>
    private string? _spokenLevelId;

    public SensorView()
    {
        InitializeComponent();
    }

    private DetectionSettings settings => _detector.settings;

    /// <summary>
    /// Before the first Show, level and threshold are both 0; the test for a level above 0 keeps
    /// that from being spoken as above the threshold.
    /// </summary>
    private string spokenLevelId => !_detector.canMeasure ? "MenuWidgetSensor_NotMeasured"
        : _gauge.level > 0 && _gauge.level >= _gauge.threshold ? "MenuWidgetSensor_Above" : "MenuWidgetSensor_Below";

    /// <summary>Keeps the detector measuring for as long as the screen lives. Its texts begin with the screen's name.</summary>
    public void Init(Menu screen, Detector detector)
    {
        (_detector, _textPrefix) = (detector, screen.GetType().Name + "_");
        GuideAnchors.RegisterAs(screen, AnchorOwner, "Gauge", _gauge);
        GuideAnchors.RegisterAs(screen, AnchorOwner, "Threshold", _thresholdSlider);
        (settings.sensitivity, settings.threshold) = (settings.sensitivity, settings.threshold); // values of a former scale are stored anew
        InitSlider(_sensibilitySlider, "Sensitivity", settings.sensitivity, level => settings.sensitivity = level);
        InitSlider(_thresholdSlider, "Threshold", settings.threshold, level => settings.threshold = level);
        var spoken = AccessibleElement.Ensure(_gauge);
        spoken.labelKey = _textPrefix + "Gauge";
        spoken.valueGetter = () => L.Get(spokenLevelId);

        L.AddTextLocalizerListener(this, screen.lifetime);
        detector.onChanged.Listen(screen.lifetime, ShowReading);
        detector.ServeWidget(screen.lifetime);
        // ServeWidget raises onChanged at once, when the looked-up texts may still be empty; this
        // sets them and shows the reading again.
        OnLanguageChanged();
    }

    public void OnLanguageChanged()
    {
        (_progress, _decibels) = (L.Get("MenuWidget_AlertProgress"), L.Get("MenuWidgetNoiseLevel_DbEstimated"));
        _notMeasured = AccessibilityLabels.Capitalize(L.Get("MenuWidgetSensor_NotMeasured"));
        // Only noise has an estimate in decibels. It depends on the sensitivity as well as the
        // threshold, so a move of either slider must renew this label.
        var threshold = _detector is MicrophoneVolumeDetector noise ? "  ≈ " + InDecibels(noise.thresholdLevelDbApprox) : "";
        _sensibilityLabel.Text = $"{L.Get(_textPrefix + "Sensitivity")} {settings.sensitivity}/10";
        _thresholdLabel.Text = $"{L.Get(_textPrefix + "Threshold")} {settings.threshold}/10{threshold}";
        ShowReading();
    }

    private string InDecibels(double level) => $"{Math.Round(level)} {_decibels}";

    private void InitSlider(Slider slider, string name, int level, Action<int> store)
    {
        TextLocalisation.SetNameId(slider, _textPrefix + name);
        slider.SetValue(level);
        slider.OnUserChange(value =>
        {
            store((int)Math.Round(value));
            OnLanguageChanged();
        });
    }

    private void ShowReading()
    {
        // The threshold's step becomes a part of the gauge: 5 gives 0.45 and 10 gives 0.9. The
        // gauge comes first because spokenLevelId below reads the level it has just taken.
        _gauge.Show(_detector.gaugeLevel, settings.ratioThreshold);
        // Readings come many times a second, so the accessible node is renewed only when the
        // spoken state changes, not with each reading.
        if (_spokenLevelId != spokenLevelId)
        {
            _spokenLevelId = spokenLevelId;
            AccessibleElement.Ensure(_gauge).SetNodeProperties();
        }
        if (_detector is MicrophoneVolumeDetector noise)
        {
            (_liveDbLabel.IsVisible, _liveDbLabel.Width) = (true, 130 * UITextStyleManager.scale);
            _liveDbLabel.Text = _detector.canMeasure ? InDecibels(noise.currentLevelDbApprox) : _notMeasured;
        }
        else
        {
            (_emptyLabel.IsVisible, _emptyLabel.Text) = (!_detector.canMeasure, _notMeasured);
        }
        // The duration is at least 10 seconds, so this never divides by zero; 30 of 60 seconds
        // give 0.5.
        _alertProgressBar.Value = _detector.cumulativeSec / _detector.durationSec;
        var reached = TimeFormat.Sec((int)Math.Round(_detector.cumulativeSec));
        _alertProgressLabel.Text = $"{_progress}\n{reached} / {TimeFormat.Sec(_detector.durationSec)}";
        // The notice needs both a missing device and a granted permission. It is shown only when
        // not yet visible, so that further readings do not show it anew.
        if (_detector is not { isDeviceMissing: true, hasPermission: true })
            _missing.Hide();
        else if (!_missing.IsVisible)
            _missing.Show(_detector.noDeviceTextId, "info");
    }
}
