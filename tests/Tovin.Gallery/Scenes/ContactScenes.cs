/*
 * Builds the gallery's scenes for contacts, relationship requests, blocked contacts and contact
 * categories. Show, used by most entries, opens the social menu, opens the wanted menu over it,
 * lets the stage settle and then runs an optional action on the loaded screen. Those actions set
 * controls directly or raise Click through Press, so that popups open by way of the screen's own
 * handlers. RowOf finds the contact row that an action needs.
 */
using Avalonia.Controls;
using Avalonia.Interactivity;
using Avalonia.VisualTree;
using Tovin.Social;

namespace Tovin.Gallery;

/// <summary>The social screen, the contacts and their categories.</summary>
static class ContactScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Social/MenuSocial", MenuId.MenuSocial),
        Show<MenuSocialSettings>("Social/MenuSocialSettings"),
        Show<MenuContacts>("Social/MenuContacts"),
        Show<MenuContacts>("Social/MenuContacts-pointed-at", screen => ((IPseudoClasses)RowOf(screen, "Hugo")._rowButton.Classes).Add(":pointerover")),
        Show<MenuContacts>("Social/MenuContacts-pending", screen => screen._mainTabScrollBase.GetElem("pending")!.IsChecked = true),
        Show<MenuContacts>("Social/MenuContacts-emergency", screen => screen._mainTabScrollBase.GetElem("emergency")!.IsChecked = true),
        Show<MenuContacts>("Social/PopupContactDetail", screen => Press(RowOf(screen, "Hugo")._rowButton)),
        Show<MenuContacts>("Social/PopupContactDetail-emergency", screen => Press(RowOf(screen, "Nadia")._rowButton)),
        Scene.Popup<PopupContactDetail>("Social/PopupContactDetail-stranger", card => card.SetUser(9999, "Zoé 🌻😀❤️👍🏽 <b>Lambert</b>")),
        Show<MenuContacts>("Social/PopupChoice-report", _ => ReportFlow.ForUser(9999, "Zoé Lambert")),
        Show<MenuRelationshipRequest>("Social/MenuRelationshipRequest", screen =>
        {
            // The text is in place before the click is raised, so that a handler reading the field
            // finds it.
            screen._searchInput.Text = "er";
            Press(screen._searchButton);
        }),
        Scene.Screen("Social/MenuRelationshipRequest-emergency", MenuId.MenuRelationshipRequest,
            screen => ((MenuRelationshipRequest)screen).SetReferentContext(null)),
        Show<MenuBlockedContacts>("Social/MenuBlockedContacts"),
        Show<MenuContactCategories>("Social/MenuContactCategories"),
        Show<MenuContactCategories>("Social/PopupEditContactCategory", screen => Press(screen._createButton)),
    ];

    /// <summary>A screen over the social one, and what the user does there once it has loaded.</summary>
    private static Scene Show<T>(string name, Action<T>? act = null) where T : Menu => new(name, async stage =>
    {
        await stage.app.menuManager.OpenAsync<MenuSocial>();
        await stage.app.menuManager.OpenAsync<T>();
        await stage.SettleAsync();
        // The cast relies on the menu opened last being the current one. The action comes after
        // the settling because RowOf looks for rows in the visual tree, where they must already
        // exist.
        act?.Invoke((T)stage.app.menuManager.currentMenu!);
    });

    /// <summary>The first row instead when the window is too small to hold that one.</summary>
    private static ContactRow RowOf(MenuContacts screen, string name) =>
        screen.GetVisualDescendants().OfType<ContactRow>().OrderByDescending(row => row._nameLabel.Text!.StartsWith(name)).First();

    /// <summary>
    /// Raises the routed event itself, so neither a pointer nor a position on the screen is needed.
    /// </summary>
    private static void Press(Button button) => button.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));
}
