namespace Tovin.Scenes.Editing;

/// <summary>Tells a development tool how to show a component's setting. It changes nothing while the scene runs.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public abstract class PropertyAttribute : Attribute;

/// <summary>Shown, but not to be edited.</summary>
public sealed class ReadOnlyAttribute : PropertyAttribute;

/// <summary>Shown as an easing curve.</summary>
public sealed class CurveAttribute : PropertyAttribute;

/// <summary>Shown as a choice of several flags.</summary>
public sealed class MaskFieldAttribute : PropertyAttribute;

/// <summary>Shown as a choice among the sorting layers.</summary>
public sealed class SortingLayerAttribute : PropertyAttribute;

/// <summary>A vector of two numbers, shown as a range between these ends.</summary>
public sealed class MinMaxVectorAttribute(float fMinValue, float fMaxValue, bool bUseInteger = false) : PropertyAttribute
{
    public float fMinValue { get; } = fMinValue;

    public float fMaxValue { get; } = fMaxValue;

    public bool bUseInteger { get; } = bUseInteger;
}
