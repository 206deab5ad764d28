namespace Tovin.Calendar;

/// <summary>
/// Chooses the tags of several events at once. In its selection an id is false for a tag that all events have,
/// true for one that some have, and missing for one that none has.
/// </summary>
public class PopupGroupedTags : PopupTagChooser
{
    private bool _recurrentEvents;

    /// <summary>The new selection, and whether it is meant for the events' whole series.</summary>
    public event Action<Dictionary<string, bool>, bool>? onValidPopup;

    public static Dictionary<string, bool> GetMixedSelection(IEnumerable<string> selectedTags, IReadOnlyCollection<string> partialTags) =>
        selectedTags.Union(partialTags).ToDictionary(id => id, partialTags.Contains);

    /// <param name="recurrence">Whether some of the events repeat.</param>
    public void Init(IReadOnlyDictionary<string, bool> tagIdListMix, bool recurrence)
    {
        _recurrentEvents = recurrence;
        Show(new(tagIdListMix));
    }

    protected override void OnValidClicked()
    {
        if (!_recurrentEvents)
        {
            OnApplyTagRecursive(false);
            return;
        }
        const string Id = "PopupConfirm_ApplyRecurrentTag_";
        var question = AppManager.instance!.popupManager.Ask(Id + "Title", Id + "Body", Id + "Series", Id + "Selected");
        question.onValidPopup += () => OnApplyTagRecursive(true);
        question.onCancelPopup += () => OnApplyTagRecursive(false);
    }

    private void OnApplyTagRecursive(bool applyRecursive)
    {
        onValidPopup?.Invoke(selection, applyRecursive);
        ClosePopup();
    }
}
