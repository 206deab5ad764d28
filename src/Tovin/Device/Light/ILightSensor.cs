namespace Tovin.Device;

/// <summary>The sensor by which some computers dim their screen. It sees no picture, so it needs nobody's leave.</summary>
public interface ILightSensor
{
    /// <summary>This computer's own; none when it has none that the program can read.</summary>
    static ILightSensor? current { get; set; } = OperatingSystem.IsLinux() ? LinuxLightSensor.Find("/sys/bus/iio/devices") : null;

    /// <summary>Takes its time. Answers nothing when the sensor cannot be read.</summary>
    float? ReadLux();
}
