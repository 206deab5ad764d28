namespace Tovin.Accounts;

/// <summary>
/// Keeps words that the server does not have yet beyond the program's end, in a file that only the user can read. The same
/// person may write in a second window: each of the two changes in the file only what has changed in it.
/// </summary>
public sealed class DraftFile
{
    private static readonly TimeSpan SaveDelay = TimeSpan.FromSeconds(1);

    private readonly Account _account;
    private readonly AuthManager _auth;
    private readonly bool _isDemo;
    private readonly string _folder = Path.Combine(AppPaths.data, "Drafts");
    private readonly string _file;
    private readonly string _idKey;
    private readonly Func<IEnumerable<Dictionary<string, object?>>> _collect;

    /// <summary>What this window has read or written last, as texts by id.</summary>
    private Dictionary<string, string> _known = [];

    private Task _writing = Task.CompletedTask;
    private bool _isDirty;
    private bool _isRevoked;
    private bool _isForgotten;
    private bool _hasFailed;

    /// <param name="ending">Follows the user's name, and tells the file from their others.</param>
    /// <param name="idKey">Where a record says to which talk it belongs.</param>
    /// <param name="collect">What there is to keep. With nothing there is no file.</param>
    public DraftFile(Account account, AuthManager auth, string ending, string idKey, Func<IEnumerable<Dictionary<string, object?>>> collect)
    {
        (_account, _auth, _isDemo, _idKey, _collect) = (account, auth, auth.isDemoSession, idKey, collect);
        _file = Path.Combine(_folder, account.storageName + ending);
        auth.onSessionRevoked.Listen(account.lifetime, () => _isRevoked = true);
        account.lifetime.OnEnd(SaveNow);
    }

    public bool isEmpty => !_collect().Any();

    public void Read(Action<Dictionary<string, object?>> restore)
    {
        try
        {
            _known = ReadStored();
            _known.Values.SelectMany(ToRecords).ToList().ForEach(restore);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or FormatException or InvalidCastException or OverflowException)
        {
            AppLog.Warning("[Drafts] Not read: " + error.Message);
        }
    }

    /// <summary>There is something else to keep.</summary>
    public void SetDirty()
    {
        if (_isForgotten)
            return; // the file may be that of the next sign-in by now
        var wasDirty = _isDirty;
        _isDirty = true;
        if (_account.hasEnded)
            SaveNow(); // a message has arrived while the window was closing
        else if (!wasDirty)
            _account.lifetime.Once(SaveDelay, Save);
    }

    /// <summary>A message has left or arrived. After a crash a moment later it must be neither gone nor back in the input.</summary>
    public void SaveAtOnce()
    {
        SetDirty();
        Save();
    }

    /// <summary>Who was signed out by the server in the middle of a sentence, or only visits the demo account, finds it again afterwards.</summary>
    public void Forget()
    {
        if (_auth.isDemoSession && !_isDemo)
            _auth.onOwnerSignedOut += Erase;
        else if (!_isRevoked)
            Erase();
    }

    private void Erase()
    {
        _isDirty = _isForgotten = true;
        SaveNow();
    }

    private void SaveNow()
    {
        _writing.Wait();
        _isDirty |= _hasFailed; // there may be room on the disk by now
        Save();
        _writing.Wait();
    }

    /// <summary>A worker writes, because a disk may take its time.</summary>
    private void Save()
    {
        if (!_isDirty)
            return;
        _isDirty = false;
        List<Dictionary<string, object?>> records = _isForgotten ? [] : [.. _collect()];
        _writing = _writing.ContinueWith(_ => Write(records), TaskScheduler.Default);
    }

    private void Write(List<Dictionary<string, object?>> records)
    {
        try
        {
            using var turn = SafeFile.TakeTurn();
            var mine = ToTexts(records);
            var kept = _isForgotten && ProgramCopy.isAlone ? [] : ReadStored();
            foreach (var id in mine.Keys.Union(_known.Keys).Where(id => mine.GetValueOrDefault(id) != _known.GetValueOrDefault(id)))
            {
                if (mine.TryGetValue(id, out var text))
                    kept[id] = text;
                else if (!_isForgotten || kept.GetValueOrDefault(id) == _known[id]) // else the other window has written more since
                    kept.Remove(id);
            }
            if (kept.Count > 0)
                SafeFile.Write(AppPaths.GetFile(_folder, _file), JSON.Serialize(kept.Values.SelectMany(ToRecords).ToList()));
            else if (File.Exists(_file))
                File.Delete(_file);
            (_known, _hasFailed) = (mine, false);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            _hasFailed = true;
            AppLog.Warning("[Drafts] Not saved: " + error.Message);
        }
    }

    /// <summary>Of a damaged file this window knows what it has read or written itself.</summary>
    private Dictionary<string, string> ReadStored()
    {
        try
        {
            return File.Exists(_file) ? ToTexts(ToRecords(SafeFile.Read(_file))) : [];
        }
        catch (Exception error) when (error is FormatException or InvalidCastException or OverflowException)
        {
            AppLog.Warning("[Drafts] Damaged: " + error.Message);
            return new(_known);
        }
    }

    private static List<Dictionary<string, object?>> ToRecords(string text) => Answer.List(record => record)(JSON.Deserialize(text));

    /// <summary>The records of one talk belong together.</summary>
    private Dictionary<string, string> ToTexts(List<Dictionary<string, object?>> records) =>
        records.GroupBy(record => $"{DicTools.GetValue(record, _idKey)}").ToDictionary(talk => talk.Key, talk => JSON.Serialize(talk.ToList()));
}
