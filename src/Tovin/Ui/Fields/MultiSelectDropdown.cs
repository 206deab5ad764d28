using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>A field that holds one or several entries of a list and opens the list to change them.</summary>
public class MultiSelectDropdown : Field
{
    private readonly Button _button = new() { Classes = { "field" } };
    private readonly List<int> _values = [];
    private List<string> _options = [];

    public MultiSelectDropdown()
    {
        OpenFrom(_button, OpenList);
        ShowCaption();
    }

    /// <summary>The selection changed, by the user or through <see cref="values"/>. Gets its first entry, -1 for none.</summary>
    public event Action<int>? onValueChanged;

    /// <summary>Whether more than one entry can be chosen.</summary>
    public bool multiSelect { get; set; }

    public bool interactable { get => !Locked; set => Locked = !value; }

    public IReadOnlyList<string> options
    {
        get => _options;
        set
        {
            _options = [.. value];
            ShowCaption();
        }
    }

    /// <summary>Shown while nothing is selected.</summary>
    public string? emptyCaption
    {
        get;
        set
        {
            field = value;
            ShowCaption();
        }
    }

    /// <summary>The first selected entry, -1 for none.</summary>
    public int value => _values is [var first, ..] ? first : -1;

    /// <summary>The selected entries in the order of their choice.</summary>
    public IReadOnlyList<int> values
    {
        get => _values;
        set
        {
            if (Select(value))
                onValueChanged?.Invoke(this.value);
        }
    }

    protected override Control Target => _button;

    public void ClearOptions() => options = [];

    public void AddOptions(IEnumerable<string> texts) => options = [.. _options, .. texts];

    /// <summary>Selects one entry alone, or none for a negative index, without telling the owner.</summary>
    public void SetValueWithoutNotify(int index) => Select([index]);

    public override void OnLanguageChanged()
    {
        base.OnLanguageChanged();
        ShowCaption();
    }

    private bool Select(IReadOnlyList<int> wanted)
    {
        var next = wanted.Where(index => index >= 0 && _options.Count > 0).Select(index => Math.Min(index, _options.Count - 1)).Distinct().ToList();
        if (next.SequenceEqual(_values))
            return false;
        _values.Clear();
        _values.AddRange(next);
        ShowCaption();
        return true;
    }

    private void OpenList()
    {
        if (_options.Count == 0)
            return;
        var list = Shell.current!.popups.OpenPopup<PopupChoice>();
        var title = Header as string ?? Caption;
        if (multiSelect)
            list.Init(title, _options, _values, chosen => values = chosen);
        else
            list.Init(title, null, _options, value, (index, _) => values = [index], true);
    }

    private string Caption => emptyCaption ?? L.Get("MultiSelectDropdown_Empty");

    private void ShowCaption()
    {
        var chosen = _values.Where(index => index < _options.Count).Select(index => _options[index]).ToList();
        _button.Content = chosen.Count > 0 ? string.Join(", ", chosen) : Caption;
        _button.Classes.Set("empty", chosen.Count == 0);
        AccessibleElement.Ensure(_button).SetNodeProperties();
    }
}
