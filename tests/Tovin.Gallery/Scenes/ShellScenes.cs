/*
 * Shows the shell's screens and popups with fixed French texts. Most entries only name a popup or
 * screen, and a delegate fills in what it needs. The pending home screen changes state on the
 * shell itself, which outlives the screen, so it also arranges for that state to be undone. Photo
 * supplies the image popup with a bitmap drawn on the spot, so no image file is needed.
 */
using Avalonia;
using Avalonia.Media.Imaging;
using Tovin.App;

namespace Tovin.Gallery;

/// <summary>The home screen, the tools, the settings and the dialogs that everybody uses.</summary>
static class ShellScenes
{
    public static readonly Scene[] All =
    [
        new Scene("Shell/MenuIntro", stage =>
        {
            stage.ShowAlone(new MenuIntro()); // opened as a screen it would go on to the next one
            return Task.CompletedTask;
        }),
        Scene.Screen("Shell/MenuHome", MenuId.MenuHome),
        new Scene("Shell/MenuHome-pending", async stage =>
        {
            // The reset is tied to the lifetime of the home screen, so the checking state goes
            // when that screen does. It is registered while the screen opens, before the state is
            // switched on below.
            await stage.app.menuManager.OpenAsync<MenuHome>(home => home.lifetime.OnEnd(() => stage.app.shell.SetChecking(false)));
            stage.app.shell.SetChecking(true);
        }),
        Scene.Screen("Shell/MenuWidgets", MenuId.MenuWidgets),
        Scene.Popup<PopupParameters>("Shell/PopupParameters"),
        Scene.Popup<PopupVolumes>("Shell/PopupVolumes"),
        Scene.Popup<PopupPermissions>("Shell/PopupPermissions"),
        Scene.Popup<PopupSkins>("Shell/PopupSkins"),
        Scene.Popup<PopupLangs>("Shell/PopupLangs"),
        Scene.Popup<PopupLock>("Shell/PopupLock"),
        Scene.Popup<PopupInfo>("Shell/PopupInfo", popup =>
        {
            popup.SetTitle("Une nouvelle version est là");
            popup.SetBody("Tu peux l’installer maintenant, ou plus tard.");
            popup.ShowVideoButton("Télécharger", () => { });
        }),
        Scene.Popup<PopupConfirm>("Shell/PopupConfirm", popup =>
        {
            popup.SetTitle("Quitter le questionnaire\u00a0?");
            popup.SetBody("Tes réponses sont gardées. Tu peux continuer plus tard.");
            popup.SetButtonLabels("Quitter", "Rester");
        }),
        Scene.Popup<PopupConfirm>("Shell/PopupConfirm-destructive", popup =>
        {
            popup.SetTitle("Supprimer la liste\u00a0?");
            // The text put in for {0} itself contains something that looks like a tag, so the
            // scene shows how SetRichBody treats markup that comes from a value and not from the
            // sentence.
            popup.SetRichBody("<b>{0}</b> et ses 12 tâches seront <color=Alert>effacées</color>.", ("{0}", "Dossier <i>de stage"));
            // Null stands where the other confirm scene passes its second label.
            popup.SetButtonLabels("Supprimer", null);
            popup.SetDestructive();
        }),
        Scene.Popup<PopupChoice>("Shell/PopupChoice", popup => popup.Init(
            "Rappel\u00a0:", "Quand veux-tu être prévenu\u00a0?", ["À l’heure", "10 minutes avant", "1 heure avant", "La veille"], 1, (_, _) => { }, false)),
        Scene.Popup<PopupImage>("Shell/PopupImage", popup =>
        {
            popup.SetTitle("Plan du campus");
            popup.SetTexture(Photo());
            popup.SetUrl("https://campus.example/plan");
        }),
        Scene.Popup<PopupImage>("Shell/PopupImage-text", popup =>
        {
            popup.SetTitle("Bibliothèque");
            popup.SetBody("Ouverte du lundi au vendredi, de 8\u00a0h à 20\u00a0h.\nSalle de travail au calme\u00a0: 2e étage.");
        }),
        Scene.Popup<PopupShowMessage>("Shell/PopupShowMessage", popup =>
            popup.Init("Bonjour. J’ai du mal à parler en ce moment. Est-ce que tu peux m’écrire\u00a0?")),
    ];

    /// <summary>
    /// Draws a picture into a bitmap without ever putting the control in a window.
    /// </summary>
    private static RenderTargetBitmap Photo()
    {
        var drawing = new SvgPicture { Source = "garden-4-lush" };
        // No parent lays this control out, so it must be measured and arranged by hand; otherwise
        // it would have no size to render. The picture may take up to 600 by 1200.
        drawing.Measure(new Size(600, 1200));
        drawing.Arrange(new Rect(drawing.DesiredSize));
        // The bitmap takes the size the drawing asked for, at scale 1, so one layout unit becomes
        // one pixel.
        var photo = new RenderTargetBitmap(PixelSize.FromSize(drawing.DesiredSize, 1));
        photo.Render(drawing);
        return photo;
    }
}
