/*
 * Drives the screens for documents, campus documents and useful apps by pressing and filling as a
 * user does, then looks at docList, the calls to the server or the opened addresses. Most tests
 * begin with OpenToolAsync and wait with SeeAsync or UntilAsync after each step, because the
 * program works asynchronously. A rule set with Answer, Cut or Refuse holds until it is disposed
 * or Mend is called. The document saved last is expected at the end of docList.
 */
using Avalonia.Headless.XUnit;
using Tovin.App;
using Tovin.Documents;
using static Tovin.Ui.MenuHomeViewAssets;

namespace Tovin.Tests;

/// <summary>Documents, campus and useful apps, through the real server.</summary>
public class DocumentTests : ProgramTest
{
    private const string Preview = "POST /api/documents/url/preview";

    private UserDocuments docs => app.userManager.docs;

    [AvaloniaFact]
    public async Task A_text_outlasts_failures_is_saved_once_and_can_be_read_changed_and_deleted()
    {
        await OpenToolAsync<MenuWidgetMyInfos>();
        await PressAsync("Documents_Add");
        await PressAsync("PopupDocument_Kind_Text");
        await PressAsync("Global_Save");
        await SeeAsync("PopupDocument_Error_MissingName");
        var editor = await SeeAsync<PopupDocument>();
        editor._nameInput.inputField.Text = "Carte étudiante";
        await FillAsync("PopupDocument_TextContent", "Casier <b>12");
        // Escape with unsaved text asks first. Cancelling must keep the form and what was typed,
        // as the next steps save it.
        PressKey(Avalonia.Input.PhysicalKey.Escape);
        await PressAsync("PopupConfirm_LeaveProfile_Cancel");
        // Each answer fails in its own way: the name is taken, the server breaks down, or it
        // reports success without a document. The last must not pass for a saved one. The rule
        // ends with each turn, so the save after the loop reaches the real server.
        foreach (var (status, sentence) in new[] { (409, "PopupDocument_Error_SameName"), (500, "Global_Error"), (200, "Global_Error") })
        {
            using var rule = server.Answer("POST /api/documents", "{}", status);
            await PressAsync("Global_Save");
            await SeeAsync(sentence);
        }
        await PressAsync("Global_Save", times: 2);
        await UntilAsync(() => !editor.isOpen);
        // Loading the list again from the server would also show a second document made by the
        // double press, and Assert.Single would fail.
        await docs.LoadAsync();
        Assert.Equal("Carte étudiante (2)", Assert.Single(docs.docList, doc => doc.textContent == "Casier <b>12").name);

        await PressAsync("Carte étudiante (2)");
        var shown = await SeeAsync<PopupImage>();
        Assert.Equal("Casier <b>12", shown._body.Text);
        shown.ClosePopup();
        await PressOnTileAsync("DocumentView_Edit", "Carte étudiante (2)");
        await FillAsync("PopupDocument_TextContent", "Casier 13");
        await SaveAsync();
        await SeeAsync("Carte étudiante (2)");
        Assert.Equal("Casier 13", docs.docList[^1].textContent);
        // An answer of 204 brings no document back, so the program has to put the typed text into
        // its own list.
        server.Answer("PATCH /api/documents", "", 204);
        await PressOnTileAsync("DocumentView_Edit", "Carte étudiante (2)");
        await FillAsync("PopupDocument_TextContent", "Casier 14");
        await SaveAsync();
        Assert.True(docs.docList[^1] is { IsText: true, textContent: "Casier 14" });

        // After the refused deletion the tile must still be there, because the second attempt
        // finds it by its name.
        var gone = server.Refuse("DELETE");
        await DeleteAsync("Carte étudiante (2)");
        await SeeAsync("Global_Error");
        await PressAsync("Global_Ok");
        gone.Dispose();
        await DeleteAsync("Carte étudiante (2)");
        await UntilAsync(() => !Sees("Carte étudiante (2)"));
    }

    [AvaloniaFact]
    public async Task A_file_is_checked_uploaded_kept_by_an_edit_and_opened_in_the_browser()
    {
        await OpenToolAsync<MenuWidgetMyInfos>();
        await PressAsync("Documents_Add");
        var (path, dialog) = (Path.Combine(AppPaths.cache, "Cours d’été.docx"), AppFilePicker.dialog);
        Directory.CreateDirectory(AppPaths.cache);
        // The dialog is static, so the former one is put back when the test ends.
        app.lifetime.OnEnd(() => AppFilePicker.dialog = dialog);
        AppFilePicker.dialog = _ => Task.FromResult<string?>(path);
        (int, string)[] files = [(0, "PopupDocument_Error_EmptyFile"), (DocumentFile.MostBytes + 1, "PopupDocument_Error_TooLarge"), (9, "Cours d’été.docx")];
        // The dialog gives the same path each time and only the size of the file changes. An empty
        // file and one a byte above the limit are refused; the third is shown by its name.
        foreach (var (size, sentence) in files)
        {
            File.WriteAllBytes(path, new byte[size]);
            await PressAsync("PopupDocument_PickFile");
            await SeeAsync(sentence);
        }
        File.Delete(path); // its stick is pulled out
        await PressAsync("Global_Save");
        await SeeAsync("PopupDocument_Error_Unreadable");
        // The file is read when saving and not when it is picked, so putting it back at its path
        // is enough to go on.
        File.WriteAllText(path, "Chapitre 0");
        // The cut leaves open whether the upload has arrived, and the program checks. Losing the
        // file during that check must end in a message with the form still open, since the next
        // save goes on in it.
        using (server.Cut("POST /api/documents"))
        {
            await PressAsync("Global_Save");
            await SeeAsync("PopupLock_Checking");
            File.Delete(path); // and again, while the program finds out whether it has arrived
        }
        await SeeAsync("Global_Error");
        // Other content than before: finding it on the server shows that a new attempt reads the
        // file afresh.
        File.WriteAllText(path, "Chapitre 1");
        await SaveAsync();
        var stored = docs.docList[^1].url!;
        Assert.Equal("Chapitre 1", await Connection.client.GetStringAsync(WebServiceBase.URL_BASE + stored));

        // Only the description changes here. The address opened below must still be the one stored
        // before the edit.
        await PressOnTileAsync("DocumentView_Edit", "Cours d’été");
        await FillAsync("PopupDocument_Description", "Chapitre 2");
        await SaveAsync();
        await PressAsync("Cours d’été");
        await UntilAsync(() => opened.Count > 0);
        Assert.Equal(new Uri(WebServiceBase.URL_BASE + stored), Assert.Single(opened));

        await PressOnTileAsync("DocumentView_Edit", "Cours d’été");
        await PressAsync("PopupDocument_RemoveFile");
        await PressAsync("Global_Save");
        await SeeAsync("PopupDocument_Error_MissingDoc");
    }

    [AvaloniaFact]
    public async Task A_picture_arrives_whole()
    {
        await OpenAsAsync();
        var card = docs.docList.First(doc => doc.filePictureUrl != null);
        var picture = await app.spriteManager.LoadTexture(card.url, card.updatedAt);
        var editor = app.popupManager.OpenPopup<PopupDocument>();
        // The photo comes from a function in place of the camera.
        await editor.TakePictureAsync(() => Task.FromResult(new Photo(picture)));
        // A name without a single Latin letter must get through the upload too.
        editor._nameInput.inputField.Text = "日本";
        await SaveAsync();
        Assert.Equal("image/jpeg", docs.docList[^1].mime);
        // Equal pixel sizes mean that the picture was not made smaller on its way.
        Assert.Equal(picture!.PixelSize, (await app.spriteManager.LoadTexture(docs.docList[^1].url, Clock.Now))!.PixelSize);

        // Cached pictures are the files with a .txt beside them. Each loses its last 100 bytes,
        // damage that decoding alone would not reveal.
        foreach (var kept in Directory.GetFiles(SpriteManager.CacheDir).Where(file => File.Exists(file + ".txt")))
            File.WriteAllBytes(kept, File.ReadAllBytes(kept)[..^100]); // it can still be decoded
        server.ForgetCalls();
        // A new SpriteManager has to start from the files on the disk. It must notice the damage
        // and fetch the picture once more, which the single call shows, the earlier calls having
        // been forgotten.
        await new SpriteManager().LoadTexture(card.url, card.updatedAt);
        Assert.Single(server.Calls("GET " + card.url));
    }

    [AvaloniaFact]
    public async Task A_link_is_saved_in_the_form_that_has_a_preview_and_never_with_that_of_another()
    {
        await OpenToolAsync<MenuWidgetMyInfos>();
        // Only the address without https gets a title. "example.org/menu" is therefore tried with
        // https first and then with http, which makes two calls, and the link is saved as http.
        server.Answer(Preview, call => call.body.Contains("https") ? "{}" : """{"title": "Le menu du jour"}""");
        await PressAsync("Documents_Add");
        await PressAsync("PopupDocument_Kind_Url");
        await FillAsync("PopupDocument_Url", "example.org/menu");
        await SeeAsync("Le menu du jour");
        await SaveAsync();
        var link = docs.docList[^1];
        Assert.Equal(("Le menu du jour", "http://example.org/menu", 2), (link.name, link.externalUrl, server.Calls(Preview).Count));

        server.Mend();
        await PressOnTileAsync("DocumentView_Edit", "Le menu du jour");
        await FillAsync("PopupDocument_Url", "file:///etc/passwd");
        await PressAsync("Global_Save");
        await SeeAsync("PopupDocument_Error_NotWeb");
        // An address without a preview can be saved, but the title found for the former address
        // must go with it.
        await FillAsync("PopupDocument_Url", "http://192.168.1.1/");
        await SeeAsync("PopupDocument_UrlPreviewFailed");
        await SaveAsync();
        // The object was taken from the list before the edit, so this also shows that saving
        // changes it in place.
        Assert.Equal(("http://192.168.1.1/", null), (link.externalUrl, link.previewTitle));
    }

    [AvaloniaFact]
    public async Task Hidden_campus_documents_stay_hidden_through_a_start_without_their_list_and_come_back()
    {
        await OpenToolAsync<MenuWidgetCampusInfos>();
        await PressOnTileAsync("DocumentView_Hide", "Plan des campus");
        await UntilAsync(() => !Sees("Plan des campus"));

        // A start that gets no list must not forget what was hidden, as if the document no longer
        // existed. The button that offers to bring back exactly one shows that it was kept.
        var gone = server.Cut("GET /api/establishments/me/documents");
        var tool = await OpenToolAsync<MenuWidgetCampusInfos>();
        await SeeAsync("Social_Error_Generic");
        gone.Dispose();
        await PressAsync(TextLocalisation.GetId(tool._webAdminSection._state._retry)!);
        await PressAsync(string.Format(L.Get("MenuWidgetCampusInfos_RestoreHidden"), 1));
        await PressAsync("Remettre, Plan des campus");
        // Bringing back the last hidden document closes the popup by itself.
        await UntilAsync(() => app.popupManager.topPopup == null);
        await SeeAsync("Plan des campus");

        await PressAsync("Documents_Add");
        var editor = await SeeAsync<PopupDocument>();
        editor._typeTextButton.IsChecked = true;
        editor._nameInput.inputField.Text = editor._textContentInput.inputField.Text = "Mon casier";
        // Entry 1 is the first selected campus, as entry 0 stands before the campuses.
        editor._campusDropdown.SetValueWithoutNotify(1);
        await SaveAsync();
        await SeeAsync("Mon casier");
        Assert.Equal(app.userManager.establishment!.campusesSelected[0].id, docs.docList[^1].campusId);
    }

    [AvaloniaFact]
    public async Task The_tile_of_the_information_apps_is_there_only_while_the_server_has_some()
    {
        // An app without an address does not count, so this answer is as good as an empty one and
        // the tile stays away although it is set to visible.
        var none = server.Answer("GET /api/useful-apps", """{"widgets": {"infos": [{"name": "No address"}]}}""");
        await OpenAsAsync();
        app.favoritesManager.SetVisibility(EViewType.UsefullAppsInfos, true, false);
        await app.menuManager.OpenAsync<MenuHome>();
        await app.usefulApps.RefreshAsync();
        Assert.False(Sees("Widget_UsefullAppsInfos"));
        // Opening the home screen and refreshing have led to one call together, since an answer is
        // kept for a while.
        Assert.Single(server.Calls("GET /api/useful-apps"));

        none.Dispose();
        // The kept answer has to run out first. Before that RefreshAsync would not ask the server,
        // and the tile would stay away.
        await PassAsync(TimeSpan.FromSeconds(UsefulAppService.TTL_SECONDS));
        await app.usefulApps.RefreshAsync();
        await SeeAsync("Widget_UsefullAppsInfos");
        await app.menuManager.OpenAsync<MenuWidgetUsefullAppsInfos>();
        await PressAsync("Étudiant.gouv");
        await UntilAsync(() => opened.Count > 0);
        Assert.Equal("https://www.etudiant.gouv.fr/", opened[0].AbsoluteUri);
    }

    [AvaloniaFact]
    public async Task Apps_that_did_not_come_are_not_taken_for_none_and_can_be_asked_for_at_once()
    {
        server.Cut("GET /api/useful-apps");
        await OpenToolAsync<MenuWidgetUsefullAppsInfos>();
        await SeeAsync("Social_Error_Generic");
        // A failed call must not look like an empty list.
        Assert.False(Sees("MenuWidgetUsefullApps_Empty"));
        server.Mend();
        // A failure is not kept as an answer is: the retry asks at once, with no time passed on
        // the clock.
        await PressAsync("Global_Retry");
        await SeeAsync("Étudiant.gouv");
    }

    /// <summary>
    /// Gives back the opened menu itself, so that a test can reach its fields. The feature is set
    /// before the menu opens.
    /// </summary>
    private async Task<T> OpenToolAsync<T>() where T : Menu
    {
        await OpenAsAsync();
        stage.SetFeatures("establishment_docs");
        await app.menuManager.OpenAsync<T>();
        return await SeeAsync<T>();
    }

    /// <summary>
    /// The text of the button contains the name of the document, which picks the right tile among
    /// several with the same action.
    /// </summary>
    private Task PressOnTileAsync(string action, string name) => PressAsync(string.Format(L.Get(action), name));

    /// <summary>
    /// Only for saves that should succeed: it waits until no popup is open, and a refused save
    /// leaves the form there. Tests of a refusal press Global_Save themselves.
    /// </summary>
    private async Task SaveAsync()
    {
        await stage.SettleAsync(); // the button moves with the height of the form
        await PressAsync("Global_Save");
        await UntilAsync(() => app.popupManager.topPopup == null);
    }

    /// <summary>
    /// Returns after the confirming press without waiting for the result, so that a caller can
    /// expect either the error or the tile's disappearance.
    /// </summary>
    private async Task DeleteAsync(string name)
    {
        await PressOnTileAsync("DocumentView_Delete", name);
        await SeeAsync<PopupConfirm>();
        await PressAsync("PopupConfirm_DeleteDocument_Valid");
    }
}
