using Avalonia.Controls;
using Avalonia.Headless.XUnit;
using Avalonia.Interactivity;

namespace Tovin.Tests;

public sealed class PopupLangsTests : ProgramTest
{
    public PopupLangsTests() => Open();

    [AvaloniaFact]
    public void A_choice_shows_at_once_and_is_taken_back_when_the_popup_is_left()
    {
        var popup = OpenPopup();
        var label = new TextBlock();
        TextLocalisation.SetId(label, "Global_Cancel");
        stage.ShowAlone(label);
        Assert.Equal(SystemLanguage.Russian, L.CurrentLanguage.m_eLang);

        popup._englishButton.IsChecked = true;
        Assert.Equal("Cancel", label.Text);
        Assert.False(popup._toggleFamiliarity.IsEnabled);

        popup.OnNativeBack();
        Assert.Equal("Annuler", label.Text);
        Assert.False(PlayerPrefs.HasKey("language"));
    }

    [AvaloniaTheory]
    [InlineData(true, false, SystemLanguage.French)]
    [InlineData(true, true, SystemLanguage.Russian)]
    [InlineData(false, false, SystemLanguage.English)]
    [InlineData(false, true, SystemLanguage.English)]
    public void OK_keeps_language_and_register_even_if_the_program_is_killed_after_it(bool isFrench, bool isFamiliar, SystemLanguage expected)
    {
        var popup = OpenPopup();
        popup._toggleFamiliarity.SetToggleOn(isFamiliar, true);
        popup._englishButton.IsChecked = !isFrench;
        PressOk(popup);

        Restart();
        Assert.Equal(expected, L.CurrentLanguage.m_eLang);

        // OK again without a change: English must not forget the register.
        PressOk(OpenPopup());
        Restart();
        Assert.Equal(expected, L.CurrentLanguage.m_eLang);
        Assert.Equal(isFamiliar ? "1" : "0", PlayerPrefs.GetString("familiar"));
    }

    private PopupLangs OpenPopup() => app.popupManager.OpenPopup<PopupLangs>();

    private static void PressOk(PopupLangs popup) => popup._okButton.RaiseEvent(new RoutedEventArgs(Button.ClickEvent));

    private static void Restart()
    {
        App.Program.OpenDataFolder();
        L.RestoreLanguage();
    }
}
