using Avalonia.Controls;

namespace Tovin.Social;

/// <summary>What stands in the place of a list's rows: that there are none, or that they have not come.</summary>
public partial class ListNotice : UserControl
{
    private Action? _tryAgain;

    public ListNotice()
    {
        InitializeComponent();
        _retry.Click += (_, _) => _tryAgain?.Invoke();
    }

    /// <summary>Without a text it takes no room.</summary>
    public void Show(string? textId)
    {
        _retry.IsVisible = false;
        IsVisible = textId != null;
        LocText.Apply(_sentence, textId, null);
    }

    public void ShowFailure(Action tryAgain)
    {
        IsVisible = _retry.IsVisible = true;
        _tryAgain = tryAgain;
        TextLocalisation.SetId(_sentence, "Social_Error_Generic");
    }

    public void Hide() => Show(null);
}
