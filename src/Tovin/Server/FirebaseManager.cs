using System.Security.Cryptography;

namespace Tovin.Server;

/// <summary>How the server's pushes find this device.</summary>
public sealed class FirebaseManager
{
    /// <summary>Opens the push channel; made anew at each start and never stored.</summary>
    public string fcmToken { get; } = RandomNumberGenerator.GetHexString(64, lowercase: true);

    /// <summary>Stays the same for this installation.</summary>
    public string deviceId
    {
        get
        {
            if (PlayerPrefs.GetString(deviceIdKey) is { Length: > 0 } stored)
                return stored;
            var made = Guid.NewGuid().ToString("N");
            PlayerPrefs.SetString(deviceIdKey, made);
            PlayerPrefsExt.SetDirty();
            return made;
        }
    }

    /// <summary>A device has one user and one channel, so a second window is a device of its own.</summary>
    private static string deviceIdKey => ProgramCopy.number == 1 ? "device_id" : $"device_id_{ProgramCopy.number}";
}
