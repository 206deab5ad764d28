/*
 * Shows the login screen, plain and with the notice for an unverified address, and the mail
 * notice.
 */
using Tovin.Accounts;

namespace Tovin.Gallery;

/// <summary>The way in, and what is said on it.</summary>
static class SignInScenes
{
    public static readonly Scene[] All =
    [
        Scene.Screen("Accounts/MenuLogin", MenuId.MenuLogin),
        Scene.Screen("Accounts/MenuLogin-notVerified", MenuId.MenuLogin, menu =>
        {
            // The error text and the resend button are set directly, so no failed login is needed
            // to see them.
            var login = (MenuLogin)menu;
            login._info.Show("MenuLogin_Error_NotVerified");
            login._resendVerifButton.IsVisible = true;
        }),
        new Scene("Accounts/MailNotice", _ =>
        {
            MailNotice.Show("PopupForgotPass_Title", "PopupForgotPass_Body");
            return Task.CompletedTask;
        }),
    ];
}
