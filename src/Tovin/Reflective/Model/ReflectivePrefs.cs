namespace Tovin.Reflective;

/// <summary>How the user wants the companion to behave.</summary>
public sealed class ReflectivePrefs(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ENABLED = "enabled";
    public const string KEY_ADDRESS_FORM = "address_form";
    public const string KEY_WARMTH = "warmth";
    public const string KEY_ENCOURAGEMENT = "encouragement";
    public const string KEY_DEFAULT_PERIOD = "default_period";
    public const string KEY_SEND_INDICATOR_SUMMARY = "send_indicator_summary";

    public bool enabled { get; set; } = dic?.ContainsKey(KEY_ENABLED) != true || DicTools.GetValueBool(dic, KEY_ENABLED);

    public ReflectiveAddressForm addressForm { get; set; } = ReflectiveAddressFormExtensions.FromApiString(DicTools.GetValueString(dic, KEY_ADDRESS_FORM));

    public int warmth { get; set; } = dic?.ContainsKey(KEY_WARMTH) == true ? dic.Whole(KEY_WARMTH) : 60;

    public int encouragement { get; set; } = dic?.ContainsKey(KEY_ENCOURAGEMENT) == true ? dic.Whole(KEY_ENCOURAGEMENT) : 50;

    public ReflectivePeriod defaultPeriod { get; set; } = ReflectivePeriodExtensions.FromApiString(DicTools.GetValueString(dic, KEY_DEFAULT_PERIOD));

    public bool sendIndicatorSummary { get; set; } = dic?.ContainsKey(KEY_SEND_INDICATOR_SUMMARY) != true || DicTools.GetValueBool(dic, KEY_SEND_INDICATOR_SUMMARY);

    public Dictionary<string, object?> ToApiDict() => new()
    {
        [KEY_ENABLED] = enabled,
        [KEY_ADDRESS_FORM] = addressForm.ToApiString(),
        [KEY_WARMTH] = warmth,
        [KEY_ENCOURAGEMENT] = encouragement,
        [KEY_DEFAULT_PERIOD] = defaultPeriod.ToApiString(),
        [KEY_SEND_INDICATOR_SUMMARY] = sendIndicatorSummary,
    };

    public bool IsSameAs(ReflectivePrefs other) => ToApiDict().SequenceEqual(other.ToApiDict());
}
