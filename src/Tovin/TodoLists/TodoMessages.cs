using Tovin.Accounts;

namespace Tovin.TodoLists;

/// <summary>What the user is told about a change that has no editor to say it in.</summary>
public static class TodoMessages
{
    public const string NetworkError = "PopupEditTodoItem_Error_Network";
    public const string OrderError = "TodoLists_Error_Order";

    /// <summary>Waits for a change and says so when it has failed, also when its view has closed meanwhile.</summary>
    public static async Task<bool> TellFailureAsync(this Task<bool> change, Account account, string textId = NetworkError)
    {
        var isSaved = await change;
        if (!isSaved && !account.hasEnded)
            AppManager.instance!.popupManager.Tell(null, L.Get(textId));
        return isSaved;
    }
}
