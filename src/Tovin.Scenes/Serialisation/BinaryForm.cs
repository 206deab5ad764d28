/*
 * Turns a tree of scene nodes into bytes and back through mirrored methods: what WriteNode,
 * WriteRecord and WriteList put out, NodeSteps, ReadRecord and ReadList take in. The data holds no
 * field names, so both halves must agree on the order and a change in one needs the same change in
 * the other. Reading is a lazy walk that yields a Step between parts, which lets a caller of
 * ReadSteps spread the work out, while Read runs it in one go. Checked turns the reader's own
 * failures into SerializationException.
 */
using System.Runtime.Serialization;
using Tovin.Foundation;

namespace Tovin.Scenes.Serialisation;

/// <summary>
/// The binary file of a tree, little-endian: "TVS1", then the root node. A node is its name, its children and its records; a record
/// is its kind and its fields; a list is its length (-1 for none) and its items. The records of other components are stored as
/// their JSON, so a file never names a type to create.
/// </summary>
internal static class BinaryForm
{
    /// <summary>
    /// The numbers go into the file as the first byte of a record, so changing one makes saved
    /// files read as another kind. A byte outside 1 to 3 ends in the FormatException of ReadRecord.
    /// </summary>
    private enum Kind : byte { Placement = 1, Mesh = 2, Other = 3 }

    private static ReadOnlySpan<byte> Signature => "TVS1"u8;

    public static byte[] Write(SerializableSceneObject root)
    {
        var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        // Writes the four bytes bare, with no length before them, so the reader has to ask for
        // exactly Signature.Length bytes.
        writer.Write(Signature);
        WriteNode(writer, root);
        return bytes.ToArray();
    }

    /// <exception cref="SerializationException">The bytes are of another kind, cut short or damaged.</exception>
    public static SerializableSceneObject Read(byte[] bytes)
    {
        var root = new SerializableSceneObject();
        Pace.RunAtOnce(ReadSteps(bytes, root));
        return root;
    }

    /// <summary>
    /// As an iterator it does nothing until it is enumerated: even the signature is checked at the
    /// first step. The root is filled in place, so it is complete once the steps have run out.
    /// </summary>
    public static IEnumerable<Step> ReadSteps(byte[] bytes, SerializableSceneObject root)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes));
        // ReadBytes returns fewer bytes at the end of the data instead of throwing, so a file of 0
        // to 3 bytes fails this comparison as a foreign one does.
        if (!Signature.SequenceEqual(reader.ReadBytes(Signature.Length)))
            throw new SerializationException("This is not a saved scene.");
        foreach (var step in NodeSteps(reader, root, 1))
            yield return step;
    }

    private static void WriteNode(BinaryWriter writer, SerializableSceneObject node)
    {
        writer.Write(node.name);
        WriteList(writer, node.childrens, child => WriteNode(writer, child));
        WriteList(writer, node.serializedComponents, record => WriteRecord(writer, record));
    }

    /// <summary>
    /// Reads the children by hand and not through ReadList, because it has to yield between them.
    /// The root has depth 1, and CheckDepth gets a node's depth before its bytes are read.
    /// </summary>
    private static IEnumerable<Step> NodeSteps(BinaryReader reader, SerializableSceneObject node, int depth)
    {
        SerializableSceneObject.CheckDepth(depth);
        (node.name, var childCount) = Checked(() => (reader.ReadString(), reader.ReadInt32()));
        yield return Step.Node;

        var children = new List<SerializableSceneObject>();
        // A count of -1, written for a null list, skips the loop, so the node gets an empty array.
        while (children.Count < childCount)
        {
            children.Add(new SerializableSceneObject());
            foreach (var step in NodeSteps(reader, children[^1], depth + 1))
                yield return step;
        }
        node.childrens = [.. children];
        node.serializedComponents = Checked(() => ReadList(reader, () => ReadRecord(reader))) ?? [];
        yield return Step.Components;
    }

    /// <summary>
    /// Takes the read as a delegate because C# allows no yield return inside a try that has a
    /// catch. Running out of bytes raises EndOfStreamException, which is an IOException.
    /// </summary>
    private static T Checked<T>(Func<T> read)
    {
        try
        {
            return read();
        }
        catch (Exception exception) when (exception is IOException or FormatException)
        {
            throw new SerializationException("The saved scene is cut short or damaged.", exception);
        }
    }

    /// <summary>
    /// Three lists of three floats make a placement of 1 + 3 * (4 + 12) = 49 bytes.
    /// </summary>
    private static void WriteRecord(BinaryWriter writer, SerializableComponent? record)
    {
        switch (record)
        {
            case SerializableTransform placement:
                writer.Write((byte)Kind.Placement);
                Floats(placement.position, placement.eulerAngles, placement.scale);
                break;
            case SerializableMeshFilter mesh:
                writer.Write((byte)Kind.Mesh);
                writer.Write(mesh.name);
                Integers(mesh.verticesKeys, mesh.triangles, mesh.normalsKeys, mesh.colorKeys);
                Floats(mesh.vertices, mesh.uv, mesh.uv2, mesh.normals, mesh.colors, mesh.colorPalette);
                break;
            // A null record lands here too; ReadRecord gives null back when the text deserialises
            // to null.
            default:
                writer.Write((byte)Kind.Other);
                writer.Write(JSON.Serialize(record?.GetExportedData()));
                break;
        }

        void Floats(params float[]?[] lists) => Array.ForEach(lists, list => WriteList(writer, list, writer.Write));
        void Integers(params int[]?[] lists) => Array.ForEach(lists, list => WriteList(writer, list, writer.Write));
    }

    /// <summary>
    /// C# runs the assignments of an object initialiser from top to bottom, so their order is the
    /// order of reading. Swapping two lists of the same type would raise no error but exchange
    /// their contents.
    /// </summary>
    private static SerializableComponent? ReadRecord(BinaryReader reader)
    {
        return (Kind)reader.ReadByte() switch
        {
            Kind.Placement => new SerializableTransform { position = Floats(), eulerAngles = Floats(), scale = Floats() },
            Kind.Mesh => new SerializableMeshFilter
            {
                name = reader.ReadString(),
                verticesKeys = Integers(),
                triangles = Integers(),
                normalsKeys = Integers(),
                colorKeys = Integers(),
                vertices = Floats(),
                uv = Floats(),
                uv2 = Floats(),
                normals = Floats(),
                colors = Floats(),
                colorPalette = Floats(),
            },
            Kind.Other => JSON.Deserialize(reader.ReadString()) is { } data ? SerializableSceneObject.ReadRecord(data) : null,
            _ => throw new FormatException("A record is of no known kind."),
        };

        float[]? Floats() => ReadList(reader, reader.ReadSingle);
        int[]? Integers() => ReadList(reader, reader.ReadInt32);
    }

    private static void WriteList<T>(BinaryWriter writer, T[]? items, Action<T> writeItem)
    {
        writer.Write(items?.Length ?? -1);
        Array.ForEach(items ?? [], writeItem);
    }

    /// <summary>The list grows with what is really there: its stated length takes no memory.</summary>
    private static T[]? ReadList<T>(BinaryReader reader, Func<T> readItem)
    {
        var length = reader.ReadInt32();
        if (length < 0)
            return length == -1 ? null : throw new FormatException("A list has a negative length.");
        var items = new List<T>();
        // With a stated length of 1000 and two items present, the third readItem throws at the end
        // of the data.
        while (items.Count < length)
            items.Add(readItem());
        return [.. items];
    }
}
