using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>What a screen reader is told of a control whose visible text does not say enough.</summary>
public sealed class AccessibleElement : ITextLocalizer
{
    private static readonly AttachedProperty<AccessibleElement?> ElementProperty =
        AvaloniaProperty.RegisterAttached<AccessibleElement, Control, AccessibleElement?>("Element");

    private readonly Control _control;

    private AccessibleElement(Control control)
    {
        _control = control;
        control.GotFocus += (_, _) => SetNodeProperties(); // the moment it is read out: the value must be the present one
        L.AddTextLocalizerListener(this);
    }

    /// <summary>A label made by code. It goes before <see cref="labelKey"/>, the visible text and <see cref="fallbackLabel"/>.</summary>
    public string? runtimeLabel { get; set => Set(ref field, value); }

    public string? labelKey { get; set => Set(ref field, value); }

    public string? fallbackLabel { get; set => Set(ref field, value); }

    public string? hint { get; set => Set(ref field, value); }

    /// <summary>What is said after the label, such as the date that a field holds.</summary>
    public Func<string?>? valueGetter { get; set => Set(ref field, value); }

    /// <summary>Whether a screen reader finds the control at all.</summary>
    public bool isActive { get; set => Set(ref field, value); } = true;

    /// <summary>The element of a control, made on first use.</summary>
    public static AccessibleElement Ensure(Control control)
    {
        if (control.GetValue(ElementProperty) is not { } element)
            control.SetValue(ElementProperty, element = new AccessibleElement(control));
        return element;
    }

    /// <summary>Whether the value of a control is said in words.</summary>
    public static bool SaysValue(Control control) => !string.IsNullOrEmpty(control.GetValue(ElementProperty)?.valueGetter?.Invoke());

    /// <summary>Tells what has changed; needed only after a new value.</summary>
    public void SetNodeProperties()
    {
        string?[] labels = [runtimeLabel, AccessibilityLabels.Localize(labelKey), VisibleText(), fallbackLabel];
        string?[] parts = [labels.FirstOrDefault(label => !string.IsNullOrEmpty(label)), valueGetter?.Invoke()];
        var name = string.Join(", ", parts.Where(part => !string.IsNullOrEmpty(part)));
        AutomationProperties.SetName(_control, name != "" ? name : null);
        AutomationProperties.SetHelpText(_control, hint);
        AutomationProperties.SetAccessibilityView(_control, isActive ? AccessibilityView.Default : AccessibilityView.Raw);
    }

    void ITextLocalizer.OnLanguageChanged() => SetNodeProperties();

    private string? VisibleText() => _control is ContentControl { Content: string text } ? text : AccessibilityLabels.TextOf(_control);

    private void Set<T>(ref T field, T value)
    {
        field = value;
        SetNodeProperties();
    }
}
