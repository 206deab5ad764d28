using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>What the screens of noise and light share: the gauge, the way to the next alert, sensitivity and threshold.</summary>
public partial class SensorView : UserControl, ITextLocalizer
{
    private const string AnchorOwner = "MenuWidgetSensor";

    private Detector _detector = null!;
    private string _textPrefix = "";

    public SensorView()
    {
        InitializeComponent();
    }

    private DetectionSettings settings => _detector.settings;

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
        OnLanguageChanged();
    }

    public void OnLanguageChanged()
    {
        var decibels = _detector is MicrophoneVolumeDetector noise ? "  ≈ " + InDecibels(noise.thresholdLevelDbApprox) : "";
        _sensibilityLabel.Text = $"{L.Get(_textPrefix + "Sensitivity")} {settings.sensitivity}/10";
        _thresholdLabel.Text = $"{L.Get(_textPrefix + "Threshold")} {settings.threshold}/10{decibels}";
        ShowReading();
    }

    private static string InDecibels(double level) => $"{Math.Round(level)} {L.Get("MenuWidgetNoiseLevel_DbEstimated")}";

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
        _gauge.Show(_detector.gaugeLevel, settings.ratioThreshold);
        AccessibleElement.Ensure(_gauge).SetNodeProperties();
        var notMeasured = AccessibilityLabels.Capitalize(L.Get("MenuWidgetSensor_NotMeasured"));
        if (_detector is MicrophoneVolumeDetector noise)
        {
            (_liveDbLabel.IsVisible, _liveDbLabel.Width) = (true, 130 * UITextStyleManager.scale);
            _liveDbLabel.Text = _detector.canMeasure ? InDecibels(noise.currentLevelDbApprox) : notMeasured;
        }
        else
        {
            (_emptyLabel.IsVisible, _emptyLabel.Text) = (!_detector.canMeasure, notMeasured);
        }
        _alertProgressBar.Value = _detector.cumulativeSec / _detector.durationSec;
        var reached = TimeFormat.Sec((int)Math.Round(_detector.cumulativeSec));
        _alertProgressLabel.Text = $"{L.Get("MenuWidget_AlertProgress")}\n{reached} / {TimeFormat.Sec(_detector.durationSec)}";
        if (_detector is not { isDeviceMissing: true, hasPermission: true })
            _missing.Hide();
        else if (!_missing.IsVisible)
            _missing.Show(_detector.noDeviceTextId, "info");
    }
}
