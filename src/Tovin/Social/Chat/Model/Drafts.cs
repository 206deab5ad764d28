/*
 * Keeps one Draft for each conversation, made when it is first asked for, and gives all of them
 * one DraftFile, which writes only those that are not empty.
 */
using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>The unsent words of all chats. They outlast their screen and the program's end.</summary>
public sealed class Drafts : IAccountData
{
    private readonly Account _account;
    private readonly DraftFile _file;
    private readonly Dictionary<int, Draft> _drafts = [];

    public Drafts(Account account, AuthManager auth)
    {
        _account = account;
        _file = new DraftFile(account, auth, ".json", "conversation_id", () => _drafts.Values.Where(draft => !draft.isEmpty).Select(draft => draft.GetDataAsDic()));
        // Needs _file to be set already, because Of passes it to each draft that it makes for a
        // stored record.
        _file.Read(record => Of(record.NeedId("conversation_id")).Restore(record));
    }

    public bool holdsDrafts => !_file.isEmpty;

    public Task LoadAsync() => Task.CompletedTask;

    public Draft Of(int conversationId) =>
        _drafts.TryGetValue(conversationId, out var draft) ? draft : _drafts[conversationId] = new Draft(conversationId, _account, _file);

    public void Forget() => _file.Forget();
}
