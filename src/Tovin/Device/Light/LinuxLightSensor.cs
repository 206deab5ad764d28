using System.Globalization;

namespace Tovin.Device;

/// <summary>A light sensor as the kernel shows it: a file with lux, or one with a raw value beside its offset and scale.</summary>
public sealed class LinuxLightSensor(string file) : ILightSensor
{
    private const string Raw = "raw";

    private static readonly string[] Names = ["in_illuminance_input", "in_illuminance0_input", "in_illuminance_raw", "in_illuminance0_raw"];

    public static LinuxLightSensor? Find(string devicesFolder)
    {
        try
        {
            var files = Directory.GetDirectories(devicesFolder).Order().SelectMany(device => Names.Select(name => Path.Combine(device, name)));
            return files.FirstOrDefault(File.Exists) is { } found ? new LinuxLightSensor(found) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public float? ReadLux()
    {
        if (Read(file) is not { } value)
            return null;
        var stem = file[..^Raw.Length];
        return file.EndsWith(Raw, StringComparison.Ordinal) ? (value + (Read(stem + "offset") ?? 0)) * (Read(stem + "scale") ?? 1) : value;
    }

    private static float? Read(string path)
    {
        try
        {
            return File.Exists(path) && float.TryParse(File.ReadAllText(path), CultureInfo.InvariantCulture, out var value) ? value : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }
}
