using Tovin.Accounts;

namespace Tovin.Calendar;

/// <summary>
/// What the event costs or gives. The user moves one slider: the planned one before the event, the actual one after it.
/// The energy of its tags is a part of both values.
/// </summary>
public partial class PopupAgendaEvent
{
    private List<string> _tagIdList = [];

    /// <summary>The greatest value that the event came with. It stays within reach, even if the user's maximum has been lowered since.</summary>
    private int _greatestEnergy;

    private UserEnergySettings energySettings => _app.userManager.energySettings;

    private void ListenToEnergy()
    {
        _plannedEnergy.onValueChanged += value =>
        {
            if (_actualEnergy.locked)
                _actualEnergy.SetValue(value);
        };
        _app.userManager.tags.onTagDeleted.Listen(lifetime, OnTagDeleted);
        _app.userManager.tags.onChanged.Listen(lifetime, () => _tagListView.UpdateViews(_tagIdList));
        _app.userManager.onEnergySettingsUpdated.Listen(lifetime, UpdateEnergyRange);
    }

    private void InitEnergy(int planned, int actual, List<string>? tagIds, string? thumb)
    {
        _tagIdList = [.. tagIds ?? []];
        _tagListView.Init(_tagIdList, OnTagsClicked);
        _greatestEnergy = Math.Max(Math.Abs(planned), Math.Abs(actual));
        UpdateEnergyRange();
        _plannedEnergy.SetValue(planned);
        _actualEnergy.SetValue(_schedule.isOver ? actual : planned);
        _thumbDisplay.SetThumb(thumb);
    }

    /// <summary>The tags wait for the settings too: they would lose their energy, or raise a maximum and send zeros for all the rest.</summary>
    private void UpdateEnergyRange()
    {
        var max = Math.Max(energySettings.maxPerEvent, _greatestEnergy);
        _actualEnergy.SetRange(-max, max);
        _plannedEnergy.SetRange(-max, max);
        _tagsPart.IsVisible = _plannedEnergy.IsVisible = _actualEnergy.IsVisible = energySettings.isKnown;
        _energyWaiting.IsVisible = !energySettings.isKnown;
    }

    private void UpdateEnergyLocks()
    {
        var isOver = _schedule.isOver;
        _plannedEnergy.SetLocked(isOver);
        _actualEnergy.SetLocked(!isOver);
        TextLocalisation.SetId(_plannedEnergy, isOver ? "PopupCalendarEvent_PlannedEnergy_Past" : "PopupCalendarEvent_PlannedEnergy");
        TextLocalisation.SetId(_actualEnergy, isOver ? "PopupCalendarEvent_ActualEnergy" : "PopupCalendarEvent_ActualEnergy_Future");
        _thumbsPart.IsVisible = isOver && _itemInEdition != null;
    }

    private void OnTagsClicked()
    {
        var chooser = _app.popupManager.OpenPopup<PopupTags>();
        chooser.Init(_tagIdList);
        chooser.onValidPopup += OnTagsChanged;
        chooser.onClosed += () => _tagListView.UpdateViews(_tagIdList); // tags can be renamed from there
    }

    /// <summary>Tags that are worth more than an event may be: the user can raise that limit.</summary>
    private void OnTagsChanged(List<string> tagIds)
    {
        var tags = _app.userManager.tags;
        var change = tags.GetTagsEnergy(tagIds) - tags.GetTagsEnergy(_tagIdList);
        var (planned, actual) = GetEnergiesWith(change);
        var needed = Math.Max(Math.Abs(planned), Math.Abs(actual));
        if (needed <= Math.Max(energySettings.maxPerEvent, _greatestEnergy))
        {
            ApplyTagsChanged(tagIds, change);
            return;
        }
        const string Id = "PopupCalendarEvent_TagEnergyOverflow";
        var bodyId = Id + (energySettings.maxPerDay < needed ? "WithDay_Body" : "_Body");
        var question = _app.popupManager.Ask(Id + "_Title", bodyId, Id + "_Raise", Id + "_Keep");
        question.SetBody(L.Get(bodyId).Replace("%TOTAL%", $"{needed}").Replace("%NEW%", $"{needed}")
            .Replace("%MAX%", $"{energySettings.maxPerEvent}").Replace("%MAXDAY%", $"{energySettings.maxPerDay}"));
        question.onValidPopup += () => Run(() => ExtendMaxPerEventAndApplyAsync(tagIds, change, needed));
        question.onCancelPopup += () => ApplyTagsChanged(tagIds, change);
    }

    private async Task ExtendMaxPerEventAndApplyAsync(List<string> tagIds, int change, int maxPerEvent)
    {
        var raised = energySettings with { maxPerDay = Math.Max(energySettings.maxPerDay, maxPerEvent), maxPerEvent = maxPerEvent };
        var isRaised = await this.WaitForAsync(() => _app.userManager.SaveEnergySettingsAsync(raised));
        if (!isOpen)
            return;
        _tagListView.Focus();
        if (isRaised)
            _app.userManager.UpdateEnergySettings(raised);
        else
            _errorLabel.Show("PopupCalendarEvent_Error_Maximum");
        ApplyTagsChanged(tagIds, change);
    }

    private void OnTagDeleted(UserTags.Tag tag)
    {
        if (_tagIdList.Remove(tag.id))
            ApplyTagsChanged(_tagIdList, -tag.energy);
    }

    private void ApplyTagsChanged(List<string> tagIds, int change)
    {
        var (planned, actual) = GetEnergiesWith(change);
        _tagIdList = tagIds;
        _tagListView.UpdateViews(tagIds);
        _plannedEnergy.SetValue(planned);
        _actualEnergy.SetValue(actual);
    }

    private (int planned, int actual) GetEnergiesWith(int change) =>
        (_plannedEnergy.value + change, (_actualEnergy.locked ? _plannedEnergy : _actualEnergy).value + change);

    /// <summary>Whether the form takes more from its day than the event did before, and leaves less than the user's threshold.</summary>
    private bool WouldExceedDailyEnergyThreshold(out int remaining, out int threshold)
    {
        var previous = _itemInEdition is { } item && item.startDateWithOverride.Date == _schedule.date ? item.effectiveEnergy : 0;
        var others = (_calendar.GetItemsForDay(_schedule.date) ?? []).Where(other => other.id != _itemInEdition?.id);
        remaining = energySettings.maxPerDay + others.Sum(other => other.effectiveEnergy) + _actualEnergy.value;
        threshold = energySettings.thresholdPerDay;
        return threshold > 0 && _actualEnergy.value < previous && remaining < threshold;
    }
}
