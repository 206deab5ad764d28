/*
 * Attaches an optional prefix and suffix to any control, for use around its localised text. When
 * either value changes, the static constructor's handler hands the control's present id to
 * TextLocalisation.SetId again, so the two texts may be set in any order. Wrap is where they are
 * joined to a text.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Fixed texts before and after the one that <see cref="TextLocalisation"/> shows.</summary>
public sealed class TextLocalisationPrefixSuffix
{
    /// <summary>
    /// Null is the default and adds nothing, because joining strings treats null as empty.
    /// </summary>
    public static readonly AttachedProperty<string?> PrefixProperty = AvaloniaProperty.RegisterAttached<TextLocalisationPrefixSuffix, Control, string?>("Prefix");
    public static readonly AttachedProperty<string?> SuffixProperty = AvaloniaProperty.RegisterAttached<TextLocalisationPrefixSuffix, Control, string?>("Suffix");

    static TextLocalisationPrefixSuffix()
    {
        foreach (var property in new[] { PrefixProperty, SuffixProperty })
            property.Changed.AddClassHandler<Control>((control, _) => TextLocalisation.SetId(control, TextLocalisation.GetId(control)));
    }

    public static string? GetPrefix(Control control) => control.GetValue(PrefixProperty);

    public static void SetPrefix(Control control, string? text) => control.SetValue(PrefixProperty, text);

    public static string? GetSuffix(Control control) => control.GetValue(SuffixProperty);

    public static void SetSuffix(Control control, string? text) => control.SetValue(SuffixProperty, text);

    /// <summary>
    /// With the prefix "(" and no suffix, "Name" becomes "(Name".
    /// </summary>
    internal static string Wrap(Control control, string text) => GetPrefix(control) + text + GetSuffix(control);
}
