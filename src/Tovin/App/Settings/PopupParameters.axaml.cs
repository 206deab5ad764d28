/*
 * Wires the rows of the settings: some open a further popup on top, others close this one or leave
 * the account. Which rows are offered is settled in the constructor from the features, the session
 * and the user's rights; only the guides row is checked again when the language changes.
 * ShowDetails fills in the texts under the rows and the version line, and is repeated after a
 * change of skin or language.
 */
using System.Globalization;
using Avalonia.Controls;
using Tovin.Guides;

namespace Tovin.App;

/// <summary>The settings of the program and of the account.</summary>
public partial class PopupParameters : Popup, ITextLocalizer
{
    private readonly AppManager _app = AppManager.instance!;

    public PopupParameters()
    {
        InitializeComponent();
        Leads<PopupSkins>(_skins, _app.configManager.features.HasVisualSettings);
        Leads<PopupLangs>(_language);
        Leads<PopupVolumes>(_volumes);
        Leads<PopupPermissions>(_permissions);
        Leads<PopupGuides>(_guides, AppGuideService.languageSupported);
        _questions.Click += (_, _) => OnQuestionsClicked();
        PrepareDemo();
        _logout.Click += (_, _) => OnLogoutClicked();
        _delete.IsVisible = !_app.authManager.isDemoSession;
        _delete.Click += (_, _) => OnDeleteClicked();
        // Bound to the popup's lifetime, so that the skin manager's event does not go on calling a
        // popup that has ended.
        UISkinManager.onSkinChanged.Listen(lifetime, ShowDetails);
        ShowDetails();
    }

    public void OnLanguageChanged()
    {
        _guides.IsVisible = AppGuideService.languageSupported;
        ShowDetails();
    }

    /// <summary>Lets a row open another popup over this one.</summary>
    private void Leads<T>(Button row, bool isOffered = true) where T : Popup, new()
    {
        row.IsVisible = isOffered;
        row.Click += (_, _) => _app.popupManager.OpenPopup<T>();
    }

    /// <summary>
    /// These texts are put together from translated parts and current settings, so they have to be
    /// built anew whenever either changes.
    /// </summary>
    private void ShowDetails()
    {
        // A skin being tried out goes before the saved one; an id without an entry falls back to
        // the default skin.
        var skin = SkinListAssets.packaged.GetEntryById(SkinAutoManager.triedSkinId ?? SkinAutoManager.savedSkinId) ?? SkinListAssets.packaged.defaultEntry;
        var shade = UISkinManager.currentModel.isDark ? "PopupParameters_Skins_Dark" : "PopupParameters_Skins_Light";
        Look.SetDetail(_skins, string.Format(L.Get(shade), L.Get(skin.nameTextId)));
        Look.SetDetail(_language, L.Get("PopupParameters_Language_" + L.CurrentLanguage.m_sLanguageISO6391));
        Look.SetDetail(_volumes, L.Get("PopupParameters_Volumes_Detail"));
        Look.SetDetail(_permissions, L.Get("PopupParameters_Permissions_Detail"));

        // The build date must match this pattern exactly, or ParseExact throws. Only the day is
        // shown, in the short form of the user's culture.
        var built = DateTime.ParseExact(Version.GetDate(), "yyyy/MM/dd HH:mm", CultureInfo.InvariantCulture).ToString("d", AccessibilityLabels.culture);
        var texts = PlayerPrefs.GetInt("texts_version");
        // The number of the texts is named only when it is above 0. It can be passed in both
        // cases, as string.Format ignores arguments that a text does not use.
        _version.Text = string.Format(L.Get(texts > 0 ? "PopupParameters_VersionTexts" : "PopupParameters_Version"), Version.GetVersionNumber(), built, texts);
    }

    /// <summary>The way into the demo account is for the team; the way back is for whoever is in it.</summary>
    private void PrepareDemo()
    {
        // Read once, so the label, the visibility and the direction taken on a click all agree.
        var isDemo = _app.authManager.isDemoSession;
        TextLocalisation.SetId(_demo, isDemo ? "PopupParameters_LeaveDemo" : "PopupParameters_EnterDemo");
        _demo.IsVisible = isDemo || _app.userManager.CanUseTestTools;
        _demo.Click += (_, _) =>
        {
            ClosePopup();
            _app.shell.LeaveAll(() => _app.Run(isDemo ? _app.LeaveDemoAsync : _app.EnterDemoAsync));
        };
    }

    /// <summary>
    /// Asks only when the account holds drafts; without them the logout starts at once. Both paths
    /// end in the same local Leave.
    /// </summary>
    private void OnLogoutClicked()
    {
        if (!_app.account.holdsDrafts)
        {
            Leave();
            return;
        }
        var question = _app.popupManager.Ask("PopupConfirm_Logout_Title", "PopupConfirm_Logout_Body", "PopupParameters_Logout");
        question.SetDestructive();
        question.onValidPopup += Leave;

        void Leave() => _app.shell.LeaveAll(() => _app.Run(_app.LeaveAccountAsync));
    }

    /// <summary>
    /// Nothing is deleted until the popup is confirmed. The row is hidden in a demo session.
    /// </summary>
    private void OnDeleteClicked()
    {
        var question = _app.popupManager.Ask(
            "PopupConfirm_DeleteAccount_Title", "PopupConfirm_DeleteAccount_Body", "PopupConfirm_DeleteAccount_Valid", "PopupConfirm_DeleteAccount_Cancel");
        question.SetDestructive();
        question.onValidPopup += _app.userManager.DeleteAccount;
    }

    private void OnQuestionsClicked()
    {
        // The settings close first, so they do not lie over the questions. SetRevisit then gives
        // the title for somebody who has answered before.
        ClosePopup();
        _app.menuManager.Open<MenuQuestions>(questions => questions.SetRevisit());
    }
}
