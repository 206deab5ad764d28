namespace Tovin.Device;

/// <summary>Whether things may move, slide and bounce.</summary>
public static class MotionSettings
{
    /// <summary>True when the user wants few movements. False until the system's settings have been read.</summary>
    public static bool reduceMotion { get; internal set; }
}
