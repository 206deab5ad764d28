namespace Tovin.Social;

/// <summary>The people around the user: contacts, chats, groups and alerts.</summary>
public static class SocialFeature
{
    extension(AppManager app)
    {
        /// <summary>Waits for the server; that the program is busy shows only when it takes long.</summary>
        public Task<T> RunQuietlyAsync<T>(Func<Task<T>> work) => app.RunLockedAsync(work, Form.QuietSeconds);

        /// <summary>Says that something has failed which has no sentence of its own.</summary>
        public void TellSocialError(string? title = null) => app.popupManager.Tell(title, L.Get("Social_Error_Generic"));
    }

    public static void AddTo(AppManager app)
    {
        app.userManager.Add(_ => new ContactCategoryCache());
        app.menuManager.Add<MenuSocial>(MenuId.MenuSocial);
        app.menuManager.Add<MenuSocialSettings>(MenuId.MenuSocialSettings);
    }
}
