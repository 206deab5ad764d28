using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>One skin: a colour for every name.</summary>
public sealed class UISkinModel
{
    private const double DarkThreshold = 0.4;

    private readonly Color[] _colors;

    /// <param name="colors">In the order of the names.</param>
    public UISkinModel(IEnumerable<Color> colors)
    {
        _colors = [.. colors];
        if (_colors.Length != Enum.GetValues<SkinColorDefinitions>().Length)
            throw new ArgumentException("A skin needs a colour for every name.", nameof(colors));
    }

    public Color palette1_300 => GetColor(SkinColorDefinitions.Palette1_300);
    public Color palette2_300 => GetColor(SkinColorDefinitions.Palette2_300);
    public Color palette3_300 => GetColor(SkinColorDefinitions.Palette3_300);
    public Color palette4_300 => GetColor(SkinColorDefinitions.Palette4_300);

    public bool isDark => GetColor(SkinColorDefinitions.Bkg).IsDark(DarkThreshold);

    /// <summary>The colour of a name, opaque white for a number that is none.</summary>
    public Color GetColor(SkinColorDefinitions name) =>
        (uint)name < (uint)_colors.Length ? _colors[(int)name] : Colors.White;
}
