/*
 * Checks that a notification popup which opens by itself neither swallows input meant for
 * something else nor vanishes before it can be read. Each test calls OpenAsync to reach the home
 * menu, fires the alert with SpeakUp, and moves the clock with Pass, because the outcome depends
 * on how long ago the last input was. The popup on top and the focused control then show who owns
 * the keyboard.
 */
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Tovin.Notifications;
using Tovin.Social;

namespace Tovin.Tests.Ui;

/// <summary>What the program opens by itself while somebody works.</summary>
public sealed class InterruptionTests : ProgramTest
{
    private const string Alert = "C’est bruyant ici";

    private PopupManager popups => app.popupManager;

    [AvaloniaFact]
    public async Task Words_that_are_being_typed_arrive_whole_and_the_message_is_there_to_be_read()
    {
        await OpenAsync();
        var form = popups.OpenPopup<PopupEditContactCategory>();
        form.InitNewCategory(SocialCategoryDomain.Contacts);
        Type("Lire les ");
        SpeakUp();
        Assert.Same(form, popups.topPopup); // not in the middle of a word
        Pass(TimeSpan.FromSeconds(1));
        var message = popups.topPopup;
        Assert.NotSame(form, message);
        // The message has only just appeared, so this Escape must not close it, and the letters
        // that follow must still land in the form's name field.
        PressKey(PhysicalKey.Escape);
        Type("trois chapitres");
        Assert.Equal(("Lire les trois chapitres", true), (form._inputName.inputField.Text, message!.isOpen));

        Pass(TimeSpan.FromSeconds(1));
        PressKey(PhysicalKey.Tab); // leads to the message
        // Enter closes the message, now that a second has passed and Tab has moved focus to it.
        // The full stop typed next proves that focus returned to the name field.
        PressKey(PhysicalKey.Enter);
        Assert.Same(form, popups.topPopup);
        Type(".");
        Assert.Equal("Lire les trois chapitres.", form._inputName.inputField.Text);
    }

    [AvaloniaFact]
    public async Task No_key_or_click_that_was_meant_for_something_else_closes_the_message()
    {
        await OpenAsync();
        (await FindAsync<Button>("MenuHome_Settings")).Focus();
        // No Pass follows before the type check below, so the message has to open at once here and
        // also survive three keys and a click.
        SpeakUp();
        foreach (var key in new[] { PhysicalKey.Space, PhysicalKey.Enter, PhysicalKey.Escape })
            PressKey(key);
        window.MouseDown(new(20, 20), MouseButton.Left);
        window.MouseUp(new(20, 20), MouseButton.Left);
        Assert.IsType<PopupInfo>(popups.topPopup);

        Pass(TimeSpan.FromSeconds(1));
        PressKey(PhysicalKey.Escape);
        Assert.Null(popups.topPopup);
    }

    [AvaloniaFact]
    public async Task A_refused_save_leaves_the_keyboard_to_the_message_that_covers_its_form()
    {
        await OpenAsync();
        var form = popups.OpenPopup<PopupEditContactCategory>();
        form.InitNewCategory(SocialCategoryDomain.Contacts);
        Type("Famille");
        var held = server.Hold("POST");
        await PressAsync("Global_Save");
        await UntilAsync(() => server.isHolding);
        // Lets the typing of "Famille" grow old, so that the alert opens over the form while the
        // save is still pending.
        Pass(TimeSpan.FromSeconds(1));
        SpeakUp();
        // The refusal is set before the hold is released, so the waiting request is answered with
        // 409.
        server.Refuse("POST", 409);
        held.Dispose();
        await SeeAsync(Alert);
        // The form is enabled again after the refusal, and that must not pull focus out from under
        // the message.
        await UntilAsync(() => form.IsEnabled);
        Assert.False(form.IsKeyboardFocusWithin);

        await PressAsync("Global_Ok");
        Assert.True(form._inputName.inputField.IsFocused);
    }

    private async Task OpenAsync()
    {
        await OpenAsAsync();
        await app.menuManager.StartOverAsync(MenuId.MenuHome);
        await stage.SettleAsync();
        Pass(TimeSpan.FromSeconds(1));
    }

    private void SpeakUp() => app.notificationsManager.Fire(NotificationsManager.Type.NoiseAlert, Alert, "", forcePopup: true);

    private void Type(string text)
    {
        // One input event per character, as from a keyboard: "Lire les " makes nine.
        foreach (var letter in text)
            window.KeyTextInput($"{letter}");
    }
}
