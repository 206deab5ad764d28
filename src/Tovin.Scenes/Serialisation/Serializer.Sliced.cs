using System.Collections;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Debugging;
using Tovin.Toolbox.Slicing;

namespace Tovin.Scenes.Serialisation;

public static partial class Serializer
{
    /// <summary>Saves like <see cref="Serialize"/>, as a routine that spreads the work over frames.</summary>
    /// <param name="asyncParameter">Nodes or milliseconds a frame; with 0 the work never pauses.</param>
    public static IEnumerator SerializeAsync(string sFilePath, SceneObject objectToSerialize, AsyncMethod asyncMethod, int asyncParameter,
        Format format, ReportProgress? reportProgressCallback = null, string? sZipFilePath = null)
    {
        yield return Report("CountObject", 0);
        var childCount = CountChildren(objectToSerialize.transform);
        yield return Report("ObjectToSerialize", 0, prefix: $"{childCount} ");

        CreateFolderOf(sFilePath);
        var node = new SerializableSceneObject();
        var regulator = Pace.StartRegulator(asyncMethod, asyncParameter);
        yield return node.SerializableSceneObjectASync(objectToSerialize, asyncMethod, asyncParameter, regulator, childCount, 0, reportProgressCallback);
        yield return Report("SerializeSucessfull", 0.5f);

        if (format == Format.Json)
        {
            yield return node.ExportData(async: true, asyncMethod, regulator, childCount, asyncParameter, 0, reportProgressCallback);
            var text = JSON.Serialize(node.exportedResult);
            yield return Report("ToJson", 1);
            yield return Report("WriteFile", 1);
            File.WriteAllText(sFilePath, text);
            yield return Report("WriteFileSucess", 1);
        }
        else if (format == Format.Binary)
        {
            yield return Report("ToBinary", 0.5f);
            WriteBinaryFile(sFilePath, node);
            yield return Report("ToBinarySucess", 1);
        }
        WriteZipCopy(sFilePath, sZipFilePath);
        regulator?.Destroy();

        IEnumerator Report(string text, float progress, string prefix = "")
        {
            if (reportProgressCallback?.Invoke(prefix + SerializerTexts.Get(text), progress) is { } reporting)
                yield return reporting;
        }
    }

    /// <summary>Loads as a routine that spreads the work over frames. The tree stays inactive until it is whole.</summary>
    /// <param name="goResult">Given the root, or null when the JSON holds no tree.</param>
    /// <param name="stepResult">
    /// Needed for JSON. Given each finished object and array with the document's version, it answers what takes their place:
    /// the value itself, or for nodes the result of <see cref="SerializableSceneObject.CreateSceneObject"/>, which checks and repairs them.
    /// </param>
    /// <param name="completion">Given the share of the JSON text that is read.</param>
    public static IEnumerator DeserializeASync(byte[] binaryContent, AsyncMethod asyncMethod, int asyncParam, Format format,
        Action<SceneObject?>? goResult, Func<object?, int, object?>? stepResult = null, Action<float>? completion = null)
    {
        if (format == Format.Binary && binaryContent.Length > 0)
            yield return LoadBinary(binaryContent, asyncMethod, asyncParam, goResult);
        else if (format == Format.Json)
            yield return LoadJson(ToText(binaryContent), asyncMethod, asyncParam, goResult, stepResult, completion);
    }

    private static IEnumerator LoadBinary(byte[] bytes, AsyncMethod asyncMethod, int asyncParam, Action<SceneObject?>? goResult)
    {
        var node = new SerializableSceneObject();
        yield return new Pace(asyncMethod, asyncParam, Pace.StartRegulator(asyncMethod, asyncParam)).Spread(BinaryForm.ReadSteps(bytes, node), 0);
        yield return Build(node, asyncMethod, asyncParam, goResult);
    }

    private static IEnumerator LoadJson(string text, AsyncMethod asyncMethod, int asyncParam,
        Action<SceneObject?>? goResult, Func<object?, int, object?>? stepResult, Action<float>? completion)
    {
        ArgumentNullException.ThrowIfNull(stepResult);
        var version = GetJSONVersion(text);
        var made = new List<SceneObject>();
        object? root = null;
        try
        {
            yield return JSON.DeserializeASync(text, (JSON.AsyncMethod)asyncMethod, asyncParam, value => root = value, Map, completion);
        }
        finally
        {
            SerializerVersionTools.ClearVersionToolsInstances();
        }

        if (root is SceneObject go)
        {
            go.SetActive(true);
            goResult?.Invoke(go);
        }
        else if (root is Dictionary<string, object?> map)
        {
            var node = new SerializableSceneObject();
            yield return EndSlice(asyncMethod, asyncParam);
            yield return node.SerializableFromDicASync(map, asyncMethod, asyncParam, 0);
            yield return Build(node, asyncMethod, asyncParam, goResult);
        }
        else
        {
            AppLog.Error("DeserializeASync failed! json " + text);
            made.ForEach(SceneElement.DestroyImmediate);
            goResult?.Invoke(null);
        }

        object? Map(object? value)
        {
            var mapped = stepResult(value, version);
            if (mapped is SceneObject part)
                made.Add(part);
            return mapped;
        }
    }

    /// <summary>Each stage has a budget of its own: two must not be spent in one frame.</summary>
    private static IEnumerator EndSlice(AsyncMethod asyncMethod, int asyncParam)
    {
        if (asyncMethod == AsyncMethod.TaskRegulator && asyncParam > 0)
            yield return null;
    }

    private static IEnumerator Build(SerializableSceneObject node, AsyncMethod asyncMethod, int asyncParam, Action<SceneObject?>? goResult)
    {
        yield return EndSlice(asyncMethod, asyncParam);
        yield return node.DeserializeSceneObjectASync(asyncMethod, asyncParam, null, 0, null, goResult);
        AppLog.Info($"\"{node.name}\" is loaded.");
        MemoryLeak.ShowUsedMemory();
    }
}
