/*
 * Exercises a store for secrets that uses the key store of the system and turns to a file when
 * that refuses. Each Start builds a new store over the same keyring, as a new start of the program
 * would, and the keyring can be locked in between. The file lies on the disk and is shared, so it
 * is deleted before and after each test.
 */
namespace Tovin.Tests.Device;

public sealed class DeviceSecureStoreTests : IDisposable
{
    private readonly Keyring _system = new();

    public DeviceSecureStoreTests() => Dispose();

    public void Dispose() => File.Delete(AppPaths.GetFile(AppPaths.data, "Keys/keys.json"));

    [Fact]
    public void Secrets_move_to_the_file_for_good_once_the_key_store_refuses_one()
    {
        var store = Start();
        store.Set("a", "1");
        store.Set("b", "1");
        Assert.Equal("1", Start().Get("a"));
        Assert.False(new FileSecureStore().exists);

        // The refused write must also carry "a" into the file, though the keyring no longer gives
        // it out.
        _system.isLocked = true;
        store.Set("b", "2");
        Assert.Equal(("1", "2"), (store.Get("a"), store.Get("b")));

        _system.isLocked = false; // with the old secrets
        // The keyring still holds "1" for b. Reading "2" shows that the file has precedence over
        // it after a new start.
        store = Start();
        Assert.Equal(("1", "2"), (store.Get("a"), store.Get("b")));
        store.Delete("b");
        Assert.Null(Start().Get("b"));
    }

    [Fact]
    public void A_key_store_that_is_locked_at_the_start_gives_nothing_and_keeps_what_it_has()
    {
        Start().Set("a", "1");
        _system.isLocked = true;
        Assert.Null(Start().Get("a"));

        _system.isLocked = false;
        Assert.Equal("1", Start().Get("a"));
    }

    private DeviceSecureStore Start() => new(_system, new FileSecureStore());

    private sealed class Keyring : ISecureStore
    {
        private readonly MemorySecureStore _values = new();

        public bool isLocked { get; set; }

        /// <summary>
        /// Get, Set and Delete all pass through here, so a lock makes each of them throw while the
        /// values stay in _values for later.
        /// </summary>
        private MemorySecureStore values => isLocked ? throw new SecureStoreException(new TimeoutException()) : _values;

        public string? Get(string key) => values.Get(key);

        public void Set(string key, string value) => values.Set(key, value);

        public void Delete(string key) => values.Delete(key);
    }
}
