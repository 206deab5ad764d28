using System.Runtime.Versioning;
using System.Security.AccessControl;
using System.Security.Principal;

namespace Tovin.Device;

/// <summary>A file that only its owner can read, for computers without a key store.</summary>
public sealed class FileSecureStore : ISecureStore
{
    private readonly string _file = AppPaths.GetFile(AppPaths.data, "Keys/keys.json");
    private Dictionary<string, object?>? _values;

    public bool exists => _values != null || File.Exists(_file);

    public string? Get(string key) => DicTools.GetValueString(Read(), key);

    public void Set(string key, string value)
    {
        if (Get(key) == value)
            return;
        Read()[key] = value;
        Write();
    }

    public void Delete(string key)
    {
        if (Read().Remove(key) || !File.Exists(_file))
            Write();
    }

    private Dictionary<string, object?> Read()
    {
        if (_values != null)
            return _values;
        try
        {
            _values = File.Exists(_file) ? JSON.Deserialize(SafeFile.Read(_file)) as Dictionary<string, object?> : null;
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            AppLog.Error("The file of keys cannot be read; the user has to sign in again.", error);
        }
        return _values ??= [];
    }

    /// <summary>A full disk must not end a session that works: the keys then last as long as the program runs.</summary>
    private void Write()
    {
        try
        {
            if (OperatingSystem.IsWindows())
                CloseToOthers(Path.GetDirectoryName(_file)!);
            Replace(JSON.Serialize(_values));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Error("The keys could not be saved.", error);
        }
    }

    /// <summary>Without room for a second file it is written over: whoever has signed out must not be signed in at the next start.</summary>
    private void Replace(string text)
    {
        try
        {
            SafeFile.Write(_file, text);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException && File.Exists(_file))
        {
            File.WriteAllText(_file, text);
        }
    }

    [SupportedOSPlatform("windows")]
    private static void CloseToOthers(string folder)
    {
        var rights = new DirectorySecurity();
        rights.SetAccessRuleProtection(isProtected: true, preserveInheritance: false);
        rights.AddAccessRule(new FileSystemAccessRule(
            WindowsIdentity.GetCurrent().User!, FileSystemRights.FullControl,
            InheritanceFlags.ContainerInherit | InheritanceFlags.ObjectInherit, PropagationFlags.None, AccessControlType.Allow));
        new DirectoryInfo(folder).SetAccessControl(rights);
    }
}
