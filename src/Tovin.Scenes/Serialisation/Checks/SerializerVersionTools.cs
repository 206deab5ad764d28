using Tovin.Foundation;

namespace Tovin.Scenes.Serialisation;

/// <summary>Brings a saved node up to the current version and checks it: what is damaged is repaired or removed, and reported.</summary>
public abstract class SerializerVersionTools
{
    public enum DataError
    {
        None, Unknown, CorruptedComponent, CorruptedChild, CorruptedTransform, NoVertices, FloatNaNOrInfinity, MissingPointerKey,
        CorruptedPalette, CantDesequentialize, ColorCount, missingNormals, NoMeshTriangles, CorruptedTriangles, NoVersionNumber,
        NormalsCount, CorruptedVertices, NoAStar, AStarFlagID, CorruptedAStarFlag, AStarFlagPosition, CorruptedAStarSpace,
    }

    /// <summary>One finding, with a copy of the JSON object that it is about.</summary>
    public readonly record struct Error(string? message, Dictionary<string, object?>? faultyJson, DataError errorType, bool isFixed)
    {
        public Dictionary<string, object?>? faultyJson { get; } = (Dictionary<string, object?>?)JSON.Deserialize(JSON.Serialize(faultyJson));
    }

    public const int CURRENT_JSON_VERSION = 2;

    private static readonly Dictionary<int, SerializerVersionTools> s_VersionToolInstances = [];

    // The findings about one object share its copy until it is changed: a mesh can have as many findings as numbers.
    private readonly Dictionary<Dictionary<string, object?>, Error> _firstFindings = [];

    /// <summary>Of the current node only.</summary>
    public List<Error> dataSanitizationErrors { get; } = [];

    public List<Error> versionUpdateErrors { get; } = [];

    protected Dictionary<string, object?> jsonData { get; private set; } = [];

    protected bool ignoreChildren { get; private set; }

    /// <summary>Gives the node to use. One without a version, or of a later one, is not checked.</summary>
    /// <param name="version">Null to take it from the node.</param>
    /// <exception cref="NotSupportedException">The version is too old to be upgraded.</exception>
    public static Dictionary<string, object?> SanitizedUpgradeToCurrentVersion(
        Dictionary<string, object?> data, out List<Error> errors, int? version = null, bool ignoreChildren = false)
    {
        errors = [];
        var from = version ?? DicTools.GetValueInt32(data, "jsonVersion", -1);
        if (from == -1)
        {
            errors.Add(new Error("No version info", data, DataError.NoVersionNumber, isFixed: false));
            return data;
        }

        var copy = new Dictionary<string, object?>(data);
        if (from == CURRENT_JSON_VERSION)
            errors.AddRange(GetCurrentVersionTools(copy, ignoreChildren).Sanitize(data));
        for (var reached = from; reached < CURRENT_JSON_VERSION; reached++)
        {
            var tools = GetVersionToolsInstance(reached + 1, copy, ignoreChildren);
            tools.UpdateFromPreviousVersion();
            errors.AddRange(tools.versionUpdateErrors);
            errors.AddRange(tools.Sanitize(data));
        }
        return copy;
    }

    /// <exception cref="NotSupportedException">There are no tools for that version.</exception>
    public static SerializerVersionTools GetVersionToolsInstance(int version, Dictionary<string, object?> data, bool ignoreChildren)
    {
        if (!s_VersionToolInstances.TryGetValue(version, out var tools))
        {
            tools = version == 2 ? new SerializerVersion2Tools() : throw new NotSupportedException($"There are no tools for version {version}.");
            s_VersionToolInstances[version] = tools;
        }
        tools.ignoreChildren = ignoreChildren;
        tools.SetData(data);
        return tools;
    }

    public static SerializerVersionTools GetCurrentVersionTools(Dictionary<string, object?> data, bool ignoreChildren) =>
        GetVersionToolsInstance(CURRENT_JSON_VERSION, data, ignoreChildren);

    public static void ClearVersionToolsInstances() => s_VersionToolInstances.Clear();

    /// <summary>Turns to another node, and forgets the findings about the last one.</summary>
    public void SetData(Dictionary<string, object?> jsonData)
    {
        this.jsonData = jsonData;
        dataSanitizationErrors.Clear();
        versionUpdateErrors.Clear();
        _firstFindings.Clear();
    }

    public abstract void SanitizeData();

    public abstract void UpdateFromPreviousVersion();

    protected void Report(string? text, Dictionary<string, object?> about, DataError type, Exception? cause = null)
    {
        if (cause is not null)
            AppLog.Error(text ?? "A check of a saved object failed.", cause);
        if (!_firstFindings.TryGetValue(about, out var finding))
            _firstFindings[about] = finding = new Error(text, about, type, isFixed: false);
        dataSanitizationErrors.Add(finding with { message = text, errorType = type, isFixed = IsRepaired(type) });
    }

    /// <summary>Writes a repaired list back.</summary>
    protected void Store<T>(Dictionary<string, object?> dic, string key, T[] values) where T : struct
    {
        dic[key] = values.ToObjectsList();
        _firstFindings.Remove(dic);
    }

    private static bool IsRepaired(DataError type) => type is not (DataError.Unknown or DataError.CorruptedChild or DataError.NoVertices
        or DataError.missingNormals or DataError.NoMeshTriangles or DataError.NoVersionNumber);

    private List<Error> Sanitize(Dictionary<string, object?> original)
    {
        try
        {
            SanitizeData();
        }
        catch (Exception exception)
        {
            Report("Unhandled crash during sanitization", original, DataError.Unknown, exception);
        }
        return dataSanitizationErrors;
    }
}
