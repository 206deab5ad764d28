using Tovin.Toolbox.Global;
using Tovin.Toolbox.Xml;

namespace Tovin.Toolbox.Builds;

/// <summary>The named settings of a build, from the XML document "BuildSettings". Without it there are none.</summary>
public static class ProjSettings
{
    public const string PLAYER_PREFS_PATH = "Builder.buildSettingsPath";

    private const string ResourceName = "BuildSettings";

    private static Dictionary<string, BuildVariable>? s_variables;

    /// <summary>Loaded at the first use.</summary>
    public static Dictionary<string, BuildVariable> Variables
    {
        get
        {
            if (s_variables is null)
                Load();
            return s_variables!;
        }
    }

    public static bool Load() => Replace(GlobalTools.LoadTextFile(ResourceName, ""));

    /// <summary>Replaces all variables; false when there is no such document.</summary>
    /// <param name="bFullPath">Whether the name is a full path or an address, instead of that of an installed or packaged file.</param>
    public static async Task<bool> Load(string sFilePath, bool bFullPath) =>
        Replace(bFullPath ? await GlobalTools.LoadTextFileAtFullPath(sFilePath) : GlobalTools.LoadTextFile(sFilePath, ""));

    /// <summary>Adds the variables of a document to those that are there.</summary>
    public static void LoadInitSettings(string? sFileContent) => ReadXml(sFileContent);

    /// <summary>A variable replaces an earlier one of its name. False for an empty text.</summary>
    public static bool ReadXml(string? sXml)
    {
        var reader = new XmlReader();
        if (!reader.Init(sXml))
            return false;
        while (reader.Read())
        {
            if (!reader.IsNodeElement() || reader.Name != BuildVariable.ElementName)
                continue;
            var variable = BuildVariable.Read(reader);
            Variables[variable.name] = variable;
        }
        reader.Close();
        return true;
    }

    /// <summary>Empty for an unknown name.</summary>
    public static string GetVariableValue(string sVariableName) => Variables.GetValueOrDefault(sVariableName)?.value ?? "";

    /// <exception cref="KeyNotFoundException">There is no such variable.</exception>
    public static void SetVariableValue(string sVariableName, string sValue) => Variables[sVariableName].value = sValue;

    public static bool GetBoolVariableValue(string sVariableName) => GlobalTools.ReadBool(GetVariableValue(sVariableName), false);

    public static void SetBoolVariableValue(string sVariableName, bool bValue) => SetVariableValue(sVariableName, bValue ? "true" : "false");

    public static bool IsReleaseBuild() => !GetBoolVariableValue("DEVELOPMENT_BUILD");

    public static string GetOwnerName() => GetVariableValue("OWNERNAME");

    public static string GetAppName() => GetVariableValue("APPNAME");

    public static string GetLibFolderName() => GetVariableValue("LIB_FOLDER");

    /// <summary>From the environment variable TOVIN_SECRET_KEY, never from the document, which anyone with the program can read.</summary>
    public static string GetSecretKey() => Environment.GetEnvironmentVariable("TOVIN_SECRET_KEY") ?? "";

    public static string GetiOSCameraDescription() => GetVariableValue("CAMERA_DESCRIPTION");

    public static string GetiOSLibraryDescription() => GetVariableValue("LIBRARY_DESCRIPTION");

    public static string GetiOSLocationDescription() => GetVariableValue("LOCATION_DESCRIPTION");

    public static string GetiOSBluetoothDescription() => GetVariableValue("BLUETOOTH_DESCRIPTION");

    private static bool Replace(string? xml)
    {
        s_variables = [];
        return ReadXml(xml);
    }
}
