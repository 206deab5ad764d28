namespace Tovin.Device;

/// <summary>
/// The system's key store; from the first secret that it does not take, the file, and then for good. One of the two holds
/// everything, so that an old secret never comes back.
/// </summary>
public sealed class DeviceSecureStore(ISecureStore system, FileSecureStore file) : ISecureStore
{
    private readonly Dictionary<string, string?> _known = [];
    private readonly Lock _gate = new();

    public string? Get(string key)
    {
        lock (_gate)
        {
            if (file.exists)
                return file.Get(key);
            try
            {
                return _known.TryGetValue(key, out var value) ? value : _known[key] = system.Get(key);
            }
            catch (SecureStoreException)
            {
                return null;
            }
        }
    }

    public void Set(string key, string value) => Change(key, value);

    public void Delete(string key) => Change(key, null);

    private void Change(string key, string? value)
    {
        lock (_gate)
        {
            _known[key] = value;
            if (!file.exists && SystemTakes(key, value))
                return;
            foreach (var (name, secret) in _known)
                Put(file, name, secret);
            _known.Clear();
        }
    }

    private bool SystemTakes(string key, string? value)
    {
        try
        {
            Put(system, key, value);
            return true;
        }
        catch (SecureStoreException)
        {
            return false;
        }
    }

    private static void Put(ISecureStore store, string key, string? value)
    {
        if (value == null)
            store.Delete(key);
        else
            store.Set(key, value);
    }
}
