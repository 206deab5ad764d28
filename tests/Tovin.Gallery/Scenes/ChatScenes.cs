using Avalonia.Controls;
using Avalonia.Interactivity;
using Tovin.Social;

namespace Tovin.Gallery;

/// <summary>Chats and groups.</summary>
static class ChatScenes
{
    public static readonly Scene[] All =
    [
        ShowChat("Chat/MenuConversationDetail-direct", "Hugo"),
        ShowChat("Chat/MenuConversationDetail-class", "L2 Psychologie"),
        ShowChat("Chat/MenuConversationDetail-writing", "Les copains", (_, chat) =>
        {
            chat._input.Text = "Je ne sais pas trop comment le dire 🙂\nCette semaine a été dure, et <b>je ne viendrai pas</b> samedi.";
            chat._typingLabel.IsVisible = chat._onlineLabel.IsVisible = true;
        }),
        ShowChat("Chat/MenuConversationDetail-reading-above", "Hugo", (_, chat) =>
        {
            chat._scrollRect.PageUp();
            chat._newerButton.IsVisible = true;
        }),
        ShowChat("Chat/MenuConversationDetail-wide", "Hugo", (stage, _) => (stage.window.Width, stage.window.Height) = (1280, 800)),
        ShowChat("Chat/MenuConversationDetail-large", "Hugo", (stage, _) =>
            (stage.window.Width, stage.window.Height, UITextStyleManager.scale) = (360, 640, 2)),
        Show<MenuConversationDetail>("Chat/MenuConversationDetail-closed", chat => chat.SetConversationId(int.MaxValue)),
        Show<MenuGroups>("Groups/MenuGroups", _ => { }),
        Show<MenuGroupCreate>("Groups/MenuGroupCreate", screen => screen.SetCreateMode()),
        ShowSheet("Groups/MenuGroupDetail-owner", "Les copains"),
        ShowSheet("Groups/MenuGroupDetail-class", "L2 Psychologie"),
        ShowChat("Groups/MenuGroupDetail-direct", "Hugo", (_, chat) => chat._settingsButton.RaiseEvent(new RoutedEventArgs(Button.ClickEvent))),
    ];

    private static Scene Show<T>(string name, Action<T> set) where T : Menu => new(name, stage => OpenAsync(stage, set));

    private static Scene ShowChat(string name, string title, Action<Stage, MenuConversationDetail>? then = null) => new(name, async stage =>
    {
        var id = (await FindAsync(title)).Id;
        var chat = await OpenAsync<MenuConversationDetail>(stage, screen => screen.SetConversationId(id));
        then?.Invoke(stage, chat);
    });

    private static Scene ShowSheet(string name, string title) => new(name, async stage =>
    {
        var id = (await FindAsync(title)).GroupId!.Value;
        await OpenAsync<MenuGroupDetail>(stage, sheet => sheet.SetGroupId(id));
    });

    private static async Task<Conversation> FindAsync(string title) =>
        (await new WebServiceApiConversationsList(100, 0).ReadAsync())!.items.First(chat => chat.DisplayLabel().StartsWith(title));

    private static async Task<T> OpenAsync<T>(Stage stage, Action<T> set) where T : Menu
    {
        await stage.app.menuManager.StartOverAsync(MenuId.MenuSocial);
        await stage.app.menuManager.OpenAsync(set);
        await stage.SettleAsync();
        return (T)stage.app.menuManager.currentMenu!;
    }
}
