using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>Sizes and weights of all text, times the text size that the user set in the system.</summary>
public static class UITextStyleManager
{
    private const double BodySize = 16;

    /// <summary>Name, size, line height. Found as resources under "Title_Size" and "Title_Line".</summary>
    private static readonly (string Name, double Size, double Line)[] _styles =
    [
        ("Display", 30, 38), ("RootTitle", 26, 34), ("Title", 22, 30), ("Message", 20, 30), ("Heading", 17, 24), ("Text", 16, 24), ("Tab", 15, 22),
        ("Label", 14, 20), ("Caption", 13, 18), ("Nav", 12, 16), ("Number", 56, 64), ("Wheel", 28, 48),
    ];

    private static readonly (string Name, FontWeight Normal, FontWeight Bold)[] _weights =
    [
        ("Weight_Light", FontWeight.Light, FontWeight.Normal),
        ("Weight_Normal", FontWeight.Normal, FontWeight.Medium),
        ("Weight_Strong", FontWeight.Medium, FontWeight.SemiBold),
    ];

    private static double _scale = 1;
    private static bool _bold;

    /// <summary>Factor on the size of ordinary text. Larger letters follow by <see cref="Grow"/>.</summary>
    public static double scale
    {
        get => _scale;
        set => Change(ref _scale, value);
    }

    /// <summary>How much the user has enlarged the whole window: it then has as little room as one with larger letters.</summary>
    public static double zoom { get; set; } = 1;

    /// <summary>How large ordinary text is seen.</summary>
    public static double seenScale => scale * zoom;

    /// <summary>
    /// Texts need the room of what only adorns them, and no longer fit side by side. Views that are open hear of a change by
    /// <see cref="Layout.HasLargeTextProperty"/>.
    /// </summary>
    public static bool isLarge => seenScale > 1.3;

    /// <summary>Every text one weight heavier.</summary>
    public static bool bold
    {
        get => _bold;
        set => Change(ref _bold, value);
    }

    /// <summary>The weight behind a name such as "Weight_Strong", for text that is drawn by hand.</summary>
    internal static FontWeight GetWeight(string name)
    {
        var (_, normal, heavier) = Array.Find(_weights, weight => weight.Name == name);
        return _bold ? heavier : normal;
    }

    internal static ResourceDictionary CreateResources()
    {
        var resources = new ResourceDictionary();
        foreach (var (name, size, line) in _styles)
        {
            resources[name + "_Size"] = Grow(size);
            resources[name + "_Line"] = line * Grow(size) / size;
        }
        foreach (var (name, _, _) in _weights)
            resources[name] = GetWeight(name);
        return resources;
    }

    /// <summary>A title gains as many points as ordinary text, no more: doubled, it would leave no room for what it is the title of.</summary>
    private static double Grow(double size) => size + (_scale - 1) * Math.Min(size, BodySize);

    private static void Change<T>(ref T field, T value)
    {
        if (Equals(field, value))
            return;
        field = value;
        TovinTheme.Current?.ApplyTextStyles();
    }
}
