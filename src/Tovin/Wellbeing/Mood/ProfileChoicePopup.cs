using Tovin.Accounts;

namespace Tovin.Wellbeing;

/// <summary>A popup that changes one value of the profile which the user's contacts see.</summary>
public abstract class ProfileChoicePopup : Popup
{
    private bool _isSaving;

    /// <summary>The choice stands, changed or not. Raised just before the popup closes.</summary>
    public event Action? onValidPopup;

    protected static UserProfile profile => AppManager.instance!.userManager.profile;

    /// <summary>Saves a choice that differs from the former one, and closes. After a failure the popup stays as it is.</summary>
    protected void Validate(string key, string? former, string? chosen, EventsManager.EventType usage) => Run(async () =>
    {
        if (_isSaving || (chosen != former && !await SaveAsync(key, chosen, usage)))
            return;
        this.Finish(onValidPopup).Invoke();
    });

    private async Task<bool> SaveAsync(string key, string? value, EventsManager.EventType usage)
    {
        var app = AppManager.instance!;
        _isSaving = true;
        var isSaved = await app.SaveAsync(async () => !(await app.userManager.SaveProfileAsync((key, value))).hasFailed, new() { form = this });
        _isSaving = false;
        if (isSaved)
            app.eventsManager.SendEvent(usage, new() { ["value"] = value });
        return isSaved;
    }
}
