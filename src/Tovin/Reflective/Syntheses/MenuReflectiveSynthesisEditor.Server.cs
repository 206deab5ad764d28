namespace Tovin.Reflective;

/// <summary>The versions of a synthesis at the server.</summary>
public partial class MenuReflectiveSynthesisEditor
{
    /// <summary>A quick server has answered before the second press of a double click.</summary>
    private static readonly TimeSpan DoublePress = TimeSpan.FromSeconds(1);

    private bool _saving;
    private DateTime _savedAt;

    private async Task LoadExistingOrGenerateAsync()
    {
        HideError();
        var list = await _app.LoadQuietlyAsync(() => new WebServiceApiReflectiveSynthesisListForSession(_session!.id).ReadAsync(closing));
        if (list == null) // a fresh draft would hide what the user may have written before
        {
            ShowError("ReflectiveError_Generic", () => Run(LoadExistingOrGenerateAsync));
            return;
        }
        PopulateHistory(list);
        if (list.items is [var newest, ..])
            LoadVersion(newest);
        else
            await GenerateDraftAsync();
    }

    private async Task GenerateDraftAsync()
    {
        HideError();
        if (await _app.LoadQuietlyAsync(() => new WebServiceApiReflectiveSynthesisGenerate(_session!.id).ReadAsync(closing)) is { } draft)
            ApplyDraftToFields(draft);
        else
            ShowError(Id + "GenerateFailed", () => Run(GenerateDraftAsync));
    }

    private void OnVersionTapped(ReflectiveSynthesis version)
    {
        if (hasUnsavedChanges)
            _app.popupManager.Ask(Id + "Replace_Title", "MenuReflective_Quit_Body", Id + "Replace").onValidPopup += () => LoadVersion(version);
        else
            LoadVersion(version);
    }

    private void LoadVersion(ReflectiveSynthesis version) => _historyLoad.Run(async replaced =>
    {
        HideError();
        if (await _app.LoadQuietlyAsync(() => new WebServiceApiReflectiveSynthesisGet(version.id).ReadAsync(replaced), lifetime) is not { } loaded)
        {
            ShowError("ReflectiveError_Generic", () => OnVersionTapped(version));
            return;
        }
        var isFirst = _draft == null;
        ApplyDraftToFields(loaded);
        KeepUnsaved();
        if (!isFirst)
            _bodyInput.Focus(); // which also brings it into view
    });

    private async Task LoadHistoryAsync()
    {
        if (await new WebServiceApiReflectiveSynthesisListForSession(_session!.id).ReadAsync(closing) is { } list)
            PopulateHistory(list);
    }

    private void PopulateHistory(ReflectiveSynthesisList list)
    {
        _historyRows.Children.Clear();
        _historyRows.Children.AddRange(list.items.Select(version => new ReflectiveSynthesisHistoryRow().SetSynthesis(version, OnVersionTapped)));
        _historyList.IsVisible = list.items.Count > 0;
    }

    private void OnSaveClicked()
    {
        var isRepeated = _saving || (!hasUnsavedChanges && Clock.UtcNow - _savedAt < DoublePress);
        if (_session != null && _draft != null && _saveButton.IsEnabled && !isRepeated)
            _app.Run(() => SaveAsync(_session.id));
    }

    /// <summary>Runs to its end without the screen too.</summary>
    private async Task SaveAsync(int sessionId)
    {
        var (account, sent, draft) = (_app.account, typed, TakeDraft());
        _saving = true;
        HideError();
        var isSaved = await _app.RunQuietlyAsync(() => new WebServiceApiReflectiveSynthesisCreate(sessionId, draft).RunAsync(), lifetime);
        _saving = false;
        if (account.hasEnded)
            return;
        if (isSaved)
            OnSaved(sent, draft);
        else if (lifetime.hasEnded)
            OnLateFailure(sessionId);
        else
            ShowError(Id + "SaveFailed", OnSaveClicked);
    }

    private void OnSaved((string title, string body) sent, ReflectiveSynthesis draft)
    {
        if (_draft == draft)
            (_safe, _savedAt) = (sent, Clock.UtcNow);
        if (_drafts.GetSynthesis(_session!.id) is { } kept && (kept.title, kept.body) == sent)
            _drafts.SetSynthesis(_session.id, null);
        if (!hasUnsavedChanges)
            _banner.Show(Id + "Saved", "success");
        if (!lifetime.hasEnded)
            Run(LoadHistoryAsync);
    }

    private void OnLateFailure(int sessionId)
    {
        _drafts.SetSynthesis(sessionId, _drafts.GetSynthesis(sessionId) ?? TakeDraft());
        _app.popupManager.Tell(L.Get(Id + "Title"), L.Get(Id + "SaveFailed"));
    }
}
