using System.Globalization;

namespace Tovin.Accounts;

/// <summary>Tells the server where its pushes for the user go. The demo account gets none.</summary>
public sealed class PushRegistration : IAccountData
{
    public async Task LoadAsync()
    {
        var app = AppManager.instance!;
        var device = app.firebaseManager;
        if (!app.authManager.isDemoSession)
            await new WebServiceApiPushRegister(Version.GetVersion(), device.deviceId, device.fcmToken, CultureInfo.CurrentCulture.Name).RunAsync();
    }
}
