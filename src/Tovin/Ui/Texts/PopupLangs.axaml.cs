using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>French or English, and whether the program says "tu". Every choice shows at once and is taken back unless it is confirmed.</summary>
public partial class PopupLangs : Popup
{
    private readonly int _currentLanguage = L.CurrentLanguageIdx;
    private bool _isFrench = L.CurrentLanguage.m_eLang != SystemLanguage.English;
    private bool _isFamiliar;
    private bool _confirmed;

    public PopupLangs()
    {
        InitializeComponent();
        // English says nothing about the register that French will have again.
        _isFamiliar = _isFrench ? L.CurrentLanguage.m_eLang == SystemLanguage.Russian : L.isFamiliarStored;
        _frenchButton.Content = CountryCode.GetCountry(SystemLanguage.French)!.m_sNativeLanguageName;
        _englishButton.Content = CountryCode.GetCountry(SystemLanguage.English)!.m_sNativeLanguageName;
        _frenchButton.SetValue(_isFrench);
        _englishButton.SetValue(!_isFrench);
        _frenchButton.OnUserChange(isOn => Preview(isOn, _isFamiliar));
        _toggleFamiliarity.InitToggle(_isFamiliar, (_, isOn) => Preview(_isFrench, isOn));
        _toggleFamiliarity.IsEnabled = _isFrench;
        _okButton.Click += (_, _) => OnOkClicked();
    }

    protected override IInputElement FirstFocus() => _isFrench ? _frenchButton : _englishButton;

    protected override void OnClosed()
    {
        if (!_confirmed)
            L.SetLanguage(_currentLanguage);
    }

    private void Preview(bool isFrench, bool isFamiliar)
    {
        _isFrench = isFrench;
        _isFamiliar = isFamiliar;
        _toggleFamiliarity.IsEnabled = isFrench;
        L.SetLanguage(!isFrench ? SystemLanguage.English : isFamiliar ? SystemLanguage.Russian : SystemLanguage.French);
    }

    private void OnOkClicked()
    {
        _confirmed = true;
        L.StoreLanguage(_isFrench, _isFamiliar);
        ClosePopup();
    }
}
