using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Calendar;

/// <summary>Stands in for the tags while they have not come: an empty list would take them off the events.</summary>
public class TagsLoadingView : StackPanel
{
    private readonly MessageLine _state = new();
    private readonly Button _retryButton = new() { HorizontalAlignment = HorizontalAlignment.Stretch };

    public TagsLoadingView()
    {
        (Spacing, IsVisible) = (12, false);
        TextLocalisation.SetId(_retryButton, "PopupTags_Retry");
        Children.AddRange([_state, _retryButton]);
    }

    /// <summary>Does something once the tags are there, at once if they are.</summary>
    public void WhenLoaded(Lifetime lifetime, Action show)
    {
        var tags = AppManager.instance!.userManager.tags;
        _retryButton.Click += (_, _) => lifetime.Run(LoadAsync);
        lifetime.Run(LoadAsync);

        async Task LoadAsync()
        {
            if (!tags.isLoaded)
            {
                (IsVisible, _retryButton.IsVisible) = (true, false);
                _state.Show("PopupTags_Loading", "info");
                await tags.FetchTagsAsync();
            }
            if (lifetime.hasEnded)
                return;
            IsVisible = _retryButton.IsVisible = !tags.isLoaded;
            if (tags.isLoaded)
                show();
            else
                _state.Show("Global_Error");
        }
    }
}
