using Avalonia.Controls;

namespace Tovin.TodoLists;

/// <summary>Stands in for lists or templates that have not come: on their way, or failed with a way to try again.</summary>
public partial class TodoLoadState : UserControl
{
    public TodoLoadState()
    {
        InitializeComponent();
        _failed.onActionClicked += () => AppManager.instance!.Run(() => AppManager.instance.userManager.FetchTodoListsAsync());
    }

    public void Show<T>(TodoStore<T> store) where T : TodoGroup
    {
        IsVisible = !store.isLoaded;
        _failed.IsVisible = store.hasFailed;
        _loading.IsVisible = IsVisible && !store.hasFailed;
    }
}
