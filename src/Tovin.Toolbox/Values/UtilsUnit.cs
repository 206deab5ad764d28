namespace Tovin.Toolbox.Values;

/// <summary>Converts temperatures.</summary>
public static class UtilsUnit
{
    public static float CelsiusToFahrenheit(float celsius) => celsius * 1.8f + 32;

    public static double CelsiusToFahrenheit(double celsius) => celsius * 1.8 + 32;

    public static float FahrenheitToCelsius(float fahrenheit) => (fahrenheit - 32) * (5f / 9);

    public static double FahrenheitToCelsius(double fahrenheit) => (fahrenheit - 32) * (5.0 / 9);
}
