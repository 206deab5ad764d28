using Avalonia.Controls;
using static Tovin.App.QuestionAnswers;

namespace Tovin.App;

/// <summary>
/// The questionnaire after the first sign-in, and again from the settings. Its answers choose the tools of the home screen.
/// What does not reach the server waits on the device for the next sign-in.
/// </summary>
public partial class MenuQuestions : MenuWithPages
{
    private const string PENDING_ANSWERS_KEY = "PendingOnboarding_u";

    private static int _sendingUser;

    private readonly AppManager _app = AppManager.instance!;
    private readonly List<MenuPage> _questions = [.. QuestionAnswers.QUESTION_KEYS.Select(key => MenuPage.Of("MenuQuestions_Scale_" + key))];
    private readonly List<ToggleButton> _toggles = [.. QuestionAnswers.WISH_KEYS.Select(MakeToggle)];

    public MenuQuestions()
    {
        InitializeComponent();
        var wishes = new StackPanel { Spacing = 4 };
        wishes.Children.AddRange(_toggles);
        foreach (var page in _questions.Append(MenuPage.Of("MenuQuestions_Wishes", wishes)))
            _scroll.Items.Add(page);
        _backButton.Click += (_, _) => OnBackClicked();
        _validateButton.Click += (_, _) => OnValidateClicked();
        InitPages(_scroll, _points, _previousButton, _nextButton, _validateButton);
    }

    /// <summary>After the first sign-in there is no home screen to go back to.</summary>
    public override bool isRoot => _app.menuManager.GetInCurrent<MenuHome>() == null;

    /// <summary>Opens the questionnaire for somebody who has answered it before.</summary>
    public void OpenRevisit()
    {
        TextLocalisation.SetId(_title, "MenuQuestions_Title_Revisit");
        Open();
    }

    public override void OnNativeBack() => OnBackClicked();

    /// <summary>Sends the answers that have not reached the server yet; the last ones given arrive last.</summary>
    public static async Task ResendPendingAnswersAsync()
    {
        var account = AppManager.instance!.userManager;
        var userId = account.userId;
        if (userId <= 0 || _sendingUser == userId)
            return;
        _sendingUser = userId;
        try
        {
            while (account.userId == userId && PlayerPrefs.GetString(PENDING_ANSWERS_KEY + userId) is { Length: > 0 } body)
            {
                var call = new WebServiceApiUserPutOnboarding(account.token, body);
                await call.RunAsync();
                if (call.hasFailed)
                {
                    AppLog.Warning("MenuQuestions: answers not saved, kept for the next login: " + call.error);
                    return;
                }
                if (PlayerPrefs.GetString(PENDING_ANSWERS_KEY + userId) == body)
                    Keep(userId, null);
            }
        }
        finally
        {
            _sendingUser = 0;
        }
    }

    protected override void ActivatePage(int index)
    {
        base.ActivatePage(index);
        var isLast = index == pageCount - 1;
        _title.IsVisible = index == 0;
        _mascot.Source = isLast ? "mascot-Happy" : "mascot-Present";
        _backButton.IsVisible = !isLast;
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
        var scale = _questions[0]._inputQuestion;
        var answers = new QuestionAnswers(
            [.. _questions.Select(page => page._inputQuestion.value)], [.. _toggles.Select(toggle => toggle.IsChecked == true)], scale.minValue, scale.maxValue);
        var favorites = _app.favoritesManager;
        favorites.ClearVisibilities(false);
        foreach (var widget in answers.widgets)
            favorites.SetVisibility(widget, true, false);
        favorites.SaveVisibilities();
        SendAnswers(answers.ToJson());
        if (answers.Summarise(OfferedHints(), answers.widgets.Intersect(MenuHomeViewAssets.available).Any()) is { Count: > 0 } summary)
            _app.popupManager.Tell(L.Get("PopupQuestionsDone_Title"), string.Join("\n\n", summary.Select(L.Get)));
        ReturnToHome();
    }

    private static Hint OfferedHints() =>
        (MenuManager.Exists(MenuId.MenuAgenda) ? Hint.Agenda : Hint.None)
        | (MenuManager.Exists(MenuId.MenuSocial) ? Hint.Social : Hint.None)
        | (MenuManager.Exists(MenuId.MenuWidgetNoiseLevel) && MenuManager.Exists(MenuId.MenuWidgetLightLevel) ? Hint.Level : Hint.None)
        | (PopupManager.Exists(PopupManager.PopupId.Alert) ? Hint.Alert : Hint.None);

    /// <summary>Kept before they are sent: neither a lost connection nor the end of the program loses them.</summary>
    private void SendAnswers(string body)
    {
        Keep(_app.userManager.userId, body);
        _app.Run(ResendPendingAnswersAsync);
    }

    private static void Keep(int userId, string? body)
    {
        if (body != null)
            PlayerPrefs.SetString(PENDING_ANSWERS_KEY + userId, body);
        else
            PlayerPrefs.DeleteKey(PENDING_ANSWERS_KEY + userId);
        PlayerPrefsExt.SetDirty();
    }

    private void ReturnToHome()
    {
        if (isRoot)
            _app.menuManager.GetMenu(MenuId.MenuHome)?.Open();
        else
            Back();
    }
}

/// <summary>Sends the answers of the questionnaire, or that it was skipped.</summary>
public sealed class WebServiceApiUserPutOnboarding : WebServiceApiBase
{
    public WebServiceApiUserPutOnboarding(string? token, string body) : base(token, RequestType.PUT, $"/me/onboarding") => requestPostData = body;
}
