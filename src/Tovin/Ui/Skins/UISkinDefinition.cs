namespace Tovin.Ui;

/// <summary>The names by which the program speaks of colours.</summary>
public static class UISkinDefinition
{
    /// <summary>Numbers are stored in data: append only.</summary>
    public enum SkinColorDefinitions
    {
        Palette1_050, Palette1_100, Palette1_200, Palette1_300, Palette1_400, Palette1_500, Palette1_600, Palette1_700,
        Palette2_050, Palette2_100, Palette2_200, Palette2_300, Palette2_400, Palette2_500, Palette2_600, Palette2_700,
        Palette3_050, Palette3_100, Palette3_200, Palette3_300, Palette3_400, Palette3_500, Palette3_600, Palette3_700,
        Palette4_050, Palette4_100, Palette4_200, Palette4_300, Palette4_400, Palette4_500, Palette4_600, Palette4_700,
        Palette5_050, Palette5_100, Palette5_200, Palette5_300, Palette5_400, Palette5_500, Palette5_600, Palette5_700,
        Neutral_050, Neutral_100, Neutral_200, Neutral_300, Neutral_400, Neutral_500, Neutral_600, Neutral_700,
        White_010, White_020, White_030, White_040, White_050, White_060, White_070, White_080, White_090, White_100,
        Black_010, Black_020, Black_030, Black_040, Black_050, Black_060, Black_070, Black_080, Black_090, Black_100,
        Alert, Warning, Success, Star, Bkg, Link, PopupBkg, WidgetBkg, AgendaBkg, SelectionBkg, CameraBkg,
    }
}
