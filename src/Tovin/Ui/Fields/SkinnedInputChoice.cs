using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>A field that holds one choice of a fixed list and opens the list to change it.</summary>
public class SkinnedInputChoice : Field
{
    private readonly Button _button = new() { Classes = { "field" } };
    private IReadOnlyList<string> _labels = [];
    private string _popupTitle = "";
    private string? _popupBody;
    private int _numSelected;
    private Action<int, string>? _onChoice;

    public SkinnedInputChoice() => OpenFrom(_button, OnClicked);

    protected override Control Target => _button;

    /// <param name="popupTitle">The title of the list; an empty one takes the field's own.</param>
    public void Init(string title, IReadOnlyList<string> labels, int numSelected, Action<int, string> onChoice, string popupTitle = "", string? popupBody = null)
    {
        _labels = labels;
        _onChoice = onChoice;
        _popupTitle = popupTitle != "" ? popupTitle : title;
        _popupBody = popupBody;
        SetTitle(title);
        SetSelection(numSelected);
    }

    public void SetTitle(string title) => Header = title;

    /// <summary>Shows another choice without telling the owner; an index outside the list changes nothing.</summary>
    public void SetSelection(int numSelected)
    {
        if (numSelected < 0 || numSelected >= _labels.Count)
            return;
        _numSelected = numSelected;
        _button.Content = _labels[numSelected];
        AccessibleElement.Ensure(_button).SetNodeProperties();
    }

    private void OnClicked()
    {
        if (_labels.Count > 0)
            Shell.current!.popups.OpenPopup<PopupChoice>().Init(_popupTitle, _popupBody, _labels, _numSelected, OnPopupChoiceResult, true);
    }

    private void OnPopupChoiceResult(int numChoice, string label)
    {
        SetSelection(numChoice);
        _onChoice?.Invoke(numChoice, label);
    }
}
