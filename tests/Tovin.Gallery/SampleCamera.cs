namespace Tovin.Gallery;

/// <summary>A camera that sees a red ball move over a blue ground.</summary>
public sealed class SampleCamera : ICamera
{
    private const int Width = 640;
    private const int Height = 360;
    private const int Radius = 80;

    private int _count;

    public bool isOpen { get; private set; }

    public bool Open() => isOpen = true;

    public CameraFrame? Read()
    {
        var pixels = new byte[Width * Height * 4];
        var middle = Radius + (_count++ * 4 % (Width - 2 * Radius));
        for (var i = 0; i < Width * Height; i++)
        {
            var (x, y) = (i % Width - middle, i / Width - Height / 2);
            var isBall = x * x + y * y < Radius * Radius;
            (pixels[i * 4], pixels[i * 4 + 2], pixels[i * 4 + 3]) = ((byte)(isBall ? 60 : 200), (byte)(isBall ? 220 : 60), 255);
        }
        return new CameraFrame(Width, Height, pixels);
    }

    public void Close() => isOpen = false;
}
