using Tovin.Accounts;

namespace Tovin.Documents;

/// <summary>Documents in the order in which they first came.</summary>
public abstract class DocumentList<T>(Account account) : IAccountData where T : DocumentRecord
{
    private readonly List<T> _docList = [];
    private readonly Turns _turns = new();

    public IReadOnlyList<T> docList => _docList;

    /// <summary>A document has come or gone.</summary>
    public Signal onListChangedAction { get; } = new();

    /// <summary>The server has sent the list at least once; before that an empty one means nothing.</summary>
    public bool isKnown { get; private set; }

    /// <summary>A failure changes nothing.</summary>
    public async Task LoadAsync()
    {
        if (await _turns.ReadAsync(() => ReadAsync(account.lifetime.closing)) is { } list)
            Refresh(list);
    }

    /// <summary>Takes over a whole list of the server.</summary>
    public void Refresh(IEnumerable<T> list)
    {
        var kept = new HashSet<string?>();
        var hasChanged = false;
        foreach (var doc in list.Where(doc => doc.id != null))
        {
            kept.Add(doc.id);
            hasChanged |= Merge(doc);
        }
        hasChanged |= _docList.RemoveAll(doc => !kept.Contains(doc.id)) > 0;
        isKnown = true;
        if (hasChanged)
            onListChangedAction.Raise();
    }

    public T? GetDocumentFromId(string? id) => _docList.Find(doc => doc.id == id);

    public void UpdateOrAddDocument(T doc)
    {
        _turns.NoteChange();
        if (Merge(doc))
            onListChangedAction.Raise();
    }

    public void RemoveDocument(T doc)
    {
        _turns.NoteChange();
        if (_docList.Remove(doc))
            onListChangedAction.Raise();
    }

    protected abstract Task<List<T>?> ReadAsync(CancellationToken cancellation);

    /// <summary>True for a new one.</summary>
    private bool Merge(T doc)
    {
        var known = GetDocumentFromId(doc.id);
        if (known == null)
            _docList.Add(doc);
        else
            known.UpdateData(doc.data);
        return known == null;
    }
}

/// <summary>The user's own documents, personal and about the campus.</summary>
public sealed class UserDocuments(Account account) : DocumentList<UserDocument>(account)
{
    /// <summary>The name, with a number behind it when another document than the edited one has it.</summary>
    public string MakeUniqueDocName(string name, UserDocument? edited)
    {
        var taken = docList.Where(doc => doc.id != edited?.id).Select(doc => doc.name).ToHashSet();
        var free = name;
        for (var number = 2; taken.Contains(free); number++)
            free = $"{name} ({number})";
        return free;
    }

    protected override Task<List<UserDocument>?> ReadAsync(CancellationToken cancellation) => new WebServiceApiDocumentGetList().ReadAsync(cancellation);
}

/// <summary>The documents of the user's establishment.</summary>
public sealed class EstablishmentDocuments(Account account) : DocumentList<EstablishmentDocument>(account)
{
    protected override Task<List<EstablishmentDocument>?> ReadAsync(CancellationToken cancellation) =>
        new WebServiceApiEstablishmentsGetMyDocuments().ReadAsync(cancellation);
}
