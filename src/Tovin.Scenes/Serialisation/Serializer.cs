using System.Collections;
using System.Globalization;
using System.Runtime.Serialization;
using System.Text;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Files;

namespace Tovin.Scenes.Serialisation;

/// <summary>Saves a tree of objects into a file and builds it again: names, placements, meshes, and the components that take part.</summary>
public static partial class Serializer
{
    public enum Format { Binary, Json }

    /// <summary>When sliced work pauses: after a number of nodes, or when a budget of milliseconds is spent.</summary>
    public enum AsyncMethod { Cycles, TaskRegulator }

    /// <summary>Shows how far a save has come, from 0 to 1. The save waits for the routine that it gives.</summary>
    public delegate IEnumerator? ReportProgress(string message, float progress);

    /// <summary>A component that is saved with its object.</summary>
    public interface ISerializable
    {
        SerializableComponent Serialize();

        void Deserialize(SerializableComponent obj);
    }

    /// <summary>Reads the records of <see cref="ISerializable"/> components, in both formats. It alone decides which types a file can bring.</summary>
    public abstract class ProjectDeserializer
    {
        public abstract SerializableComponent? DeserializeComponentJSON(string? type, Dictionary<string, object?> dic);
    }

    private const string VersionKey = "\"jsonVersion\":";

    /// <summary>Without one, the records of other components are left out when loading.</summary>
    public static ProjectDeserializer? projectDeserializer { get; set; }

    /// <param name="sZipFilePath">Where to put a zip copy of the file, if anywhere.</param>
    public static void Serialize(string sFilePath, SceneObject objectToSerialize, Format format, string? sZipFilePath = null)
    {
        CreateFolderOf(sFilePath);
        var node = new SerializableSceneObject(objectToSerialize);
        if (format == Format.Json)
            File.WriteAllText(sFilePath, JSON.Serialize(node.ExportAtOnce()));
        else if (format == Format.Binary)
            WriteBinaryFile(sFilePath, node);
        WriteZipCopy(sFilePath, sZipFilePath);
    }

    public static SceneObject Deserialize(string sFilePath, Format format) => Deserialize(File.ReadAllBytes(sFilePath), format);

    /// <summary>Runs no version checks.</summary>
    /// <exception cref="SerializationException">The bytes hold no tree, or a damaged one.</exception>
    public static SceneObject Deserialize(byte[] binaryContent, Format format)
    {
        if (!Enum.IsDefined(format))
            throw new ArgumentOutOfRangeException(nameof(format), format, "No such format.");
        try
        {
            return ReadAndBuild(binaryContent, format);
        }
        catch (SerializationException exception)
        {
            AppLog.Error("Failed to deserialize. Reason: " + exception.Message);
            throw;
        }
    }

    /// <summary>Finds the version without reading the document; -1 when there is none that a comma follows.</summary>
    public static int GetJSONVersion(string json)
    {
        var key = json.IndexOf(VersionKey, StringComparison.Ordinal);
        if (key < 0)
            return -1;
        var rest = json.AsSpan(key + VersionKey.Length);
        if (rest.IndexOf(',') is >= 0 and var end && int.TryParse(rest[..end], CultureInfo.InvariantCulture, out var version))
            return version;
        AppLog.Warning("The version of the document cannot be read.");
        return -1;
    }

    /// <summary>False when the file could not be written.</summary>
    public static bool ByteArrayToFile(string fileName, byte[] byteArray)
    {
        try
        {
            CreateFolderOf(fileName);
            File.WriteAllBytes(fileName, byteArray);
            return true;
        }
        catch (Exception exception)
        {
            Console.WriteLine("Exception caught in process: {0}", exception);
            return false;
        }
    }

    /// <summary>At any depth.</summary>
    public static int CountChildren(Transform tr) => tr.SelfAndDescendants().Count() - 1;

    private static void CreateFolderOf(string file) => Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);

    private static SceneObject ReadAndBuild(byte[] content, Format format)
    {
        try
        {
            var node = format == Format.Binary
                ? BinaryForm.Read(content)
                : new SerializableSceneObject(JSON.Deserialize(ToText(content)) as Dictionary<string, object?>);
            return node.DeserializeSceneObject();
        }
        catch (Exception exception) when (exception is InvalidDataException or FormatException or ArgumentException)
        {
            throw new SerializationException("The saved scene is damaged.", exception);
        }
    }

    private static string ToText(byte[] content)
    {
        using var reader = new StreamReader(new MemoryStream(content), Encoding.UTF8);
        return reader.ReadToEnd();
    }

    /// <summary>The bytes are made first, so that a record that fails leaves an earlier file whole.</summary>
    private static void WriteBinaryFile(string file, SerializableSceneObject node)
    {
        try
        {
            File.WriteAllBytes(file, BinaryForm.Write(node));
        }
        catch (SerializationException exception)
        {
            AppLog.Error("Failed to serialize. Reason: " + exception.Message, exception);
            throw;
        }
    }

    private static void WriteZipCopy(string file, string? zipFile)
    {
        if (!string.IsNullOrEmpty(zipFile))
            ZipTools.QuickCompress(file, zipFile);
    }
}
