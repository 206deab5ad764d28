/*
 * Takes the user's profile through the real popup: saving, the establishment, the phone number and
 * the photo. The tests act by pressing and typing, and several restart the program before the last
 * check, so that what they compare has been stored and not just left in the form. The phone test
 * depends on the clock and on reading the code from the latest letter; RestartAsync and
 * OpenPhoneAsync bring it back to the right tab.
 */
using System.Text.RegularExpressions;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.App;
using Tovin.Gallery;

namespace Tovin.Tests.Journeys;

/// <summary>The user's own profile.</summary>
public sealed partial class ProfileJourneys : Journey
{
    [AvaloniaFact]
    public async Task Every_half_of_a_save_that_fails_is_named_and_nothing_typed_is_lost()
    {
        await UseOtherServerAsync();
        await StartAsAsync("lea");
        var birthDate = app.userManager.profile.BirthDate;
        // Saves twice with nothing changed. A birth date that shifted a little on its way out and
        // back would differ at the end from the one noted here.
        for (var save = 0; save < 2; save++)
        {
            await PressAsync("MenuHome_Profile");
            await PressAsync("Global_Save");
            await SeeAsync<MenuHome>();
        }

        await PressAsync("MenuHome_Profile");
        await FillAsync("PopupProfil_Firstname", "Éléa");
        // With a name typed and not saved, Escape asks first. Cancelling must lead back to the
        // form with the text still in it.
        PressKey(PhysicalKey.Escape);
        await PressAsync("PopupConfirm_LeaveProfile_Cancel");
        await PressAsync("PopupProfil_Tab_Etablissement");
        await PressAsync("PopupProfil_Field_Establishment");
        await PressAsync("Institut Grand-Pré");
        foreach (var (broken, answer) in new[] { ("POST /api/profile", "PopupProfil_Error_NotSaved"), ("PATCH /api/me", "PopupProfil_Error_EstablishmentNotSaved") })
        {
            // The refusal is lifted at the end of each round, so one half of the save fails at a
            // time and its own message is expected. The save after the loop meets no refusal and
            // closes the popup.
            using var refusal = server.Refuse(broken);
            await PressAsync("Global_Save");
            await SeeAsync(answer);
        }
        await PressAsync("Global_Save");
        await SeeAsync<MenuHome>();

        Start();
        await SeeAsync<MenuHome>();
        Assert.Equal(("Éléa", birthDate, "Institut Grand-Pré"), (app.userManager.profile.FirstName, app.userManager.profile.BirthDate, app.userManager.establishment?.name));
    }

    [AvaloniaFact]
    public async Task Establishments_that_did_not_come_can_be_asked_for_again()
    {
        await StartAsAsync("lea");
        server.Cut("GET /api/public/establishments");
        await PressAsync("MenuHome_Profile");
        await PressAsync("PopupProfil_Tab_Etablissement");
        // Waits for the cut request to end, since the retry button belongs to a failed read and
        // not to a running one.
        await UntilAsync(() => !WebServiceBase.isAnyRunning);
        server.Mend();

        await PressAsync("Global_Retry");

        // The pressed button disappears once the list has come, so the focus has to move on to the
        // field, or keyboard users would lose their place.
        await FindAsync<Button>("PopupProfil_Field_Establishment", field => field.IsFocused);
        Assert.False(Sees("Global_Retry"));
    }

    [AvaloniaFact]
    public async Task Phone_is_proved_by_its_code_also_after_a_restart()
    {
        await StartAsAsync("hugo");
        await OpenPhoneAsync();
        // French numbers starting with 01 are landlines, which get the message about SMS; the same
        // number with 06 is a mobile and is sent a code.
        await FillAsync("PopupProfil_Phone", "01 39 98 01 12");
        await PressAsync("PopupProfil_Phone_SendCode");
        await SeeAsync("PopupProfil_Phone_Error_NoSms");
        await FillAsync("PopupProfil_Phone", "06 39 98 01 12");
        await PressAsync("PopupProfil_Phone_SendCode");
        await SeeAsync("PopupProfil_Phone_Code");

        // After 29 minutes a wrong code is still called wrong; 2 minutes later, at 31, the right
        // one is called late. The limit therefore lies between the two, and it must go on counting
        // through the restart.
        time.Advance(TimeSpan.FromMinutes(29));
        await RestartAsync();
        var code = Code().Match(ReadLetter()).Value;
        // Must differ from the real code, even in the rare case that this is 000000.
        await FillAsync("PopupProfil_Phone_Code", code == "000000" ? "000001" : "000000");
        PressKey(PhysicalKey.Enter);
        await SeeAsync("PopupProfil_Phone_Error_BadCode");
        time.Advance(TimeSpan.FromMinutes(2));
        await FillAsync("PopupProfil_Phone_Code", code);
        PressKey(PhysicalKey.Enter);
        await SeeAsync("PopupProfil_Phone_Error_CodeLate");

        await PressAsync("PopupProfil_Phone_SendCode");
        await PassAsync(TimeSpan.Zero);
        await FillAsync("PopupProfil_Phone_Code", Code().Match(ReadLetter()).Value);
        PressKey(PhysicalKey.Enter);
        await SeeAsync("PopupProfil_Phone_Verified");
        await PressAsync("PopupProfil_Phone_Consent");
        await SeeAsync("PopupProfil_Phone_ConsentOn");

        await RestartAsync();
        // The number is kept in its international form: 06 39 98 01 12 loses its first 0 and gains
        // +33.
        Assert.Equal(("+33639980112", true, true), (app.userManager.phone, app.userManager.phoneVerified, app.userManager.smsConsent));

        await FillAsync("PopupProfil_Phone", "06 39 98 01 13");
        await PressAsync("Global_Save");
        await SeeAsync("PopupProfil_Phone_Error_NotProved"); // it is not saved with the rest
        await PressAsync("PopupProfil_Phone_SendCode");
        await SeeAsync("PopupProfil_Phone_Code");
        // Restarts once more with a code pending, this time while an older number is already
        // proved. The field for the code must come back for the new number.
        await RestartAsync();
        await FillAsync("PopupProfil_Phone_Code", Code().Match(ReadLetter()).Value);
        PressKey(PhysicalKey.Enter);
        await SeeAsync("PopupProfil_Phone_Verified");
        Assert.Equal("+33639980113", app.userManager.phone);
    }

    [AvaloniaFact]
    public async Task Photo_is_taken_with_leave_only_and_stays()
    {
        Set("HOME", AppPaths.data); // a copy goes to the user's pictures
        var camera = new SampleCamera();
        ICamera.current = camera;
        await StartAsAsync("hugo");
        await PressAsync("MenuHome_Profile");
        await PressAsync("PopupProfil_Photo");
        await SeeAsync("PopupPermissions_Camera_Ask_Title");
        // The camera must stay shut while the question is open, and be shut again after the photo
        // has been saved.
        Assert.False(camera.isOpen);
        await PressAsync("PopupPermissions_Allow");
        await PressAsync("PopupCamera_Take");
        await PressAsync("Global_Save");
        await SeeAsync<MenuHome>();
        Assert.False(camera.isOpen);

        Start();
        await SeeAsync<MenuHome>();
        var avatar = await app.spriteManager.LoadTexture(app.userManager.avatar.AvatarUrl, app.userManager.avatar.UpdatedAt);
        Assert.Equal(new PixelSize(360, 360), avatar?.PixelSize);
    }

    /// <summary>
    /// Six digits standing alone with a full stop right after them: "123456." gives 123456, while
    /// "1234567." and "123456 " give nothing. The stop is only looked at and is not part of the
    /// match.
    /// </summary>
    [GeneratedRegex(@"\b\d{6}\b(?=\.)")]
    private static partial Regex Code();

    private async Task RestartAsync()
    {
        Start();
        await SeeAsync<MenuHome>();
        await OpenPhoneAsync();
    }

    private async Task OpenPhoneAsync()
    {
        await PressAsync("MenuHome_Profile");
        await PressAsync("PopupProfil_Tab_Joignabilite");
    }
}
