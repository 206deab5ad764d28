namespace Tovin.Reflective;

/// <summary>The familiar or the formal French way to address the user.</summary>
public enum ReflectiveAddressForm
{
    Tu = 0,
    Vous = 1,
}

/// <summary>Its names at the server; an unknown one reads as <see cref="ReflectiveAddressForm.Tu"/>.</summary>
public static class ReflectiveAddressFormExtensions
{
    public const string API_TU = "tu";
    public const string API_VOUS = "vous";

    public static string ToApiString(this ReflectiveAddressForm form) => form switch
    {
        ReflectiveAddressForm.Vous => API_VOUS,
        _ => API_TU,
    };

    public static ReflectiveAddressForm FromApiString(string? text) =>
        Enum.GetValues<ReflectiveAddressForm>().FirstOrDefault(form => form.ToApiString() == text, ReflectiveAddressForm.Tu);
}
