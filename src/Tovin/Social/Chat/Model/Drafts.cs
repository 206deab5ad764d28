using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>The unsent words of all chats. They outlast their screen and the program's end, in a file that only the user can read.</summary>
public sealed class Drafts : IAccountData
{
    private static readonly TimeSpan SaveDelay = TimeSpan.FromSeconds(1);

    private readonly Account _account;
    private readonly AuthManager _auth;
    private readonly bool _isDemo;
    private readonly string _folder = Path.Combine(AppPaths.data, "Drafts");
    private readonly Dictionary<int, Draft> _drafts = [];
    private Task _writing = Task.CompletedTask;
    private bool _isDirty;
    private bool _isRevoked;
    private bool _isForgotten;

    public Drafts(Account account, AuthManager auth)
    {
        (_account, _auth, _isDemo) = (account, auth, auth.isDemoSession);
        auth.onSessionRevoked.Listen(account.lifetime, () => _isRevoked = true);
        account.lifetime.OnEnd(SaveNow);
        Read();
    }

    private string file => Path.Combine(_folder, _account.storageName + ".json");

    public Task LoadAsync() => Task.CompletedTask;

    public Draft Of(int conversationId) =>
        _drafts.TryGetValue(conversationId, out var draft) ? draft : _drafts[conversationId] = new Draft(conversationId, _account, OnChanged);

    /// <summary>Who was signed out by the server in the middle of a sentence, or only visits the demo account, finds it again afterwards.</summary>
    public void Forget()
    {
        if (_isRevoked || (_auth.isDemoSession && !_isDemo))
            return;
        _drafts.Clear();
        _isDirty = true;
        SaveNow();
        _isForgotten = true;
    }

    private void OnChanged()
    {
        var wasDirty = _isDirty;
        _isDirty = true;
        if (_account.hasEnded)
            SaveNow(); // a message has arrived while the window was closing
        else if (!wasDirty)
            _account.lifetime.Once(SaveDelay, Save);
    }

    private void SaveNow()
    {
        Save();
        _writing.Wait();
    }

    /// <summary>A worker writes, because a disk may take its time.</summary>
    private void Save()
    {
        if (!_isDirty || _isForgotten)
            return;
        _isDirty = false;
        var records = _drafts.Values.Where(draft => !draft.isEmpty).Select(draft => draft.GetDataAsDic()).ToList();
        _writing = _writing.ContinueWith(_ => Write(records), TaskScheduler.Default);
    }

    private void Write(List<Dictionary<string, object?>> records)
    {
        try
        {
            if (records.Count > 0)
                SafeFile.Write(AppPaths.GetFile(_folder, file), JSON.Serialize(records));
            else if (File.Exists(file))
                File.Delete(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[Drafts] Not saved: " + error.Message);
        }
    }

    private void Read()
    {
        try
        {
            if (!File.Exists(file))
                return;
            foreach (var record in Answer.List(record => record)(JSON.Deserialize(File.ReadAllText(file))))
                Of(record.NeedId("conversation_id")).Restore(record);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException or InvalidCastException or OverflowException)
        {
            AppLog.Warning("[Drafts] Not read: " + error.Message);
        }
    }
}
