using Avalonia.Controls;
using Avalonia.Interactivity;
using Tovin.Accounts;
using Tovin.App;

namespace Tovin.Gallery;

/// <summary>The ways to an account, the questionnaire and the profile.</summary>
static class AccountScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Accounts/MenuRegister", MenuId.MenuRegister),
        new("Accounts/MenuRegister-error", async stage =>
        {
            var screen = await OpenAsync<MenuRegister>(stage, MenuId.MenuRegister);
            (screen._pseudo.inputField.Text, screen._email.inputField.Text) = ("zoe", "zoe@");
            await stage.SettleAsync();
            Press(screen._createButton);
        }),
        Scene.Screen("Accounts/MenuActivation", MenuId.MenuActivation),
        new("Accounts/MenuActivation-accepted", async stage =>
        {
            var screen = await OpenAsync<MenuActivation>(stage, MenuId.MenuActivation);
            screen._tokenInput.inputField.Text = "INVITATION";
            Press(screen._peekButton);
        }),
        Scene.Screen("Accounts/MenuQuestions", MenuId.MenuQuestions),
        ShowQuestion("Accounts/MenuQuestions-sensory", 2, 1),
        ShowQuestion("Accounts/MenuQuestions-forgetful", 3, -2),
        ShowQuestion("Accounts/MenuQuestions-wishes", 6),
        ShowProfile(PopupProfile.ProfileTab.Personal),
        ShowProfile(PopupProfile.ProfileTab.Etablissement),
        ShowProfile(PopupProfile.ProfileTab.Joignabilite),
        Scene.Popup<PopupUnfinished>("Accounts/PopupUnfinished", popup =>
            popup.Init("Titre – Rendez-vous avec Nadia\nLieu – Bureau 214\nDate – 14/03/2025\nDébut – 09:30\nFin – 10:15\nDescription – Apporter la liste des questions.")),
        ShowCamera("Shell/PopupCamera", new SampleCamera()),
        ShowCamera("Shell/PopupCamera-none", new SdlCamera()),
    ];

    private static Scene ShowCamera(string name, ICamera camera) => new(name, async stage =>
    {
        ICamera.current = camera;
        await Scene.Popup<PopupCamera>(name).Show(stage);
    });

    private static Scene ShowProfile(PopupProfile.ProfileTab tab) =>
        Scene.Popup<PopupProfile>($"Accounts/PopupProfile-{tab}", popup => popup._scrollTab.GetElem(tab.ToString())!.IsChecked = true);

    private static Scene ShowQuestion(string name, int page, int answer = 0) => new(name, async stage =>
    {
        var screen = await OpenAsync<MenuQuestions>(stage, MenuId.MenuQuestions);
        screen._scroll.SelectedIndex = page;
        ((MenuPage)screen._scroll.SelectedItem!)._inputQuestion.SetValue(answer);
        await stage.SettleAsync();
    });

    private static async Task<T> OpenAsync<T>(Stage stage, MenuId id) where T : Menu
    {
        await stage.app.menuManager.StartOverAsync(id);
        await stage.SettleAsync();
        return (T)stage.app.menuManager.currentMenu!;
    }

    private static void Press(Button button) => button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
}
