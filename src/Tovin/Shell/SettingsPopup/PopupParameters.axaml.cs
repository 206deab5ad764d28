using System.Globalization;
using Avalonia.Controls;
using Tovin.Foundation;
using static Tovin.PopupManager;

namespace Tovin;

/// <summary>The settings of the program and of the account.</summary>
public partial class PopupParameters : Popup, ITextLocalizer
{
    public PopupParameters()
    {
        InitializeComponent();
        Leads(_skins, PopupId.Skins, AppManager.instance?.configManager.features.HasVisualSettings == true);
        Leads(_language, PopupId.Langs);
        Leads(_volumes, PopupId.Volumes);
        Leads(_permissions, PopupId.Permissions);
        Leads(_guides, PopupId.Guides);
        _questions.IsVisible = MenuManager.Exists(MenuId.MenuQuestions);
        _questions.Click += (_, _) => Leave(MenuId.MenuQuestions);
        _logout.Click += (_, _) => OnLogoutClicked();
        _delete.IsVisible = AppManager.instance?.authManager.isDemoSession == false;
        _delete.Click += (_, _) => OnDeleteClicked();
        SeparateGroups();
        L.AddTextLocalizerListener(this);
        UISkinManager.onSkinChanged += ShowDetails;
        ShowDetails();
    }

    public void OnLanguageChanged() => ShowDetails();

    protected internal override void OnClosed()
    {
        L.RemoveTextLocalizerListener(this);
        UISkinManager.onSkinChanged -= ShowDetails;
        base.OnClosed();
    }

    /// <summary>Lets a row open another popup over this one. What does not exist is not offered.</summary>
    private static void Leads(Button row, PopupId id, bool isOffered = true)
    {
        row.IsVisible = isOffered && Exists(id);
        row.Click += (_, _) => AppManager.instance?.popupManager.OpenPopup(id, true);
    }

    /// <summary>A line between the groups that have any row.</summary>
    private void SeparateGroups()
    {
        var groups = _groups.Children.OfType<StackPanel>().Where(group => group.Children.Any(row => row.IsVisible)).ToList();
        foreach (var group in groups.Skip(1))
        {
            var line = new Border { Margin = new(16, 8) };
            line.Classes.Add("line");
            group.Children.Insert(0, line);
        }
    }

    private void ShowDetails()
    {
        var skin = SkinListAssets.packaged.GetEntryById(SkinAutoManager.savedSkinId) ?? SkinListAssets.packaged.defaultEntry;
        var shade = UISkinManager.currentModel.isDark ? "PopupParameters_Skins_Dark" : "PopupParameters_Skins_Light";
        Look.SetDetail(_skins, string.Format(L.Get(shade), L.Get(skin.nameTextId)));
        Look.SetDetail(_language, L.Get("PopupParameters_Language_" + L.CurrentLanguage.m_sLanguageISO6391));
        Look.SetDetail(_volumes, L.Get("PopupParameters_Volumes_Detail"));
        Look.SetDetail(_permissions, L.Get("PopupParameters_Permissions_Detail"));

        var built = DateTime.ParseExact(Version.GetDate(), "yyyy/MM/dd HH:mm", CultureInfo.InvariantCulture).ToString("d", AccessibilityLabels.culture);
        var texts = PlayerPrefs.GetInt("texts_version");
        _version.Text = string.Format(L.Get(texts > 0 ? "PopupParameters_VersionTexts" : "PopupParameters_Version"), Version.GetVersionNumber(), built, texts);
    }

    private void OnLogoutClicked()
    {
        AppManager.instance?.userManager.Logout();
        Leave(MenuId.MenuLogin);
    }

    private static void OnDeleteClicked()
    {
        if (AppManager.instance is not { } app || app.popupManager.OpenPopup<PopupConfirm>(PopupId.Confirm, true) is not { } question)
            return;
        question.SetTitle(L.Get("PopupConfirm_DeleteAccount_Title"));
        question.SetBody(L.Get("PopupConfirm_DeleteAccount_Body"));
        question.SetButtonLabels(L.Get("PopupConfirm_DeleteAccount_Valid"), L.Get("PopupConfirm_DeleteAccount_Cancel"));
        question.SetDestructive();
        question.onValidPopup += app.userManager.DeleteAccount;
    }

    private void Leave(MenuId screen)
    {
        ClosePopup();
        AppManager.instance?.menuManager.GetMenu(screen)?.Open();
    }
}
