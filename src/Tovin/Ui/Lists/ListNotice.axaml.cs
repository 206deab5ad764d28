using Avalonia.Controls;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>What stands in the place of a list's rows: that there are none, or that they have not come.</summary>
public partial class ListNotice : UserControl
{
    private Action? _tryAgain;
    private Lifetime? _waiting;

    public ListNotice()
    {
        InitializeComponent();
        _retry.Click += (_, _) => _tryAgain?.Invoke();
    }

    /// <summary>Without a text it takes no room.</summary>
    public void Show(string? textId)
    {
        _waiting?.End();
        if (_retry.IsFocused)
            this.GetVisualAncestors().OfType<Control>().FirstOrDefault(view => view is Menu or Popup)?.Focus(); // the button is about to go
        _retry.IsVisible = false;
        IsVisible = textId != null;
        LocText.Apply(_sentence, textId, null);
    }

    /// <summary>Says that the rows are on their way, once that takes long.</summary>
    public void ShowLoading(Lifetime screen)
    {
        _waiting?.End();
        _waiting = screen.Once(TimeSpan.FromSeconds(Form.QuietSeconds), () => Show("Global_Loading"));
    }

    public void ShowFailure(Action tryAgain, string textId = "Social_Error_Generic")
    {
        _waiting?.End();
        IsVisible = _retry.IsVisible = true;
        _tryAgain = tryAgain;
        TextLocalisation.SetId(_sentence, textId);
    }

    public void Hide() => Show(null);
}
