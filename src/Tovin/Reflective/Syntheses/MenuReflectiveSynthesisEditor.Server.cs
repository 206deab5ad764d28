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
        var call = new WebServiceApiReflectiveSynthesisCreate(sessionId, draft);
        _saving = true;
        HideError();
        KeepUnsaved();
        var isSaved = await _app.SaveAsync(SendAsync, new(lifetime, _banner) { title = L.Get(Id + "Title"), textId = Id + "SaveFailed" }, call);
        _saving = false;
        if (isSaved)
            OnSaved(sent, draft);
        else if (lifetime.hasEnded && !account.hasEnded)
            _drafts.SetSynthesis(sessionId, _drafts.GetSynthesis(sessionId) ?? TakeDraft());
        else
            OfferRetry(OnSaveClicked);

        async Task<bool> SendAsync()
        {
            if (!await call.RunAsync())
                return false;
            draft.repeatKey = null;
            if (_drafts.GetSynthesis(sessionId) is { } kept && (kept.title, kept.body) == sent)
                _drafts.SetSynthesis(sessionId, null); // also while the program ends
            return true;
        }
    }

    private void OnSaved((string title, string body) sent, ReflectiveSynthesis draft)
    {
        if (_draft == draft)
            (_safe, _savedAt) = (sent, Clock.UtcNow);
        if (!hasUnsavedChanges)
            _banner.Show(Id + "Saved", "success");
        if (!lifetime.hasEnded)
            Run(LoadHistoryAsync);
    }
}
