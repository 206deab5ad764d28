using System.Drawing;
using System.Runtime.Serialization;

namespace Tovin.Toolbox.Reflection;

/// <summary>A rectangle that is stored as four numbers: x, y, width, height.</summary>
[Serializable]
[KnownType(typeof(float[]))]
public sealed class SerializableRect(RectangleF rect) : ISerializable
{
    private const string ValueName = "rect";

    private SerializableRect(SerializationInfo info, StreamingContext context)
        : this(ToRect(info.GetValue(ValueName, typeof(object)) as float[] ?? throw new InvalidCastException("A rectangle is an array of floats.")))
    {
    }

    public RectangleF rect { get; } = rect;

    public static implicit operator RectangleF(SerializableRect serializableRect) => serializableRect.rect;

    /// <summary>Takes the first four numbers.</summary>
    public static SerializableRect FromFloatArray(float[] floatArray) => new(ToRect(floatArray));

    public static float[] ToFloatArray(SerializableRect serializableRect) => serializableRect.ToFloatArray();

    public float[] ToFloatArray() => [rect.X, rect.Y, rect.Width, rect.Height];

    public void GetObjectData(SerializationInfo info, StreamingContext context) => info.AddValue(ValueName, ToFloatArray());

    private static RectangleF ToRect(float[] values) => new(values[0], values[1], values[2], values[3]);
}
