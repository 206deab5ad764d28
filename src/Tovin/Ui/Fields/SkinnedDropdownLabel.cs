namespace Tovin.Ui;

/// <summary>A drop-down whose caption and entries are set by code.</summary>
public class SkinnedDropdownLabel : MultiSelectDropdown
{
    public void SetLabel(string text) => Header = text;

    /// <summary>Replaces the entries; none of the new ones is selected.</summary>
    public void SetOptions(IEnumerable<string>? texts)
    {
        SetValueWithoutNotify(-1);
        options = [.. texts ?? []];
    }

    /// <summary>Selects one entry alone, without telling the owner.</summary>
    public void SetSelected(int index) => SetValueWithoutNotify(index);

    /// <summary>Selects these entries and tells the owner, as a choice of the user does.</summary>
    public void SetSelected(IReadOnlyList<int>? indexes) => values = indexes ?? values;

    public void SetMultiSelect(bool on) => multiSelect = on;
}
