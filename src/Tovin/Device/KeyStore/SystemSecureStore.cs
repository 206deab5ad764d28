using KeySharp;

namespace Tovin.Device;

/// <summary>
/// The key store of the operating system. It belongs to somebody else: it may be missing, locked or stuck, and then it is
/// left alone for the rest of the run, so that nobody waits or is asked for a password again and again.
/// </summary>
public sealed class SystemSecureStore : ISecureStore
{
    private const string Package = "com.brackwater.tovin";
    private const string Service = "Tovin";
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    private Exception? _failure;

    public string? Get(string key) => Ask(() => Keyring.GetPassword(Package, Service, key));

    public void Set(string key, string value) => Ask(() =>
    {
        Keyring.SetPassword(Package, Service, key, value);
        return null;
    });

    public void Delete(string key) => Ask(() =>
    {
        Keyring.DeletePassword(Package, Service, key);
        return null;
    });

    /// <exception cref="SecureStoreException">The key store cannot be used.</exception>
    private string? Ask(Func<string?> question)
    {
        if (_failure != null)
            throw new SecureStoreException(_failure);
        try
        {
            return Task.Run(() => AskNow(question)).WaitAsync(Patience).GetAwaiter().GetResult();
        }
        catch (Exception error) when (error is KeyringException or DllNotFoundException or TimeoutException or InvalidOperationException)
        {
            _failure = error;
            throw new SecureStoreException(error);
        }
    }

    private static async Task<string?> AskNow(Func<string?> question)
    {
        // Asked anew each time, because the user may lock the key store whenever he likes.
        if (OperatingSystem.IsLinux() && !await LinuxDesktop.IsKeyStoreOpenAsync())
            throw new InvalidOperationException("The key store is missing or locked.");
        try
        {
            return question();
        }
        catch (KeyringException error) when (error.Type is ErrorType.NotFound or ErrorType.NoError) // a deletion ends with "no error"
        {
            return null;
        }
    }
}

/// <summary>The system's key store cannot be used.</summary>
public sealed class SecureStoreException(Exception reason) : Exception(reason.Message, reason);
