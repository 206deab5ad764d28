using Tovin.Foundation;

namespace Tovin;

/// <summary>French or English, and whether the program says "tu". Every choice shows at once; only OK keeps it.</summary>
public partial class PopupLangs : Popup
{
    private readonly int _openedWith = L.CurrentLanguageIdx;

    public PopupLangs()
    {
        InitializeComponent();
        _frenchButton.Content = GetNativeName(SystemLanguage.French);
        _englishButton.Content = GetNativeName(SystemLanguage.English);
        ShowCurrent();
        _frenchButton.IsCheckedChanged += (_, _) => Preview();
        _toggleFamiliarity.IsCheckedChanged += (_, _) => Preview();
        _okButton.Click += (_, _) => Keep();
    }

    private bool isFrench => _frenchButton.IsChecked == true;

    private bool isFamiliar => _toggleFamiliarity.IsChecked == true;

    protected override void OnBackgroundClicked()
    {
        L.SetLanguage(_openedWith);
        base.OnBackgroundClicked();
    }

    protected override void OnCloseClicked()
    {
        L.SetLanguage(_openedWith);
        base.OnCloseClicked();
    }

    private static string GetNativeName(SystemLanguage language) => CountryCode.GetCountry(language)!.m_sNativeLanguageName;

    private void ShowCurrent()
    {
        var language = L.CurrentLanguage.m_eLang;
        var isEnglish = language == SystemLanguage.English;
        _frenchButton.IsChecked = !isEnglish;
        _englishButton.IsChecked = isEnglish;
        // English says nothing about the register that French will have again.
        _toggleFamiliarity.IsChecked = isEnglish ? L.isFamiliarStored : language == SystemLanguage.Russian;
        _toggleFamiliarity.IsEnabled = !isEnglish;
    }

    private void Preview()
    {
        _toggleFamiliarity.IsEnabled = isFrench;
        L.SetLanguage(!isFrench ? SystemLanguage.English : isFamiliar ? SystemLanguage.Russian : SystemLanguage.French);
    }

    private void Keep()
    {
        L.StoreLanguage(isFrench, isFamiliar);
        ClosePopup();
    }
}
