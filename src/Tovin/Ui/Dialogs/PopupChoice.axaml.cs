using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>A choice out of a list, confirmed by the button or, where one tap is enough, by the tap.</summary>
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
        if (_body.IsVisible)
            _body.BringIntoView(); // where both don't fit, the question comes before its answers
    }

    /// <summary>Any number of choices, confirmed by the button.</summary>
    /// <param name="onValidChoices">Gets the indexes in the order of their choice.</param>
    public void Init(string title, IReadOnlyList<string> choices, IReadOnlyList<int> chosen, Action<IReadOnlyList<int>> onValidChoices)
    {
        SetTitle(title.TrimEnd(' ', '\u00a0', ':'));
        _body.IsVisible = false;
        _choices.Children.Clear();
        var boxes = choices.Select((choice, i) => new CheckBox { Content = choice, IsChecked = chosen.Contains(i) }).ToList();
        _choices.Children.AddRange(boxes);
        _valid.Click += (_, _) =>
        {
            var now = Enumerable.Range(0, boxes.Count).Where(i => boxes[i].IsChecked == true).ToList();
            onValidChoices([.. chosen.Intersect(now), .. now.Except(chosen)]);
            ClosePopup();
        };
        TakeFocus();
    }

    protected override IInputElement? FirstFocus() =>
        Radios.FirstOrDefault(radio => radio.IsChecked == true) ?? _choices.Children.FirstOrDefault();

    private IEnumerable<SkinnedToggleRadio> Radios => _choices.Children.OfType<SkinnedToggleRadio>();

    private void Validate()
    {
        if (Radios.FirstOrDefault(radio => radio.IsChecked == true) is not { } chosen)
            return;
        _onValidChoice?.Invoke(int.Parse(chosen.id!), (string)chosen.Content!);
        ClosePopup();
    }
}
