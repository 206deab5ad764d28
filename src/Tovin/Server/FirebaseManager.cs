using System.Security.Cryptography;

namespace Tovin.Server;

/// <summary>How the server's pushes find this device.</summary>
public sealed class FirebaseManager
{
    private const string DeviceIdKey = "device_id";

    /// <summary>Opens the push channel; made anew at each start and never stored.</summary>
    public string fcmToken { get; } = RandomNumberGenerator.GetHexString(64, lowercase: true);

    /// <summary>Stays the same for this installation.</summary>
    public string deviceId
    {
        get
        {
            if (PlayerPrefs.GetString(DeviceIdKey) is { Length: > 0 } stored)
                return stored;
            var made = Guid.NewGuid().ToString("N");
            PlayerPrefs.SetString(DeviceIdKey, made);
            PlayerPrefsExt.SetDirty();
            return made;
        }
    }
}
