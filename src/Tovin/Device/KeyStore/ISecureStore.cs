namespace Tovin.Device;

/// <summary>Keeps short secrets, such as the tokens of a session, where no other user of the computer finds them.</summary>
public interface ISecureStore
{
    /// <summary>The value, null when there is none.</summary>
    string? Get(string key);

    void Set(string key, string value);

    void Delete(string key);
}
