using Avalonia.Automation;
using Avalonia.Controls;
using Tovin.Wellbeing;

namespace Tovin.Reflective;

/// <summary>One synthesis: written for a talk and saved version by version, or only read.</summary>
public partial class MenuReflectiveSynthesisEditor : Menu
{
    public const int BODY_MAX_LENGTH = 16000;

    private const string Id = "MenuReflectiveSynthesis_";

    private readonly AppManager _app = AppManager.instance!;
    private readonly ReflectiveDrafts _drafts = AppManager.instance!.account.Get<ReflectiveDrafts>();
    private readonly Latest _historyLoad;
    private Mode _mode;
    private ReflectiveSession? _session;
    private ReflectiveSynthesis? _draft;

    /// <summary>What the server has, or can draft again.</summary>
    private (string title, string body) _safe = ("", "");
    private Action? _retry;

    public MenuReflectiveSynthesisEditor()
    {
        InitializeComponent();
        _historyLoad = new Latest(lifetime);
        (_bodyInput.MaxLength, _bodyInput.NewLine) = (BODY_MAX_LENGTH, "\n");
        _titleInput.OnUserChange(_ => OnEdited());
        _bodyInput.OnUserChange(_ => OnEdited());
        _saveButton.Click += (_, _) => OnSaveClicked();
        _eraseButton.Click += (_, _) => OnEraseClicked();
        _retryButton.Click += (_, _) => _retry?.Invoke();
        _historyButton.Click += (_, _) => _app.menuManager.Open<MenuReflectiveSynthesesAll>();
    }

    public enum Mode { Compose = 0, View = 1 }

    public override LeaveQuestion? leaveQuestion => !hasUnsavedChanges || _saving ? null : new LeaveQuestion("MenuReflective_Quit")
    {
        outlastsWindow = true,
        discard = () => _drafts.SetSynthesis(_session!.id, null),
    };

    private (string title, string body) typed => (_titleInput.Text ?? "", _bodyInput.Text ?? "");

    private bool hasUnsavedChanges => _session != null && typed != _safe;

    public void SetSession(ReflectiveSession session) => (_mode, _session) = (Mode.Compose, session);

    public void SetViewSynthesis(ReflectiveSynthesis synthesis)
    {
        _mode = Mode.View;
        _readBody.Text = synthesis.body;
        ApplyDraftToFields(synthesis);
    }

    public override void OnMenuStartOpening()
    {
        base.OnMenuStartOpening();
        if (_session == null || _draft != null)
            return;
        if (_drafts.GetSynthesis(_session.id) is { } kept)
            Resume(kept);
        else
            Run(LoadExistingOrGenerateAsync);
    }

    /// <summary>After every change: the screen may go without asking, as when a notification leads elsewhere or the window is closed.</summary>
    private void KeepUnsaved() => _drafts.SetSynthesis(_session!.id, hasUnsavedChanges ? TakeDraft() : null);

    private void Resume(ReflectiveSynthesis kept)
    {
        ApplyDraftToFields(kept);
        _safe = ("", "");
        _banner.Show(Id + "Unsaved", "info");
        Run(LoadHistoryAsync);
    }

    private ReflectiveSynthesis TakeDraft()
    {
        (_draft!.title, _draft.body) = typed;
        return _draft;
    }

    private void ApplyDraftToFields(ReflectiveSynthesis draft)
    {
        _draft = draft;
        if (string.IsNullOrEmpty(draft.periodLabel))
            draft.periodLabel = _session?.periodLabel;
        _titleInput.SetValue(draft.title ?? "");
        _bodyInput.SetValue(draft.body ?? "");
        _safe = typed;
        _periodLabel.Text = ReflectivePeriodLabel.Localize(draft.periodLabel);
        (_form.IsVisible, _reading.IsVisible) = (_mode == Mode.Compose, _mode == Mode.View);
        OnBodyChanged();
        RebuildChips(draft);
    }

    private void RebuildChips(ReflectiveSynthesis draft)
    {
        _lists.Children.Clear();
        foreach (var (name, entries) in new[] { ("Topics", draft.topics), ("Requests", draft.requests), ("Conclusions", draft.conclusions) })
        {
            if (entries.Count == 0)
                continue;
            var heading = new TextBlock { Classes = { "Text", "strong" }, Margin = new(0, 8, 0, 0) };
            TextLocalisation.SetId(heading, Id + name);
            AutomationProperties.SetHeadingLevel(heading, 2);
            _lists.Children.AddRange([heading, ReflectiveSynthesisChip.MakeAll(entries)]);
        }
    }

    private void OnEdited()
    {
        _historyLoad.Stop(); // a version that comes now would replace these words
        _draft!.repeatKey = null;
        if (_retry == null)
            _banner.Hide(); // "saved" would no longer be true
        KeepUnsaved();
        OnBodyChanged();
    }

    private void OnBodyChanged()
    {
        _countLabel.Text = $"{typed.body.Length} / {BODY_MAX_LENGTH}";
        _saveButton.IsEnabled = !string.IsNullOrWhiteSpace(typed.body) && typed.body.Length <= BODY_MAX_LENGTH;
    }

    /// <summary>As if by the keyboard, so that Ctrl+Z brings the text back.</summary>
    private void OnEraseClicked()
    {
        _bodyInput.Focus();
        _bodyInput.SelectAll();
        _bodyInput.SelectedText = "";
    }

    private void ShowError(string textId, Action retry)
    {
        _banner.Show(textId);
        OfferRetry(retry);
    }

    private void OfferRetry(Action retry) => (_retry, _retryButton.IsVisible) = (retry, true);

    private void HideError()
    {
        _banner.Hide();
        _retry = null;
        _retryButton.HideKeepingFocusIn(this);
    }
}
