/*
 * Walks the user through one page per scale question and a last page of wish toggles, with the
 * paging itself left to MenuWithPages. Finishing turns the answers into a QuestionAnswers, which
 * yields the tools to make visible, the JSON for PendingAnswers and the summary popup. Quitting
 * goes through a confirmation and changes no tools. Both ways end in ReturnToHome, where isRoot
 * decides between opening the home screen and going back to the one already there.
 */
using Avalonia.Controls;

namespace Tovin.App;

/// <summary>
/// The questionnaire after the first sign-in, and again from the settings. Its answers choose the tools of the home screen.
/// </summary>
public partial class MenuQuestions : MenuWithPages
{
    private readonly AppManager _app = AppManager.instance!;
    /// <summary>
    /// Page order must stay that of QUESTION_KEYS, because QuestionAnswers matches values to rules
    /// by position alone. The same holds for the toggles and WISH_KEYS.
    /// </summary>
    private readonly List<MenuPage> _questions = [.. QuestionAnswers.QUESTION_KEYS.Select(key => MenuPage.Of("MenuQuestions_Scale_" + key))];
    private readonly List<ToggleButton> _toggles = [.. QuestionAnswers.WISH_KEYS.Select(MakeToggle)];
    private bool _isFinished;

    public MenuQuestions()
    {
        InitializeComponent();
        var wishes = new StackPanel { Spacing = 4 };
        wishes.Children.AddRange(_toggles);
        // The pages must be in the view before InitPages runs: it numbers them, adds one point for
        // each and activates page 0.
        foreach (var page in _questions.Append(MenuPage.Of("MenuQuestions_Wishes", wishes)))
            _scroll.Items.Add(page);
        _backButton.Click += (_, _) => OnBackClicked();
        _validateButton.Click += (_, _) => OnValidateClicked();
        InitPages(_scroll, _points, _previousButton, _nextButton, _validateButton);
        if (UITextStyleManager.isLarge)
        {
            _head.MinHeight = 0;
            _title.Classes.Replace(["Label", "strong"]);
        }
    }

    /// <summary>After the first sign-in there is no home screen to go back to.</summary>
    public override bool isRoot => _app.menuManager.GetInCurrent<MenuHome>() == null;

    /// <summary>Somebody is in the middle of the questions.</summary>
    public override LeaveQuestion? leaveQuestion =>
        _isFinished || currentPage == 0 ? null : new LeaveQuestion("PopupConfirm_QuitQuestions") { leaveId = "MenuQuestions_Quit" };

    /// <summary>For somebody who has answered before.</summary>
    public void SetRevisit() => TextLocalisation.SetId(_title, "MenuQuestions_Title_Revisit");

    public override void OnNativeBack() => OnBackClicked();

    /// <summary>
    /// Also runs during construction, through InitPages. With six scales and the wishes there are
    /// seven pages: the title shows at index 0 only, and the back button goes at index 6, where the
    /// finish button appears.
    /// </summary>
    protected override void ActivatePage(int index)
    {
        base.ActivatePage(index);
        _title.IsVisible = index == 0;
        _backButton.IsVisible = index < pageCount - 1;
    }

    private static ToggleButton MakeToggle(string key)
    {
        var toggle = new ToggleButton();
        TextLocalisation.SetId(toggle, "MenuQuestions_Wish_" + key);
        return toggle;
    }

    private void OnBackClicked() =>
        _app.popupManager.Ask("PopupConfirm_QuitQuestions_Title", "PopupConfirm_QuitQuestions_Body", "MenuQuestions_Quit").onValidPopup += OnQuitConfirmed;

    private void OnQuitConfirmed()
    {
        if (isRoot) // who comes back to the questions and leaves them keeps the answers given before
            SendAnswers(JSON.Serialize(new Dictionary<string, object?> { ["version"] = 1, ["skipped"] = true }));
        ReturnToHome();
    }

    private void OnValidateClicked()
    {
        // The limits of the first page stand for all scales when the middle is worked out. On a
        // scale from 1 to 5, say, an answer of 4 gives Sign(8 - 1 - 5) = 1, and 3 gives 0, which
        // fires no rule.
        var scale = _questions[0]._inputQuestion;
        var answers = new QuestionAnswers(
            [.. _questions.Select(page => page._inputQuestion.value)], [.. _toggles.Select(toggle => toggle.IsChecked == true)], scale.minValue, scale.maxValue);
        var favorites = _app.favoritesManager;
        // Clearing comes first, so the visible tools follow from these answers alone and not from
        // an earlier round.
        favorites.ClearVisibilities(false);
        foreach (var widget in answers.widgets)
            favorites.SetVisibility(widget, true, false);
        favorites.SaveVisibilities();
        SendAnswers(answers.ToJson());
        // The summary is empty when every scale is in its middle and no wish is on; then no popup
        // is shown.
        if (answers.Summarise() is { Count: > 0 } summary)
            _app.popupManager.Tell(L.Get("PopupQuestionsDone_Title"), string.Join("\n\n", summary.Select(L.Get)));
        ReturnToHome();
    }

    /// <inheritdoc cref="PendingAnswers.Send"/>
    private void SendAnswers(string body) => _app.account.Get<PendingAnswers>().Send(body);

    private void ReturnToHome()
    {
        // Set before the screen changes, since leaveQuestion reads it and would otherwise still
        // offer its question on a later page.
        _isFinished = true;
        if (isRoot)
            _app.menuManager.Open<MenuHome>();
        else
            Back();
    }
}
