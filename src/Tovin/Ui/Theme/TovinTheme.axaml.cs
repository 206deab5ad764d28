/*
 * Supplies the application's styles with two kinds of colour resource and with the text sizes.
 * Live brushes are created once and only recoloured, so whoever holds one sees a new skin without
 * another lookup; everything else sits in two merged dictionaries that are exchanged whole.
 * ApplySkin refreshes the brushes and the skin dictionary, ApplyTextStyles the text dictionary,
 * and both go through Replace. The constructor runs both before it loads the markup, and later
 * changes of text size or weight arrive from UITextStyleManager by way of Current.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Markup.Xaml;
using Avalonia.Media;
using Avalonia.Styling;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>The program's look: the skin's brushes, the text sizes and the styles of all controls.</summary>
public class TovinTheme : Styles
{
    private const double TipGap = 6;

    /// <summary>
    /// Indexed by the numeric value of SkinColorDefinitions. These objects stay the same for the
    /// life of the theme; only their Color changes.
    /// </summary>
    private readonly SolidColorBrush[] _brushes;
    private readonly SolidColorBrush _alertPressed = new();
    /// <summary>
    /// The dictionary that is merged at present. Replace finds it by identity, so this field must
    /// change only there.
    /// </summary>
    private ResourceDictionary _skinValues = [];
    private ResourceDictionary _textStyles = [];

    /// <summary>
    /// Runs once, before the first theme is built, since the handlers and default values hold for
    /// whole classes of controls and not for one theme.
    /// </summary>
    static TovinTheme()
    {
        FormScrolling.Attach();
        CaretKeys.Attach();
        SelectInputField.Attach();
        ToolTip.PlacementProperty.OverrideDefaultValue<TemplatedControl>(PlacementMode.Bottom); // at the pointer it would cover what it names
        ToolTip.VerticalOffsetProperty.OverrideDefaultValue<TemplatedControl>(TipGap);
    }

    public TovinTheme()
    {
        // GetNames sorts by value, so position and value agree only while the enum counts up from
        // 0 without gaps or doubles. GetBrush and ApplySkin cast between the two and rely on this.
        var names = Enum.GetNames<SkinColorDefinitions>();
        _brushes = [.. names.Select(_ => new SolidColorBrush())];
        for (var i = 0; i < names.Length; i++)
            Resources.Add(names[i], _brushes[i]);
        Resources.Add("Alert_Pressed", _alertPressed);
        // Colours and sizes go in before the markup loads, so that a lookup made during loading
        // finds them.
        ApplySkin(UISkinManager.currentModel);
        ApplyTextStyles();
        AvaloniaXamlLoader.Load(this);
    }

    /// <summary>The theme of the running application, none before it is loaded.</summary>
    public static TovinTheme? Current => Application.Current?.Styles.OfType<TovinTheme>().FirstOrDefault();

    public ISolidColorBrush GetBrush(SkinColorDefinitions name) => _brushes[(int)name];

    public void ApplySkin(UISkinModel model)
    {
        for (var i = 0; i < _brushes.Length; i++)
            _brushes[i].Color = model.GetColor((SkinColorDefinitions)i);
        // Not a colour of the skin itself but worked out from two of them, so it has to be renewed
        // with each skin.
        _alertPressed.Color = Blend(model.GetColor(SkinColorDefinitions.Black_010), model.GetColor(SkinColorDefinitions.Alert));
        Replace(ref _skinValues, CreateSkinValues(model));
        // Without an application the resources still change; only the light or dark variant is
        // left alone.
        if (Application.Current is { } application)
            application.RequestedThemeVariant = model.isDark ? ThemeVariant.Dark : ThemeVariant.Light;
    }

    /// <summary>
    /// Builds a whole new dictionary from the present scale and weight; Change in
    /// UITextStyleManager calls this after it has stored a new value.
    /// </summary>
    public void ApplyTextStyles() => Replace(ref _textStyles, UITextStyleManager.CreateResources());

    /// <summary>One exchange, so that the window's controls look up their resources once and not for every value.</summary>
    private void Replace(ref ResourceDictionary current, ResourceDictionary next)
    {
        var dictionaries = Resources.MergedDictionaries;
        // At the first call the field holds an empty dictionary that was never merged, so the
        // index is -1 and the new one is added. Later ones take the same position, which keeps the
        // order in which merged dictionaries are searched.
        var index = dictionaries.IndexOf(current);
        if (index < 0)
            dictionaries.Add(next);
        else
            dictionaries[index] = next;
        current = next;
    }

    /// <summary>What cannot be a live brush: shadows, text on state colours, and the colours of the toolkit's own theme.</summary>
    private ResourceDictionary CreateSkinValues(UISkinModel model)
    {
        var values = new ResourceDictionary
        {
            ["Depth1"] = Shadow(6, 24, SkinColorDefinitions.Black_010),
            ["Depth2"] = Shadow(16, 48, SkinColorDefinitions.Black_020),
        };
        // Gives keys such as "Alert_Ink", each holding a brush made from the state colour's Ink.
        // They are made anew for each skin, unlike the brushes in _brushes.
        foreach (var state in new[] { SkinColorDefinitions.Alert, SkinColorDefinitions.Warning, SkinColorDefinitions.Success })
            values[state + "_Ink"] = GetBrush(model.GetColor(state).Ink());
        foreach (var (key, name) in _toolkitColors)
            values[key] = model.GetColor(name);
        return values;

        BoxShadows Shadow(double down, double blur, SkinColorDefinitions name) =>
            new(new BoxShadow { OffsetY = down, Blur = blur, Color = model.GetColor(name) });
    }

    /// <summary>
    /// Lays a translucent colour over a ground and returns an opaque one; the ground's own alpha is
    /// ignored. A black veil with alpha 26 has a share of about 0.102, so a ground channel of 200
    /// becomes 200 * 0.898, rounded to 180.
    /// </summary>
    private static Color Blend(Color veil, Color ground)
    {
        var share = veil.A / 255.0;
        return Color.FromRgb(Mix(veil.R, ground.R), Mix(veil.G, ground.G), Mix(veil.B, ground.B));

        byte Mix(byte above, byte below) => (byte)Math.Round(above * share + below * (1 - share));
    }

    /// <summary>
    /// Maps resource keys of the toolkit's theme to skin colours. CreateSkinValues stores plain
    /// colours under these keys, not brushes, so they follow a new skin only when the dictionary is
    /// exchanged.
    /// </summary>
    private static readonly (string Key, SkinColorDefinitions Name)[] _toolkitColors =
    [
        ("SystemAccentColor", SkinColorDefinitions.Palette1_300),
        ("SystemAccentColorDark1", SkinColorDefinitions.Palette1_400),
        ("SystemAccentColorDark2", SkinColorDefinitions.Palette1_400),
        ("SystemAccentColorDark3", SkinColorDefinitions.Palette1_400),
        ("SystemAccentColorLight1", SkinColorDefinitions.Palette1_400),
        ("SystemAccentColorLight2", SkinColorDefinitions.Palette1_400),
        ("SystemAccentColorLight3", SkinColorDefinitions.Palette1_400),
        ("SystemErrorTextColor", SkinColorDefinitions.Alert),
        ("SystemRegionColor", SkinColorDefinitions.Bkg),
        ("SystemAltHighColor", SkinColorDefinitions.WidgetBkg),
        ("SystemAltMediumHighColor", SkinColorDefinitions.WidgetBkg),
        ("SystemAltMediumColor", SkinColorDefinitions.WidgetBkg),
        ("SystemAltMediumLowColor", SkinColorDefinitions.WidgetBkg),
        ("SystemAltLowColor", SkinColorDefinitions.WidgetBkg),
        ("SystemBaseHighColor", SkinColorDefinitions.Neutral_700),
        ("SystemBaseMediumHighColor", SkinColorDefinitions.Neutral_600),
        ("SystemBaseMediumColor", SkinColorDefinitions.Neutral_500),
        ("SystemBaseMediumLowColor", SkinColorDefinitions.Neutral_300),
        ("SystemBaseLowColor", SkinColorDefinitions.Neutral_200),
        ("SystemChromeAltLowColor", SkinColorDefinitions.Neutral_700),
        ("SystemChromeDisabledHighColor", SkinColorDefinitions.Neutral_200),
        ("SystemChromeDisabledLowColor", SkinColorDefinitions.Neutral_400),
        ("SystemChromeHighColor", SkinColorDefinitions.Neutral_300),
        ("SystemChromeMediumColor", SkinColorDefinitions.PopupBkg),
        ("SystemChromeMediumLowColor", SkinColorDefinitions.PopupBkg),
        ("SystemChromeLowColor", SkinColorDefinitions.Neutral_050),
        ("SystemListLowColor", SkinColorDefinitions.Neutral_050),
        ("SystemListMediumColor", SkinColorDefinitions.Neutral_100),
    ];
}
