namespace Tovin.Device;

/// <summary>One picture: four bytes a point (blue, green, red, opacity), the top row first.</summary>
public sealed record CameraFrame(int Width, int Height, byte[] Pixels);

/// <summary>A camera that delivers one picture after another. Nobody opens it without the user's leave.</summary>
public interface ICamera
{
    /// <summary>The program's camera.</summary>
    static ICamera current { get; set; } = new SdlCamera();

    /// <summary>The same camera with few, tiny pictures. It delivers none while a photo is being taken.</summary>
    static ICamera lightMeter { get; set; } = new SdlCamera(64, 64, 5) { givesWay = true };

    /// <summary>Takes its time. False when there is no camera, or none that the program may use.</summary>
    bool Open();

    /// <summary>The newest picture; none while there has been no other since the last call.</summary>
    CameraFrame? Read();

    void Close();
}
