using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Data.Converters;
using FluentIcons.Common;

namespace Tovin.Ui;

/// <summary>What the control templates can show beside a control's own content.</summary>
public static class Look
{
    /// <summary>Icon before the text; above it on choice tiles, alone on icon buttons.</summary>
    public static readonly AttachedProperty<Symbol?> IconProperty =
        AvaloniaProperty.RegisterAttached<Control, Symbol?>("Icon", typeof(Look));

    /// <summary>Icon at the right end: what pressing does, as a chevron.</summary>
    public static readonly AttachedProperty<Symbol?> EndIconProperty =
        AvaloniaProperty.RegisterAttached<Control, Symbol?>("EndIcon", typeof(Look));

    /// <summary>Filled icons stand for what is chosen, playing or in force.</summary>
    public static readonly AttachedProperty<IconVariant> IconVariantProperty =
        AvaloniaProperty.RegisterAttached<Control, IconVariant>("IconVariant", typeof(Look), IconVariant.Regular);

    /// <summary>Second, smaller line under the text.</summary>
    public static readonly AttachedProperty<string?> DetailProperty =
        AvaloniaProperty.RegisterAttached<Control, string?>("Detail", typeof(Look));

    /// <summary>The hint of a field is seen until there is a text, also one that is still being composed.</summary>
    public static readonly FuncMultiValueConverter<string?, double> HintOpacity = new(texts => texts.All(string.IsNullOrEmpty) ? 1 : 0);

    static Look() => DetailProperty.Changed.AddClassHandler<Control>((control, e) => AutomationProperties.SetHelpText(control, e.NewValue as string));

    public static Symbol? GetIcon(Control control) => control.GetValue(IconProperty);

    public static void SetIcon(Control control, Symbol? value) => control.SetValue(IconProperty, value);

    public static Symbol? GetEndIcon(Control control) => control.GetValue(EndIconProperty);

    public static void SetEndIcon(Control control, Symbol? value) => control.SetValue(EndIconProperty, value);

    public static IconVariant GetIconVariant(Control control) => control.GetValue(IconVariantProperty);

    public static void SetIconVariant(Control control, IconVariant value) => control.SetValue(IconVariantProperty, value);

    public static string? GetDetail(Control control) => control.GetValue(DetailProperty);

    public static void SetDetail(Control control, string? value) => control.SetValue(DetailProperty, value);
}
