/*
 * Lets the user make or take a colour and tells it when OK is clicked. The colour area yields a
 * raw colour, and the sliders form a patch that turns it into the selected one. Picking and
 * sliding run forwards through Recompute, which applies the patch; a typed, last or tag colour
 * runs backwards through Take, which inverts it to find the raw colour. Both ways end in
 * RefreshDisplay. InitColor fills the popup and belongs to one call per popup, since it adds
 * buttons without removing earlier ones.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>A colour from the colour area, made softer or darker; or one of the last, a tag's, or a typed one. Nothing is told before "Valider".</summary>
public partial class PopupColorPicker : Popup
{
    private const string ColorsKey = "color_picker_colors";
    private const string SaturationKey = "color_picker_saturation";
    private const string BrightnessKey = "color_picker_brightness";
    private const int MaxLastColors = 5;
    private const float MaxPastel = 0.5f;
    private const float DefaultPastel = 0.25f;
    private const float DefaultBrightness = 0.9f;
    /// <summary>
    /// Must stay above zero, because ColorPatch.Invert divides by the brightness.
    /// </summary>
    private const float MinBrightness = 0.25f;

    /// <summary>
    /// Newest first. Remember may let it grow past MaxLastColors in memory, but saves no more than
    /// that.
    /// </summary>
    private List<ColorData> _lastColors = [];
    /// <summary>
    /// The colour before the patch. Sliders leave it alone, so moving them back gives the earlier
    /// colour again.
    /// </summary>
    private Vector3 _rawImageColor;
    private Color _selectedColor;
    /// <summary>
    /// The last or tag colour in use, or null for a colour that was picked, slid or typed. It
    /// decides which button gets the ring and whether Remember stores a new entry. Records compare
    /// by value, so the same colour with other slider values is another entry.
    /// </summary>
    private ColorData? _currentColorData;

    public PopupColorPicker()
    {
        InitializeComponent();
        AccessibleElement.Ensure(_colorSampler).labelKey = "PopupColorPicker_Area";
        AccessibleElement.Ensure(_colorSampler).valueGetter = () => SpokenColor.NameOf(_selectedColor);
        _colorSampler.OnPicked += OnColorPicked;
        _colorSaturation.OnUserChange(_ => OnSliderMoved());
        _colorBrightness.OnUserChange(_ => OnSliderMoved());
        _colorLabel.OnUserChange(_ => OnCodeTyped());
        _colorLabel.LostFocus += (_, _) => ValidateCode();
        _okButton.Click += (_, _) => OnOkClicked();
    }

    /// <summary>Raised once, with the colour that was confirmed.</summary>
    public event Action<Color>? onColorChanged;

    /// <summary>The colour to start from; white while there is none.</summary>
    public void InitColor(Color color)
    {
        // The sliders come first, because Take tests and inverts the colour with the patch they
        // set. A known last colour then brings its own slider values.
        SetSliders(PlayerPrefs.GetFloat(SaturationKey, DefaultPastel), PlayerPrefs.GetFloat(BrightnessKey, DefaultBrightness));
        BuildLastColors();
        BuildTagColors();
        if (_lastColors.Find(data => data.color == color) is { } known)
            OnLastColorClicked(known);
        else
            Take(color);
    }

    /// <summary>The colours of the user's tags, from whoever knows them.</summary>
    public static Func<IEnumerable<(Color color, string? label)>> namedColors { get; set; } = () => [];

    protected override IInputElement FirstFocus() => _colorSampler;

    /// <summary>Each colour of the user's tags once, under the name of its first tag.</summary>
    private void BuildTagColors()
    {
        foreach (var tag in namedColors().DistinctBy(tag => tag.color))
            AddButton(_tagColorButtonRoot, new ColorData(tag.color), OnTagColorClicked, tag.label);
        _tagColorPart.IsVisible = _tagColorButtonRoot.Children.Count > 0;
    }

    private void BuildLastColors()
    {
        // A stored value that does not read as a list leaves the list empty, and items that are
        // not dictionaries are skipped.
        if (JSON.Deserialize(PlayerPrefs.GetString(ColorsKey)) is List<object?> stored)
            _lastColors = [.. stored.OfType<Dictionary<string, object?>>().Select(item => new ColorData(item))];
        _lastColorPart.IsVisible = _lastColors.Count > 0;
        foreach (var data in _lastColors)
            AddButton(_colorButtons, data, OnLastColorClicked);
    }

    private static void AddButton(Panel parent, ColorData data, Action<ColorData> onClicked, string? label = null)
    {
        // A new button for each colour, because Init adds a click handler every time it is called.
        var button = new ColorPickerColorButton();
        button.Init(data, onClicked, label);
        parent.Children.Add(button);
    }

    private void OnColorPicked(Vector3 color)
    {
        _rawImageColor = color;
        Recompute();
    }

    private void OnSliderMoved()
    {
        // Maps 0 to 100 onto the patch ranges: at 50 the pastel is 0.25 and the brightness 0.25 +
        // 0.75 * 0.5 = 0.625. SetSliders holds the reverse, so the two must change together.
        _colorSampler.patch = new ColorPatch(
            (float)_colorSaturation.Value / 100 * MaxPastel,
            MinBrightness + (1 - MinBrightness) * (float)_colorBrightness.Value / 100);
        Recompute();
    }

    private void SetSliders(float pastel, float brightness)
    {
        _colorSaturation.SetValue(pastel / MaxPastel * 100);
        _colorBrightness.SetValue((brightness - MinBrightness) / (1 - MinBrightness) * 100);
        // Clamped because Take may ask for less than MinBrightness, as with black, which asks for
        // 0. The patch is set without Recompute, so the selected colour stays.
        _colorSampler.patch = new ColorPatch(Math.Clamp(pastel, 0, MaxPastel), Math.Clamp(brightness, MinBrightness, 1));
    }

    private void Recompute()
    {
        // A colour made by hand is no longer the stored one, so its ring goes and Remember will
        // store it.
        _currentColorData = null;
        _selectedColor = ColorPatch.ToColor(_colorSampler.patch.Apply(_rawImageColor));
        RefreshDisplay();
    }

    /// <summary>Takes a colour as it is; the sliders go on from it. One that is known already is not stored again.</summary>
    private void Take(Color color, ColorData? known = null)
    {
        var wanted = ColorPatch.ToVector(color);
        // If the present patch cannot make the colour, the pastel goes to 0 and the brightness to
        // the largest part. For (128, 64, 0) that is about 0.5, and the raw colour becomes (1,
        // 0.5, 0).
        if (color != Colors.White && !_colorSampler.patch.CanMake(wanted)) // white stands for none yet
            SetSliders(0, MathF.Max(wanted.X, MathF.Max(wanted.Y, wanted.Z)));
        _currentColorData = known;
        // Kept exactly as given; running it through the patch again could change it slightly.
        _selectedColor = color;
        // Needs the patch that the lines above may have replaced.
        _rawImageColor = _colorSampler.patch.Invert(wanted);
        _colorSampler.PointAt(_rawImageColor);
        RefreshDisplay();
    }

    private void OnLastColorClicked(ColorData data)
    {
        // The colour's own sliders go first, so that Take inverts with the patch it was stored
        // with. The stored place is set last, to replace the one Take worked out.
        SetSliders(data.s, data.l);
        Take(data.color, data);
        _colorSampler.PointAt(new Point(data.x, data.y));
    }

    /// <summary>
    /// Tag colours carry no slider values, so the present sliders stay unless they cannot make the
    /// colour.
    /// </summary>
    private void OnTagColorClicked(ColorData data) => Take(data.color, data);

    private void OnCodeTyped()
    {
        if (ReadCode() is { } color)
            Take(color);
        else
            ShowWarning(null); // it may only be unfinished
    }

    /// <summary>Called when typing has ended: says what is wrong with the code, if anything is.</summary>
    private bool ValidateCode()
    {
        // Takes no colour itself, as OnCodeTyped has done that with each readable code.
        // RefreshDisplay then writes the code out in its usual form once the field has lost the
        // focus.
        var isRight = ReadCode() != null;
        if (isRight)
            RefreshDisplay();
        else
            ShowWarning("PopupColorPicker_WrongCode");
        return isRight;
    }

    private Color? ReadCode()
    {
        // Code with or without "#" reads the same. The default colour marks failure; it is fully
        // transparent, so opaque black is still told apart from it.
        var color = UtilsColor.FromHTML("#" + _colorLabel.Text?.Trim().TrimStart('#'), default);
        return color == default ? null : color;
    }

    private void RefreshDisplay()
    {
        var ink = _selectedColor.FullInk();
        _colorSampler.selectedColor = _selectedColor;
        AccessibleElement.Ensure(_colorSampler).SetNodeProperties();
        (_colorLabel.Background, _colorLabel.Foreground, _colorLabel.CaretBrush) = (new SolidColorBrush(_selectedColor), ink, ink);
        // Text that is being typed is not overwritten.
        if (!_colorLabel.IsFocused)
            _colorLabel.SetValue(UtilsColor.ToHTML(_selectedColor));
        // The cast requires that both panels hold nothing but these buttons.
        foreach (var button in _colorButtons.Children.Concat(_tagColorButtonRoot.Children).Cast<ColorPickerColorButton>())
            button.ShowChosen(_currentColorData);
        var isTooLight = UtilsColor.IsTooLightForChart(_selectedColor);
        // A colour too light for charts can be looked at but not confirmed; this includes the
        // white that stands for none, if it counts as too light.
        _okButton.IsEnabled = !isTooLight;
        ShowWarning(isTooLight ? "PopupColorPicker_TooLightWarning" : null);
    }

    private void ShowWarning(string? textId)
    {
        // Without a warning the label falls back to its neutral text, and the two classes are
        // always opposites.
        _previewLabel.Classes.Set("alert", textId != null);
        _previewLabel.Classes.Set("spare", textId == null);
        DockPanel.SetDock(_colorLabel, UITextStyleManager.isLarge ? Dock.Top : Dock.Left);
        TextLocalisation.SetId(_previewLabel, textId ?? "PopupColorPicker_Chosen");
    }

    private void OnOkClicked()
    {
        // An unreadable code keeps the popup open, with nothing stored or told, though
        // _selectedColor still holds the last good colour.
        if (!ValidateCode())
            return;
        Remember();
        onColorChanged?.Invoke(_selectedColor);
        ClosePopup();
    }

    private void Remember()
    {
        var (patch, place) = (_colorSampler.patch, _colorSampler.pointer);
        // A known colour adds no entry and keeps its place in the list; the slider values are
        // saved either way.
        if (_currentColorData == null)
        {
            // Removed before it is inserted, so a colour made again moves to the front and does
            // not appear twice.
            _lastColors.RemoveAll(data => data.color == _selectedColor);
            _lastColors.Insert(0, new ColorData(_selectedColor) { s = patch.Pastel, l = patch.Brightness, x = (float)place.X, y = (float)place.Y });
        }
        PlayerPrefs.SetString(ColorsKey, JSON.Serialize(_lastColors.Take(MaxLastColors).Select(data => data.GetDataAsDic())));
        PlayerPrefs.SetFloat(SaturationKey, patch.Pastel);
        PlayerPrefs.SetFloat(BrightnessKey, patch.Brightness);
        PlayerPrefsExt.SetDirty();
    }

    /// <summary>A chosen colour with the sliders (<paramref name="s"/>, <paramref name="l"/>) and the place of the ring that made it.</summary>
    public sealed record ColorData(float r, float g, float b, float s, float l, float x, float y)
    {
        public ColorData(Dictionary<string, object?> stored) : this(
            Read(stored, "r"), Read(stored, "g"), Read(stored, "b"), Read(stored, "s"), Read(stored, "l"), Read(stored, "x"), Read(stored, "y"))
        {
        }

        public ColorData(Color color) : this(color.R / 255f, color.G / 255f, color.B / 255f, 0, 0, 0, 0)
        {
        }

        /// <summary>
        /// Rounding to bytes undoes the division by 255, so 200 / 255 comes back as 200 and colours
        /// can be compared exactly.
        /// </summary>
        public Color color => ColorPatch.ToColor(new Vector3(r, g, b));

        /// <summary>
        /// The keys must match those the constructor reads, or saved colours will not come back.
        /// </summary>
        public Dictionary<string, object?> GetDataAsDic() => new()
        {
            ["r"] = r,
            ["g"] = g,
            ["b"] = b,
            ["s"] = s,
            ["l"] = l,
            ["x"] = x,
            ["y"] = y,
        };

        private static float Read(Dictionary<string, object?> stored, string key) => DicTools.GetValueFloat(stored, key);
    }
}
