namespace Tovin.Calendar;

/// <summary>Chooses the tags of one event or of a search.</summary>
public class PopupTags : PopupTagChooser
{
    /// <summary>The ids of the chosen tags, in the order of the list. Leaving any other way answers nothing.</summary>
    public event Action<List<string>>? onValidPopup;

    public void Init(IEnumerable<string>? tagIdList) => Show((tagIdList ?? []).Distinct().ToDictionary(id => id, _ => false));

    protected override void OnValidClicked()
    {
        onValidPopup?.Invoke(selectedIds);
        ClosePopup();
    }
}
