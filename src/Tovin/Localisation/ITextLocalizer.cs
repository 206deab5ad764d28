namespace Tovin.Localisation;

/// <summary>Is told when the language has changed.</summary>
public interface ITextLocalizer
{
    void OnLanguageChanged();
}
