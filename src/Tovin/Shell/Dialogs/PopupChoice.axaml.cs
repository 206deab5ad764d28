using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin;

/// <summary>One choice out of a list, confirmed by the button or, where one tap is enough, by the tap.</summary>
public partial class PopupChoice : Popup
{
    private Action<int, string>? _onValidChoice;

    public PopupChoice()
    {
        InitializeComponent();
        _valid.Click += (_, _) => Validate();
    }

    /// <param name="numChoice">The choice that is on at the start; -1 for none.</param>
    /// <param name="onValidChoice">Gets the index and the text. Leaving the popup any other way calls nothing.</param>
    /// <param name="validOnChoice">Whether a tap on a choice is the answer.</param>
    public void Init(string title, string? body, IReadOnlyList<string> choices, int numChoice, Action<int, string> onValidChoice, bool validOnChoice)
    {
        SetTitle(title.TrimEnd(' ', '\u00a0', ':'));
        _body.Text = body;
        _body.IsVisible = !string.IsNullOrEmpty(body);
        _onValidChoice = onValidChoice;
        _valid.IsVisible = !validOnChoice;
        _choices.ArrowsChoose = !validOnChoice;
        _choices.Children.Clear();
        for (var i = 0; i < choices.Count; i++)
        {
            var radio = new SkinnedToggleRadio { id = i.ToString(), Content = choices[i], IsChecked = i == numChoice };
            if (validOnChoice)
                radio.Click += (_, _) => Validate();
            _choices.Children.Add(radio);
        }
        TakeFocus();
    }

    protected override IInputElement? FirstFocus() =>
        Radios.FirstOrDefault(radio => radio.IsChecked == true) ?? Radios.FirstOrDefault();

    private IEnumerable<SkinnedToggleRadio> Radios => _choices.Children.Cast<SkinnedToggleRadio>();

    private void Validate()
    {
        if (Radios.FirstOrDefault(radio => radio.IsChecked == true) is not { } chosen)
            return;
        _onValidChoice?.Invoke(int.Parse(chosen.id!), (string)chosen.Content!);
        ClosePopup();
    }
}
