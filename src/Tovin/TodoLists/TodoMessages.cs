namespace Tovin.TodoLists;

/// <summary>What the user is told about a change that has no editor to say it in.</summary>
public static class TodoMessages
{
    public const string NetworkError = "PopupEditTodoItem_Error_Network";

    public static FailureSign ofChange { get; } = new() { textId = NetworkError };

    public static FailureSign ofOrder { get; } = new() { textId = "TodoLists_Error_Order" };

    public static FailureSign ofMissingView { get; } = new() { textId = "TodoLists_Error_MadeButNotShown" };
}
