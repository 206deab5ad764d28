namespace Tovin.Accounts;

/// <summary>
/// Something that a feature keeps for the signed-in user. Each account gets a new one and drops it at its end, so there is
/// nothing to empty. What it starts or must save it gives to the account's lifetime.
/// </summary>
public interface IAccountData
{
    /// <summary>Fetches it after the sign-in, side by side with all others. Screens may open before it has come.</summary>
    Task LoadAsync();

    /// <summary>Words of the user that are on this computer only, and that the sign-out erases.</summary>
    bool holdsDrafts => false;

    /// <summary>The user has left the account, not only the program: takes from the device what must not stay there.</summary>
    void Forget()
    {
    }
}

/// <summary>One user's stay in the program, from the sign-in to the sign-out, the demo switch or the program's end.</summary>
/// <param name="userId">0 while nobody is signed in.</param>
/// <param name="makers">How each kind of data is made.</param>
public sealed class Account(int userId, IReadOnlyDictionary<Type, Func<Account, IAccountData>> makers)
{
    private readonly Dictionary<Type, IAccountData> _data = [];

    public int userId { get; } = userId;

    public Lifetime lifetime { get; } = new();

    /// <summary>The order of the changes that the user makes.</summary>
    public Turns turns { get; } = new();

    /// <summary>How the ticks and switches stand that the server does not have yet.</summary>
    internal Dictionary<object, bool> presses { get; } = [];

    /// <summary>What is asked after every wait: an answer for an account that has ended is for nobody.</summary>
    public bool hasEnded => lifetime.hasEnded;

    /// <summary>Every first fetch has ended, well or not.</summary>
    public bool isLoaded { get; private set; }

    public Signal onLoaded { get; } = new();

    /// <inheritdoc cref="IAccountData.holdsDrafts"/>
    public bool holdsDrafts => _data.Values.Any(data => data.holdsDrafts);

    /// <summary>The name of this user's folders. Another server may have given the same number to somebody else.</summary>
    public string storageName { get; } = $"u{userId}{Settings.serverSuffix}";

    /// <summary>The key of a preference that belongs to this user.</summary>
    public string KeyOf(string name) => $"{name}_{storageName}";

    /// <summary>Whose <see cref="storageName"/> this is; none for a user of another server.</summary>
    internal static int? UserIdOf(string storageName) =>
        storageName.EndsWith(Settings.serverSuffix, StringComparison.Ordinal) && int.TryParse(storageName[1..^Settings.serverSuffix.Length], out var id)
            ? id
            : null;

    public T Get<T>() where T : IAccountData => (T)Get(typeof(T));

    internal async Task LoadAsync()
    {
        await Task.WhenAll(makers.Keys.Select(LoadAsync).ToList());
        isLoaded = true;
        if (!hasEnded)
            onLoaded.Raise();
    }

    internal void Forget()
    {
        foreach (var data in _data.Values.ToList())
            UnexpectedErrors.Guard(data.Forget);
    }

    private IAccountData Get(Type type) => _data.TryGetValue(type, out var data) ? data : _data[type] = makers[type](this);

    private async Task LoadAsync(Type type)
    {
        try
        {
            await Get(type).LoadAsync();
        }
        catch (Exception error)
        {
            if (!(hasEnded && error is OperationCanceledException))
                UnexpectedErrors.Report(error); // one part that does not load must not keep the user from the others
        }
    }
}
